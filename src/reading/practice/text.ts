import { computed, reactive, shallowRef } from 'vue'
import type { TextbookArticle } from '@/study/lessons/article'
import { uniquePositiveIds } from '@/study/lessons/ids'
import { practiceParagraphs } from '@/study/lessons/paragraphs'
import type { HomeworkConfig } from '@/study/lessons/readingService'
import { type AssessmentSection, buildAssessmentSections } from '@/study/lessons/sections'
import { CLASS_SUMMER_PLAN } from '@/study/plans/summerPlan'
import type { AssessedWord } from '@/study/speech/result'
import type { PracticeMode } from './modes'
import type { PracticeProfile } from './options'
import type { PracticeState } from './state'

/** The text that is practised: its paragraphs, which of them are chosen, and the recordings that they are read in. */
export function createPracticeText(state: PracticeState, { fullText, divide }: PracticeProfile) {
  const article = shallowRef<TextbookArticle | null>(null)
  const sections = shallowRef<AssessmentSection[]>([])
  const paragraphs = computed(() => article.value ? practiceParagraphs(article.value) : [])
  /** The choice with which the page was opened: a teacher's, a rival's, or none. */
  let asked: unknown

  const text = reactive({
    article,
    homeworkConfig: shallowRef<HomeworkConfig | undefined>(),
    sections,
    /** How the characters of the last section were read. */
    words: shallowRef<AssessedWord[]>([]),
    paragraphs,
    current: computed(() => sections.value[state.index]),
    isLast: computed(() => state.index >= sections.value.length - 1),
    chosen: computed(() => new Set(state.selected)),
    allSelected: computed(() => state.selected.length === paragraphs.value.length),
    /** Somebody else made the choice. */
    locked: computed(() => !!state.homeworkId || state.pkLocked || state.from === CLASS_SUMMER_PLAN),

    /** Chooses what the text has of these orders, or the whole text if that is nothing. */
    choose(wanted: unknown): void {
      const orders = fullText ? [] : uniquePositiveIds(wanted)
      const all = paragraphs.value.map(({ order }) => order)
      const chosen = all.filter(order => orders.includes(order))
      state.selected = chosen.length ? chosen : all
    },
    open(opened: TextbookArticle, wanted: unknown): void {
      article.value = opened
      asked = wanted
      text.choose(asked)
    },
    /** What the pupil can't choose is chosen anew: since a half-read text was begun, it may have grown. */
    chooseAsked(): void {
      if (fullText || text.locked) text.choose(asked)
    },

    /** Adds or removes one paragraph; without an order, all of them. */
    toggle(order?: number): void {
      if (fullText || text.locked || state.phase !== 'ready') return
      if (order === undefined) state.selected = text.allSelected ? [] : paragraphs.value.map(paragraph => paragraph.order)
      else if (text.chosen.has(order)) state.selected = state.selected.filter(other => other !== order)
      else state.selected = [...state.selected, order].sort((a, b) => a - b)
    },

    /** Why this choice can't be practised. */
    objection(mode: PracticeMode): string | undefined {
      if (paragraphs.value.length && !state.selected.length) return '请先选择段落'
      // What a teacher or a challenger chose, the pupil can't add to.
      const isForgotten = mode === 'recite' && !text.locked && paragraphs.value.some(({ fullBack, order }) => fullBack && !text.chosen.has(order))
      return isForgotten ? '有必背段落未选择' : undefined
    },

    /** The recordings that these paragraphs are read in. */
    sectionsOf(selected: readonly number[]): AssessmentSection[] {
      if (!article.value) return []
      return divide?.(article.value) ?? buildAssessmentSections(article.value, paragraphs.value, selected)
    },
    /** Divides what is chosen into recordings. */
    divide(): void {
      sections.value = text.sectionsOf(state.selected)
    },
  })
  return text
}

export type PracticeText = ReturnType<typeof createPracticeText>
