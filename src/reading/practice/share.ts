/*
 * Builds the share title, path and parameters from the loaded text and the page's state, with a
 * profile's own wording and path taking precedence.
 */
import type { PracticeContext } from './context'

/** What a share of the practice page says and opens. */
export function shareCard({ options, texts, profile, state, text }: PracticeContext) {
  const title = `《${text.article?.title ?? ''}》在线`
  const { id, group, entrance } = state
  if (!options.profile) return { title: `${title}${texts.word} - ${texts.product}`, path: `/${texts.page}`, params: { id, group, entrance } }
  const { shareTitle, sharePath = '' } = profile
  // Without a sharePath the path is empty and carries no parameters.
  return { title: shareTitle || `${title}朗读 - Voxbell`, path: sharePath, params: sharePath.includes('/reading/') ? { id, group } : {} }
}
