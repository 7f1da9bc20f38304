import { toneDigits } from './pinyin.ts'

/** The sound of a character or word. Characters that sound alike share one. */
export const soundOf = (syllables: string[]) =>
  `/yw-static/mp3/${syllables.length === 1 ? 'syllables' : 'words'}/${syllables.map(toneDigits).join('')}.mp3`

/** The sound of a character together with a word that tells it from others: 目，目光的目. */
export const cueOf = (word: string[], place: number) => `/yw-static/mp3/cues/${word.map(toneDigits).join('')}-${place + 1}.mp3`
