import type { ExplanationTab, WordItem } from './wordItem'

const STORY = 5

/** The story behind a word has room only where the word has the whole sheet. */
export const explanationTabs = ({ tabs = [] }: WordItem, detail = false): ExplanationTab[] => detail ? tabs : tabs.filter(({ id }) => id !== STORY)
