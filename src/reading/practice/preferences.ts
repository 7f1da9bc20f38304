import { createFontSize, storedChoice } from '@/study/text/fontSize'
import type { PracticeContext } from './context'
import type { SectionSelection } from './options'

const LEVEL = 'default-level'

/** Font size, level and choice of paragraphs that the pupil or another screen left in the storage. */
export function createPreferences(context: PracticeContext) {
  const { mode, texts, profile, state, text, device: { storage, choices } } = context
  // Stays in force after the wish is gone, so that a pause doesn't change the level of a reading.
  let handedLevel = 0
  /** Another screen asks for certain paragraphs, or a level. */
  let wish: SectionSelection | null = null

  const font = createFontSize(state, storage)

  /** Whether this text comes or not, the next one has nothing to do with the wish. Nor has one that somebody else has chosen. */
  function takeWish(): void {
    const left = storage.getRaw<SectionSelection>(texts.handOverKey)
    if (!left) return
    storage.remove(texts.handOverKey)
    if (!text.locked && !profile.isolatedPreferences) wish = left
  }

  return {
    font,

    restore(): void {
      takeWish()
      if (profile.font || profile.isolatedPreferences) state.font = profile.font ?? 1
      else font.restore()
      if (state.homeworkId || profile.isolatedPreferences) return
      state.level = mode === 'recite' ? 1 : handedLevel || storedChoice(choices, LEVEL)
    },

    /** The text stands at its beginning: now it can be read as it was asked for. A half-read one goes on as it was. */
    heedWish(): void {
      if (!wish || !text.article) return
      const { level, read_sections } = wish
      wish = null
      handedLevel = Number(level) || handedLevel
      if (mode === 'read') state.level = handedLevel || state.level
      if (!state.pk) text.choose(read_sections)
    },

    /** A reading that is taken up goes on at its own level. */
    holdLevel(level: number): void {
      handedLevel = state.level = level
    },

    /** What was handed over, or taken up, has its report. The next reading is the pupil's own. */
    dropLevel(): void {
      handedLevel = 0
    },

    forget(): void {
      wish = null
      handedLevel = 0
      state.level = 1
    },

    chooseLevel(level: number): void {
      if (mode === 'recite' || state.pk || state.phase !== 'ready' || !context.options.user()) return
      handedLevel = 0
      state.level = level
      state.modal = ''
      choices.setRaw(LEVEL, level)
    },
  }
}
