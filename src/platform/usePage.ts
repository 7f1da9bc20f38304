import { inject, type InjectionKey, onScopeDispose } from 'vue'
import { onPage, type Page, type PageEvents } from './page'

export const pageKey: InjectionKey<Page> = Symbol('page')

/** The page that the component being set up belongs to. */
export function useOwnPage(): Page {
  const page = inject(pageKey, null)
  if (!page) throw new Error('This component stands outside every page')
  return page
}

/** Listens to the events of the component's own page for as long as the component lives. */
export function usePageEvents(events: Partial<PageEvents>): Page {
  const page = useOwnPage()
  for (const name of Object.keys(events) as (keyof PageEvents)[]) {
    const stop = onPage(page, name, events[name]!)
    onScopeDispose(stop)
  }
  return page
}
