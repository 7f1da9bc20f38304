/*
 * Adds to the shared practice what reciting needs: a kind of help, the blanks drawn from it and a
 * record of its own form. The mode set by homework goes before the one the pupil chose, and the
 * blanks follow whichever holds.
 */
import { computed, shallowRef } from 'vue'
import { storage } from '@/core/services'
import { STORE_RECITAL } from '@/study/outbox/paths'
import type { PracticeOptions } from '../practice/options'
import { ReadingPractice } from '../practice/practice'
import { buildReciteBlanks, type ReciteCell } from './blanks'
import { chooseReciteHintMode, type HintStorage, recallReciteHintMode, type ReciteHintMode, reciteHintModes } from './hintModes'
import { buildReciteRecord } from './reciteRecord'

type RecitePracticeOptions = Omit<PracticeOptions, 'mode' | 'storePath' | 'recordParams'>

/** A pupil recites a text from memory, with some of its characters as a help. */
export class RecitePractice extends ReadingPractice {
  private chosenMode

  private teacherMode = computed(() => this.state.homeworkId
    ? reciteHintModes.find(({ mode }) => mode === Number(this.homeworkConfig?.recite_mode))
    : undefined)

  /** Drawn anew with each section, not when the same one is recited again. */
  private hiddenText = computed(() => {
    // The computed value is kept while section and mode stay the same, which holds even a random
    // draw still. Sections in 'phoneme' mode are hidden by words, not by characters.
    const { current, mode } = this
    return current ? buildReciteBlanks(current.s_arr, mode.type, current.zy_mode === 'phoneme') : []
  })

  constructor(options: RecitePracticeOptions, device?: ConstructorParameters<typeof ReadingPractice>[1], private hintStorage: HintStorage = storage) {
    super({
      ...options,
      mode: 'recite',
      storePath: STORE_RECITAL,
      // Reads the state only when a record is built; this can't be used before super has returned,
      // so the parent's constructor must not call it.
      recordParams: context => buildReciteRecord(context, this.state),
    }, device)
    // Has to follow super, as does any use of mode. Recalling also stores the choice again for
    // another week.
    this.chosenMode = shallowRef(recallReciteHintMode(hintStorage))
  }

  get mode(): ReciteHintMode { return this.teacherMode.value ?? this.chosenMode.value }
  get hasTeacherReciteMode(): boolean { return !!this.teacherMode.value }
  get blanks(): ReciteCell[][] { return this.hiddenText.value }

  chooseMode(type: string): void {
    // While homework sets the mode, a choice is neither applied nor remembered.
    if (!this.hasTeacherReciteMode) this.chosenMode.value = chooseReciteHintMode(type, this.hintStorage)
  }
}
