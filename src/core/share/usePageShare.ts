import { type InjectionKey, onScopeDispose, provide } from 'vue'
import { usePageEvents } from '@/platform/usePage'
import { PageSession } from '../page/pageSession'
import type { PageShareSpec, ShareBuilder } from './builder'
import { shareBuilder, shareService } from './instances'

export interface ShareEvent {
  from: 'button' | 'menu'
  /** The tapped button, with its id and data attributes. */
  target?: HTMLElement
}

export const pageShareKey = 'app-page-share' as unknown as InjectionKey<(event: ShareEvent) => Promise<void>>

/**
 * Offers the page for sharing; every share button on it then opens the messaging app. For use while a view is being set up.
 * `describe` is asked at the moment of sharing.
 */
export function usePageShare(
  describe: (event?: ShareEvent) => PageShareSpec,
  builder: Pick<ShareBuilder, 'buildShare' | 'buildCopyUrl'> = shareBuilder,
  onShare?: () => void,
) {
  const session = new PageSession()
  session.show()
  usePageEvents({ show: () => session.show(), hide: () => session.hide() })
  onScopeDispose(() => session.dispose())

  /** Whatever happens after the page was left stays without a word, also when the pupil comes back. */
  function openAppShare(event: ShareEvent): Promise<void> {
    const token = session.capture()
    return shareService.open(() => builder.buildShare(describe(event)), () => session.valid(token))
  }
  provide(pageShareKey, openAppShare)

  return {
    openAppShare,
    buildShare(event?: ShareEvent) {
      onShare?.()
      return builder.buildShare(describe(event))
    },
    buildCopyUrl: () => builder.buildCopyUrl(describe()),
  }
}
