import { computed, nextTick, shallowReactive, shallowRef } from 'vue'
import { isLevelUnlocked, type PolyphoneChapter, type PolyphoneLevel, polyphoneProgress, type ReadingChapterId } from './polyphoneLevels'

export const levelElement = ({ id }: Pick<PolyphoneLevel, 'id'>): string => `lv-${id}`

/** The chapters with their levels, how far the pupil has come, and what of it is to be seen. */
export function createLevelMap() {
  // Not reactive to the core: every cell asks about its neighbours.
  const chapters = shallowRef<PolyphoneChapter[]>([])
  const state = shallowReactive({
    collapsedChapterIds: [] as readonly ReadingChapterId[],
    /** Id of the element to bring into view. */
    mapScrollInto: '',
  })
  const levels = computed(() => chapters.value.flatMap(chapter => chapter.levels))
  const progress = computed(() => polyphoneProgress(levels.value))
  const current = computed(() => levels.value.find(({ id }) => id === progress.value.currentId))
  const isUnlocked = (level: PolyphoneLevel) => isLevelUnlocked(level, progress.value.cleared, levels.value)
  const isCollapsed = (id: ReadingChapterId) => state.collapsedChapterIds.includes(id)
  let shownLevel: number | undefined
  /** The pupil looks around: a level that arrives late changes the marks, but not the view. */
  let isHeld = false
  let scroll = 0

  function stopScrolling(): void {
    scroll++
    state.mapScrollInto = ''
  }

  async function scrollTo(level: PolyphoneLevel): Promise<void> {
    // Emptied before, so that the same level comes into view once more.
    stopScrolling()
    const mine = scroll
    await nextTick()
    if (mine === scroll) state.mapScrollInto = levelElement(level)
  }

  return {
    state,
    chapters,
    levels,
    progress,
    isUnlocked,
    isCollapsed,
    stopScrolling,

    /** The pupil has just passed it. */
    clear(id?: number): void {
      const clearIn = (level: PolyphoneLevel) => level.id === id ? { ...level, done: true } : level
      chapters.value = chapters.value.map(chapter => ({ ...chapter, levels: chapter.levels.map(clearIn) }))
    },

    rangeText({ levels }: PolyphoneChapter): string {
      const cleared = levels.filter(({ done }) => done).length
      return `第${levels[0]!.index}–${levels.at(-1)!.index}关 · 已过${cleared}/${levels.length}`
    },

    /** Opens the chapter of the level that comes next, unless the pupil has been brought there before. */
    showProgress(again = false): void {
      const level = current.value
      if (again) isHeld = false
      if (!level || !again && (isHeld || level.id === shownLevel)) return
      shownLevel = level.id
      state.collapsedChapterIds = chapters.value.map(({ id }) => id).filter(id => id !== level.chapterId)
      void scrollTo(level)
    },

    /** For every touch of the map. */
    hold(): void {
      isHeld = true
    },

    toggleChapter(id: ReadingChapterId): void {
      const chapter = chapters.value.find(chapter => chapter.id === id)
      if (!chapter) return
      if (!isCollapsed(id)) {
        state.collapsedChapterIds = [...state.collapsedChapterIds, id]
        return stopScrolling()
      }
      // Once there is a choice of chapters, one stands open at a time.
      const hasChoice = levels.value.some(level => level.chapterId !== 'two' && isUnlocked(level))
      state.collapsedChapterIds = (hasChoice ? chapters.value.map(chapter => chapter.id) : state.collapsedChapterIds).filter(other => other !== id)
      const next = chapter.levels.find(level => level === current.value) ?? chapter.levels.find(level => !level.done && isUnlocked(level))
      void scrollTo(next ?? chapter.levels[0]!)
    },
  }
}
