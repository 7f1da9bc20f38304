/*
 * Decides between the start screen and the map, loads the levels, and chooses which chapter is
 * open and which level comes into view. load comes first, as it notes whether the map was asked
 * for; each show then reads the tutorial mark again and refreshes. A wanted answer goes through
 * apply, which rebuilds the chapters, the cache and the target, and the target is scrolled to once
 * the map is on screen. Touches hold the view until hide, and forget clears what belongs to a
 * pupil.
 */
import { nextTick, shallowReactive, shallowRef } from 'vue'
import { sharedPictures } from '@/core/config/settings'
import { plainMessageOf } from '@/core/messageOf'
import { loadQuietly } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { GAME_HALL, hallBook } from '../../../shared/hall'
import { gamePage, goBackOr } from '../../pages'
import { ChaiziApi } from '../chaiziApi'
import type { ChaiziLevelList } from '../answers'
import { chaiziLevelCache, LAST_LEVEL, type LastLevel, TUTORIAL_DONE } from '../progress'
import { buildChaiziChapters, type ChaiziChapter, type ChaiziLevel, chaiziLevelRefs } from './chapters'

/**
 * Both have defaults and can be replaced in tests. The user is a function because the pupil can
 * change during the life of the model.
 */
interface Parts {
  api?: Pick<ChaiziApi, 'list'>
  user?(): Pick<UserRecord, 'userid'> | null
}

/** What the map is to show first. */
interface Target { chapterId: string, elementId: string }

export const chaiziLandingShare = {
  title: '点笔画、拆汉字，边玩边学，来挑战你的想象力！',
  path: gamePage('chaiziLanding'),
  imageUrl: `${sharedPictures}game/czyx_share.png`,
  params: { game: 'chaizi' },
}

export const levelElement = ({ key }: ChaiziLevel): string => `chaizi-level-${key}`

/**
 * Prefers the level to play, or the one played last if that is further on: with 5 active, a stored
 * 3 gives 5 and a stored 8 gives 8. Without an active level the stored one counts, then the last
 * cleared, then the first. No levels give no target.
 */
function chooseTarget(chapters: readonly ChaiziChapter[], userId: string): Target | undefined {
  const levels = chapters.flatMap(({ id, levels }) => levels.map(level => ({ ...level, chapterId: id })))
  const stored = storage.getRaw<Partial<LastLevel>>(LAST_LEVEL)
  const last = stored?.userId === userId ? levels.find(({ levelNum }) => levelNum === stored.level) : undefined
  const active = levels.find(({ status }) => status === 'active')
  const furthest = active && last && last.levelNum > active.levelNum ? last : active ?? last
  const level = furthest ?? levels.filter(({ status }) => status === 'cleared').at(-1) ?? levels[0]
  return level && { chapterId: level.chapterId, elementId: levelElement(level) }
}

