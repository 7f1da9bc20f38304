import type { PoemProgress } from './answers'

/** How much of a textbook's or a collection's poems the pupil knows by heart, from 0 to 100. */
export const poemProgressPercent = ({ recite_count = 0, total_count = 0 }: Pick<PoemProgress, 'recite_count' | 'total_count'>) =>
  total_count ? recite_count / total_count * 100 : 0
