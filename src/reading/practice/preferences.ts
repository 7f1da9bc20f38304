import { createFontSize, storedChoice } from '@/study/text/fontSize'
import type { PracticeContext } from './context'
import type { SectionSelection } from './options'

const LEVEL = 'default-level'

/** Font size, level and choice of paragraphs that the pupil or another screen left in the storage. */
export function createPreferences(context: PracticeContext) {
  const { mode, texts, profile, state, text, device: { storage } } = context
  // Stays in force after the hand-over is gone, so that a pause doesn't change the level of a reading.
  let handedLevel = 0

  const font = createFontSize(state, storage)
  const ignoresHandOver = () => !!state.homeworkId || !!profile.isolatedPreferences
  const readHandOver = () => ignoresHandOver() ? null : storage.getRaw<SectionSelection>(texts.handOverKey)

  return {
    font,

    restore(): void {
      if (profile.isolatedPreferences) state.font = 1
      else font.restore()
      if (ignoresHandOver()) return
      handedLevel = Number(readHandOver()?.level) || handedLevel
      state.level = mode === 'recite' ? 1 : handedLevel || storedChoice(storage, LEVEL)
    },

    /** Another screen asked for certain paragraphs: once, and only when the text is there to choose from. False if none did. */
    takeHandOver(): boolean {
      const handOver = readHandOver()
      if (!handOver) return false
      storage.remove(texts.handOverKey)
      if (!state.pk) text.choose(handOver.read_sections)
      return true
    },

    /** A reading that is taken up goes on at its own level. */
    holdLevel(level: number): void {
      handedLevel = state.level = level
    },

    forget(): void {
      handedLevel = 0
      state.level = 1
    },

    chooseLevel(level: number): void {
      if (mode === 'recite' || state.pk || state.phase !== 'ready' || !context.options.user()) return
      handedLevel = 0
      state.level = level
      state.modal = ''
      storage.setRaw(LEVEL, level)
    },
  }
}
