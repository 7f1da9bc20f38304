/*
 * Turns groups of level rows into the chapters of a map. Groups without levels drop out first; one
 * pass then numbers the levels across all chapters and gives each a status, and a second pass
 * copies the number and ids of each level's successor into it. The finished chapters can be
 * reduced to plain numeric refs, the shape that the level cache keeps.
 */
import type { ChaiziLevelGroup, ChaiziLevelRow } from '../answers'
import type { ChaiziLevelRef } from '../progress'

export interface ChaiziLevel {
  key: string
  levelId?: number
  wordId?: number
  /** From 1, across all chapters. */
  levelNum: number
  char: string
  status: 'cleared' | 'active' | 'locked'
  /** Empty texts behind the last level. */
  nextLevelNum: number | ''
  nextLevelId: number | ''
  nextWordId: number | ''
}

export interface ChaiziChapter {
  id: string
  name: string
  levelFrom: number
  levelTo: number
  levelTotal: number
  levels: ChaiziLevel[]
  doneCount: number
}

const DIGITS = ['', '一', '二', '三', '四', '五', '六', '七', '八', '九']

export function chaiziChapterName(number: number): string {
  // A single ten gets no digit before it, and the empty first entry of DIGITS ends round tens: 10
  // gives 第十章, 12 第十二章, 20 第二十章. From 100 on the number keeps its own digits.
  const [tens, ones] = [Math.floor(number / 10), number % 10]
  if (tens > 9) return `第${number}章`
  return `第${tens > 1 ? DIGITS[tens] : ''}${tens ? '十' : ''}${DIGITS[ones]}章`
}

/**
 * True, 1 and "1" count as done; a missing flag becomes NaN and doesn't.
 */
const isDone = ({ is_done }: ChaiziLevelRow) => is_done === true || Number(is_done) === 1

/**
 * Needs the levels of all chapters in one list, so that the last level of a chapter leads to the
 * first of the next.
 */
function linkLevels(levels: ChaiziLevel[]): void {
  levels.forEach((level, index) => {
    const next = levels[index + 1]
    if (next) Object.assign(level, { nextLevelNum: next.levelNum, nextLevelId: next.levelId ?? '', nextWordId: next.wordId ?? '' })
  })
}

/** Levels are passed in their order: the first that isn't yet is the one to play. */
export function buildChaiziChapters(groups: readonly ChaiziLevelGroup[] = []): ChaiziChapter[] {
  const filled = groups.flatMap(group => group.levels?.length ? [{ ...group, levels: group.levels }] : [])
  // Compared below as an object, not by id. Done rows behind it stay cleared, and when all are
  // done none is active.
  const active = filled.flatMap(({ levels }) => levels).find(row => !isDone(row))
  let levelNum = 0

  const chapters = filled.map((group, position): ChaiziChapter => {
    const levels = group.levels.map((row, index): ChaiziLevel => ({
      key: row.id ? String(row.id) : `${position}_${index}`,
      levelId: row.id,
      wordId: row.word?.id,
      levelNum: ++levelNum,
      char: row.word?.word ?? '',
      status: isDone(row) ? 'cleared' : row === active ? 'active' : 'locked',
      nextLevelNum: '',
      nextLevelId: '',
      nextWordId: '',
    }))
    // The counter now stands at this chapter's last level: chapters of 3 and 2 levels span 1 to 3
    // and 4 to 5.
    return {
      id: `chaizi_chapter_${group.id || group.chapter_id || `${group.grade_id || 'group'}_${group.term_id || position + 1}`}`,
      name: group.chapter_name || chaiziChapterName(position + 1),
      levelFrom: levels[0]!.levelNum,
      levelTo: levelNum,
      levelTotal: levels.length,
      levels,
      doneCount: levels.filter(({ status }) => status === 'cleared').length,
    }
  })
  linkLevels(chapters.flatMap(({ levels }) => levels))
  return chapters
}

/**
 * An id that is missing or no number becomes 0.
 */
export const chaiziLevelRefs = (chapters: readonly ChaiziChapter[]): ChaiziLevelRef[] =>
  chapters.flatMap(({ levels }) => levels).map(({ levelNum, levelId, wordId }) => ({ level: levelNum, levelId: Number(levelId) || 0, wordId: Number(wordId) || 0 }))
