import { inject, type InjectionKey, onBeforeMount, onScopeDispose } from 'vue'
import { onPage, type Page, type PageEvents } from './page'
import type { PageQuery } from './query'

export const pageKey: InjectionKey<Page> = Symbol('page')

/** The page that the component being set up belongs to. */
export function useOwnPage(): Page {
  const page = inject(pageKey, null)
  if (!page) throw new Error('This component stands outside every page')
  return page
}

interface OwnPageEvents extends PageEvents {
  /** Comes before the component is drawn for the first time, which then shows what the page was opened with. */
  load(query: PageQuery): void
}

/** Listens to the events of the component's own page for as long as the component lives. */
export function usePageEvents({ load, ...events }: Partial<OwnPageEvents>): Page {
  const page = useOwnPage()
  if (load) onBeforeMount(() => load(page.query))
  for (const name of Object.keys(events) as (keyof PageEvents)[]) {
    const stop = onPage(page, name, events[name]!)
    onScopeDispose(stop)
  }
  return page
}
