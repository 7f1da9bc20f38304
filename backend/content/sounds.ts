import { toneDigits } from './pinyin.ts'

/** The sound of a character or word. Characters that sound alike share one. */
export const soundOf = (syllables: string[]) =>
  `/yw-static/mp3/${syllables.length === 1 ? 'syllables' : 'words'}/${syllables.map(toneDigits).join('')}.mp3`