/** The entrance of the game: a start screen for newcomers, and the map of all levels. */
export function createChaiziLandingModel({ api = new ChaiziApi(), user = currentUser }: Parts = {}) {
  const state = shallowReactive({
    /** The map has taken the place of the start screen. */
    started: false,
    tutorialDone: false,
    loading: false,
    loaded: false,
    failure: '',
    /** Id of the open chapter. */
    expanded: '',
    /** Id of the element to bring into view. */
    scroll: '',
  })
  const chapters = shallowRef<ChaiziChapter[]>([])
  const tutorial = shallowRef<{ id: number } | null>(null)
  const session = new PageSession(user)
  const userId = () => String(user()?.userid ?? '')
  // False until an answer has brought a tutorial, so start() has to load before it asks.
  const needsTutorial = () => !state.tutorialDone && !!tutorial.value
  let showsMap = false
  /** The pupil went to the tutorial from here. */
  let isTutorialLaunched = false
  /** The pupil looks around: a level that arrives late changes the marks, but not the view. */
  let isHeld = false
  let target: Target | undefined
  // Remembered because the current user may already be another pupil when forget() clears the
  // cache.
  let cacheOwner = ''

  async function bringIntoView(): Promise<void> {
    if (!state.started || !session.visible || !target) return
    // Emptied before, so that the same level comes into view once more.
    state.scroll = ''
    // Vue gathers changes made within one tick; without the wait, emptying and setting the same id
    // would look like no change.
    await nextTick()
    // Read again, since forget() may have dropped the target during the wait.
    state.scroll = target?.elementId ?? ''
  }

  function apply({ list, tutorial: offered }: ChaiziLevelList): void {
    tutorial.value = offered ?? null
    chapters.value = buildChaiziChapters(list)
    cacheOwner = userId()
    chaiziLevelCache.set(cacheOwner, chaiziLevelRefs(chapters.value))

    const before = target
    target = chooseTarget(chapters.value, userId())
    const isOpenOneGone = !!state.expanded && chapters.value.every(({ id }) => id !== state.expanded)
    // After the first load the view stays if it is held or the target is the same. A vanished open
    // chapter overrides both, as nothing would be open otherwise. A chapter that the pupil closed
    // leaves expanded empty and doesn't count as vanished.
    if (state.loaded && (isHeld || target?.elementId === before?.elementId) && !isOpenOneGone) return
    Object.assign(state, { loaded: true, expanded: target?.chapterId ?? '' })
    void bringIntoView()
  }

  async function refresh(): Promise<void> {
    if (!user()) return
    await loadQuietly(state, session, async (isWanted) => {
      const found = await api.list().catch((error) => {
        throw new Error(plainMessageOf(error, '关卡加载失败，请重试'))
      })
      // An answer that arrives after the pupil has changed is dropped here.
      if (isWanted()) apply(found)
    })
  }

  async function startTutorial(): Promise<void> {
    if (!session.visible) return
    if (!tutorial.value?.id) return showToast({ title: '教程数据暂不可用' })
    const { status } = await navigate('navigateTo', { url: gamePage('chaiziGame'), params: { word_id: tutorial.value.id, tutorial: 1 } })
    // A failed navigation doesn't count, so the next show() won't take it for a return from the
    // tutorial.
    isTutorialLaunched = status !== 'failed'
  }

  return withSession(session, {
    state,
    chapters,
    tutorial,
    refresh,
    startTutorial,

    load({ show_map }: Record<string, string>): void {
      showsMap = state.started = show_map === '1'
    },

    async show(): Promise<void> {
      state.tutorialDone = storage.getRaw(TUTORIAL_DONE) === '1'
      // The map opens if it was asked for, or on return from a finished tutorial. Otherwise a
      // tutorial still to be done brings back the start screen, and in other cases the screen
      // stays as it was.
      if (showsMap || isTutorialLaunched && state.tutorialDone) state.started = true
      else if (needsTutorial()) state.started = false
      // Cleared after use, so one launch counts for one return only.
      isTutorialLaunched = false
      await refresh()
    },

    hide(): void {
      isHeld = false
    },

    forget(): void {
      // Takes away the claim of requests under way, so that their answers aren't applied to the
      // next pupil.
      session.reset()
      chapters.value = []
      tutorial.value = null
      target = undefined
      isTutorialLaunched = false
      // With loaded false again, the next apply() chooses the view afresh, even during a hold.
      Object.assign(state, { started: showsMap, loaded: false, failure: '', expanded: '', scroll: '' })
      chaiziLevelCache.clear(cacheOwner)
    },

    async start(): Promise<void> {
      if (!session.visible) return
      // The pupil may leave or change while the levels load; the captured view tells whether this
      // tap still counts afterwards.
      const view = session.capture()
      if (!state.loaded) await refresh()
      // A failed load leaves the start screen with its failure text, and the next tap tries again.
      if (!state.loaded || !session.valid(view)) return
      if (needsTutorial()) return startTutorial()
      state.started = true
      // Needed here because apply() couldn't scroll while started was still false.
      void bringIntoView()
    },

    /** For every touch of the map. */
    hold(): void {
      isHeld = true
    },

    toggle(chapterId: string): void {
      if (!session.visible) return
      isHeld = true
      // Tapping the open chapter closes it. The scroll id is emptied so that it no longer points
      // to the earlier target.
      Object.assign(state, { expanded: state.expanded === chapterId ? '' : chapterId, scroll: '' })
    },

    open({ status, levelNum, levelId, wordId, nextLevelNum, nextLevelId, nextWordId }: ChaiziLevel): void {
      if (!session.visible) return
      if (status === 'locked') return showToast({ title: '请先通过上一关解锁' })
      if (!levelId || !wordId) return showToast({ title: '关卡数据不完整' })
      // The next level goes along whole or not at all; the last level has empty links and sends
      // none, which parseChaiziQuery reads as 0.
      const next = nextLevelNum && nextLevelId && nextWordId ? { next_level: nextLevelNum, next_level_id: nextLevelId, next_word_id: nextWordId } : {}
      void navigate('navigateTo', { url: gamePage('chaiziGame'), params: { level: levelNum, level_id: levelId, word_id: wordId, ...next } })
    },

    back: () => goBackOr({ url: GAME_HALL, params: hallBook() }),
  }) satisfies PageModel & Record<string, unknown>
}
