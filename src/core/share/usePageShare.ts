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

interface ShareOptions {
  builder?: Pick<ShareBuilder, 'buildShare' | 'buildCopyUrl'>
  onShare?(): void
  /** The pupil has sent the card, or thought better of it. */
  answered?(isSent: boolean): void
}

/**
 * Offers the page for sharing; every share button on it then opens the messaging app. For use while a view is being set up.
 * `describe` is asked at the moment of sharing.
 */
export function usePageShare(
  describe: (event?: ShareEvent) => PageShareSpec,
  { builder = shareBuilder, onShare, answered }: ShareOptions = {},
) {
  const session = new PageSession()
  session.show()
  usePageEvents({
    show: () => session.show(),
    hide() {
      session.hide()
      shareService.pageLeft()
    },
  })
  onScopeDispose(() => session.dispose())

  /** Whatever happens after the page was left stays without a word, also when the pupil comes back. */
  async function openAppShare(event: ShareEvent): Promise<void> {
    const token = session.capture()
    const isSent = await shareService.open(() => builder.buildShare(describe(event)), () => session.valid(token))
    answered?.(isSent)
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

/** What a page offers to the messaging app's timeline. */
export const useTimelineShare = (describe: () => PageShareSpec, builder: Pick<ShareBuilder, 'buildTimeline'> = shareBuilder) =>
  ({ buildTimeline: () => builder.buildTimeline(describe()) })
