import { sharedPictures } from '@/core/config/settings'
import { loadPicture } from '@/core/poster/media'
import { awaitPosterStep } from '@/core/poster/steps'
import type { Cancellable } from '@/core/step/awaitStep'
import { createPosterSheet } from '@/records/poster/sheet'
import type { AwardCopy } from './awardCopywriter'

/** An award with the stars that it was given for. */
export type StarAward = AwardCopy & { star?: number }

const WIDTH = 500
const HEIGHT = 400
const BROWN = '#6e4420'

/** There are pictures for one, two and three stars. */
export const pictureStar = ({ star = 1 }: StarAward): number => Math.min(3, Math.max(1, star))

export const gamePicture = (name: string): string => `${sharedPictures}games/${name}.png`

/** Paints the card with which a diploma is shared; returns its file. */
export async function paintAward(award: StarAward, gameName: string, token: Cancellable): Promise<string> {
  const star = pictureStar(award)
  const background = await loadPicture(gamePicture(`award-share-${star}`), token)

  const sheet = createPosterSheet(WIDTH, HEIGHT)
  sheet.context.textBaseline = 'top'
  const line = (y: number, words: string, size: number, colour: string, bold = false) =>
    sheet.text(words, WIDTH / 2, y, { size, colour, bold, align: 'center' })

  sheet.background(background)
  line(125, award.awardName, 26, BROWN, true)
  if (star === 1) line(250, gameName, 28, BROWN)
  else {
    if (star === 3) line(180, '★ ★ ★', 32, '#ff7a00')
    // Words that were made up without the service beat nobody.
    if (award.beatCount) line(240, `超过${award.beatCount}人`, 32, '#e73828', true)
    line(310, gameName, 24, BROWN)
  }
  return awaitPosterStep(() => sheet.toFile(), token)
}
