/*
 * Joins the level map, the sorting belt, the combo effects, the question dialog and the saving of
 * results into one page model. A level goes from startLevel, which fetches its words, through
 * beginLevel to the belt; the belt's end calls finishLevel, which saves, and a stored report leads
 * to celebrate and the diploma. Whatever covers the game sets the runtime's dialog flag, which
 * pauses it. Answers that arrive late are told apart by the run counter, the listings counter and
 * the captured session, so code after an await has to check them before it writes state.
 */
import { computed, shallowReactive, watch } from 'vue'
import { urlBases } from '@/core/config/settings'
import { messageOf } from '@/core/messageOf'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { storage as sharedStorage } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import type { ShareEvent } from '@/core/share/usePageShare'
import type { StorageService } from '@/core/storage/service'
import { showToast } from '@/platform/dialogs'
import { AwardCopywriter, fallbackAwardCopy, fetchAwardCopyFile } from '../../../shared/award/awardCopywriter'
import type { StarAward } from '../../../shared/award/awardPicture'
import { GAME_HALL, hallBook } from '../../../shared/hall'
import { createLevelSaving } from '../../flow/levelSaving'
import { gamePage, goBackOr } from '../../pages'
import { type StoredGameReport } from '../../reports/gameReport'
import type { GameRuntime } from '../../runtime/gameRuntime'
import { RIGHT, WON, WRONG } from '../../runtime/sounds'
import { createLevelMap } from '../levels/levelMap'
import { polyphoneApi, type PolyphoneApi } from '../levels/polyphoneApi'
import type { PolyphoneLevel, PolyphoneWordItem } from '../levels/polyphoneLevels'
import { createComboEffects } from './comboEffects'
import { createGameQuestion } from './gameQuestion'
import { polyphoneTutorial } from './polyphoneTutorial'
import { type BeltItem, createSortingBelt } from './sortingBelt'

/**
 * Each part may be left out; createPolyphoneSortGame then takes the shared one.
 */
interface Parts {
  user?(): Pick<UserRecord, 'userid'> | null
  storage?: Pick<StorageService, 'getRaw' | 'setRaw'>
  api?: Pick<PolyphoneApi, 'list' | 'word' | 'create'>
  copywriter?: Pick<AwardCopywriter, 'award'>
  random?(): number
}

interface LevelStart {
  /** The words that were sorted rightly in a row go on counting. */
  keepCombo?: boolean
  /** The tutorial has just been played. */
  skipAsk?: boolean
}

const polyphoneShareImage = `${urlBases.static}/assets/vxbl/images/game/dyzfj.png`
const polyphoneAwardFile = 'assets/vxbl/json/polyphone_game_awards.json'
const polyphoneAwardCopywriter = new AwardCopywriter({ fetchFile: () => fetchAwardCopyFile(polyphoneAwardFile) })

const GAME = '多音字分拣'
const TUTORIAL_OFFERS = 3
/**
 * Without a userid, or with 0, the offers are counted under guest.
 */
const polyphoneTutorialAskKey = (userid?: UserRecord['userid']) => `polyphone_sort_tutorial_ask_v1_${userid || 'guest'}`

/** The game in which words ride over a belt and are dragged into the bin of the reading that a character has in them. */
export function createPolyphoneSortGame(runtime: GameRuntime, {
  user = currentUser,
  storage = sharedStorage,
  api = polyphoneApi,
  copywriter = polyphoneAwardCopywriter,
  random = Math.random,
}: Parts = {}) {
  const session = new PageSession(user)
  const state = shallowReactive({
    gameStatus: 'ready' as 'ready' | 'map' | 'playing' | 'end',
    dataStatus: 'idle' as 'idle' | 'loading' | 'ready' | 'error',
    dataError: '',
    levelLoading: false,
    levelError: '',
    currentLevel: null as PolyphoneLevel | null,
    showTutorialAsk: false,
    tutorialActive: false,
    stars: 0,
    award: null as StarAward | null,
    awardVisible: false,
    /** File of the diploma's picture. */
    awardImage: '',
    /** The window is a phone held sideways. */
    viewportBlocked: false,
  })
  const map = createLevelMap()
  const effects = createComboEffects(runtime, random)
  const question = createGameQuestion(runtime)
  // The belt calls finishLevel when its words are done; as a function declaration it can be handed
  // over before its place in the code.
  const belt = createSortingBelt(runtime, effects, question, finishLevel)
  const saving = createLevelSaving(api)
  // Undefined after the last level. It may be read only once currentLevel is set.
  const nextLevel = computed(() => map.levels.value.find(({ index }) => index === state.currentLevel!.index + 1))
  let bookId = ''
  let wasTutorialOffered = false
  let item: PolyphoneWordItem | null = null
  // The list request under way, shared by all who ask for it meanwhile.
  let listing: Promise<void> | undefined
  // The request that prepare began early; fetchLevels uses it once.
  let ahead: ReturnType<typeof api.list> | undefined
  let listings = 0
  /** Another one for each level and each change of the screen: what was begun before holds no more. */
  let run = 0

  const isCovered = computed(() => !!belt.state.tip || state.showTutorialAsk || state.tutorialActive || state.awardVisible || state.viewportBlocked)
  const stop = [
    // Also when the runtime begins anew: while something covers the game, it must not run.
    watch([isCovered, () => runtime.state.dialog], ([covered]) => { runtime.state.dialog = covered }, { flush: 'sync' }),
    watch(() => saving.state.stored, stored => stored && void celebrate(stored), { flush: 'sync' }),
  ]

  // Ends all that belongs to the present screen. Raising run first makes pending work of
  // startLevel, celebrate and askToLeave void. gameStatus and currentLevel are left to the caller,
  // and viewportBlocked stays because the phone is still held as it was.
  function reset(): void {
    run++
    runtime.reset()
    question.takeBack()
    saving.forget()
    belt.clear()
    effects.clear()
    map.stopScrolling()
    Object.assign(state, { levelLoading: false, levelError: '', showTutorialAsk: false, tutorialActive: false, award: null, awardVisible: false, awardImage: '' })
  }

  async function fetchLevels(): Promise<void> {
    const view = session.capture()
    const mine = ++listings
    const isCurrent = () => mine === listings && session.valid(view)
    Object.assign(state, { dataStatus: 'loading', dataError: '' })
    const answer = ahead ?? api.list()
    // A second try must send a new request, not wait for the same failed one.
    ahead = undefined
    try {
      const chapters = await answer
      if (!isCurrent()) return
      map.chapters.value = chapters
      state.dataStatus = 'ready'
      if (state.gameStatus === 'map') map.showProgress()
    }
    catch (error) {
      if (isCurrent()) Object.assign(state, { dataStatus: 'error', dataError: messageOf(error, '关卡加载失败，请重试') })
    }
    finally {
      // Only the newest request clears the slot; an older one would otherwise throw away the
      // promise of its successor.
      if (isCurrent()) listing = undefined
    }
  }

  async function retryLoadData(): Promise<void> {
    // Nothing is loaded during a level or on its end screen. The list is asked for again when the
    // map or the start screen opens.
    if (session.visible && ['ready', 'map'].includes(state.gameStatus)) await (listing ??= fetchLevels())
  }

  // Loads that hide has overtaken no longer touch the state, so their flags are put right here. If
  // listing stayed, the next show would wait for an answer that is going to be ignored. Levels
  // that are already known still count as ready.
  function dropLoads(): void {
    listing = undefined
    Object.assign(state, { levelLoading: false, dataStatus: map.levels.value.length ? 'ready' : 'idle' })
  }

  function openLevelMap(): void {
    if (!session.visible || !map.levels.value.length) return
    // Has to be read before reset and the new status. From the start screen with a loaded list the
    // map opens without a request; after a level the old list is shown first and a fresh one
    // follows.
    const isStale = state.gameStatus !== 'ready' || state.dataStatus !== 'ready'
    reset()
    state.gameStatus = 'map'
    map.showProgress(true)
    if (isStale) void retryLoadData()
  }

  function backToReady(): void {
    reset()
    state.gameStatus = 'ready'
    void retryLoadData()
  }

  /** The first levels begin with an offer to be shown how it works. */
  function mayOfferTutorial(): boolean {
    if (wasTutorialOffered) return false
    const key = polyphoneTutorialAskKey(user()?.userid)
    const offers = Number(storage.getRaw(key)) || 0
    if (offers >= TUTORIAL_OFFERS) return false
    // The offer counts when it is made, whatever the pupil answers.
    wasTutorialOffered = true
    storage.setRaw(key, offers + 1)
    return true
  }

  // Also used after the tutorial, with the words that were already fetched. reset comes first,
  // since it clears the belt that begin fills, and it also takes levelLoading back.
  function beginLevel(level: PolyphoneLevel, words: PolyphoneWordItem, { keepCombo = false, skipAsk = false }: LevelStart): void {
    reset()
    item = words
    belt.begin(words, keepCombo)
    Object.assign(state, { gameStatus: 'playing', currentLevel: level, stars: 0 })
    // With the offer open the belt isn't started yet; onTutorialAskSkip does that, or the level
    // begins anew after the tutorial.
    if (!skipAsk && mayOfferTutorial()) state.showTutorialAsk = true
    else belt.start()
  }

  async function startLevel(level: PolyphoneLevel, start: LevelStart = {}): Promise<void> {
    // While a result is being saved no level may begin, because beginLevel's reset would forget
    // that saving.
    if (!session.visible || state.levelLoading || saving.state.saving || !map.isUnlocked(level)) return
    const view = session.capture()
    // Also makes a diploma void that is still waiting for its text.
    const mine = ++run
    const isCurrent = () => mine === run && session.valid(view)
    Object.assign(state, { levelLoading: true, levelError: '' })
    try {
      const words = await api.word(level)
      if (isCurrent()) beginLevel(level, words, start)
    }
    catch (error) {
      if (!isCurrent()) return
      Object.assign(state, { levelLoading: false, levelError: messageOf(error, '题目加载失败，请重试') })
      showToast({ title: state.levelError })
    }
  }

  function onTapLevel(level: PolyphoneLevel): void {
    if (map.isUnlocked(level)) void startLevel(level)
    else showToast({ title: '先过前面一关吧' })
  }

  // The status has to be end before the saving, which refuses any other. The effects are cleared
  // so that no cheer for the last word lies over the result.
  function finishLevel(): void {
    state.gameStatus = 'end'
    effects.clear()
    retrySaveProgress()
  }

  // Serves the first attempt and each later one; both read the belt, which keeps its time and
  // errors until the next reset.
  function retrySaveProgress(): void {
    const { currentLevel } = state
    if (!session.visible || state.gameStatus !== 'end' || !currentLevel) return
    const { playTimeSec, errorCount } = belt.state
    void saving.save({
      game_type: 'polyphonic_match',
      book_id: 0,
      article_id: 0,
      entity_id: currentLevel.id,
      duration: playTimeSec,
      list: [{ id: currentLevel.wordId, error_count: errorCount }],
    })
  }

  // Runs as soon as the saving has a stored report. Stars and duration come from that report, and
  // run is only remembered here, not raised.
  async function celebrate({ duration = 0, stars = 1 }: StoredGameReport): Promise<void> {
    const mine = run
    map.clear(state.currentLevel?.id)
    state.stars = stars
    belt.state.playTimeSec = duration
    const words = item!.words.length
    // Counts words, not errors: one wrong word out of three gives 1/3, however often it went
    // wrong. 12 seconds for three words give an average of 4.
    const result = { errorRate: belt.state.wrongList.length / words, avgTime: duration / words, exerciseType: GAME }
    const copy = await copywriter.award(stars, result).catch(() => fallbackAwardCopy)
    // Waits until the page is visible and only then compares run, since the pupil may have gone on
    // to something else meanwhile.
    if (await runtime.awaitVisible() && mine === run) Object.assign(state, { award: { ...copy, star: stars }, awardVisible: true })
  }

  /** Begins the level that the tutorial came before. */
  function finishTutorial(): void {
    // The level starts from its first word, so nothing done in the tutorial counts.
    if (state.tutorialActive) beginLevel(state.currentLevel!, item!, { skipAsk: true })
  }

  function closeSettings(): void {
    runtime.close()
    // The wait for the next hint goes on during a pause, so the number shown has to catch up.
    belt.refreshCooldown()
  }

  async function askToLeave(): Promise<void> {
    const mine = run
    // The buttons are the other way round than usual: cancel leaves the level and confirm goes on.
    // A question that was taken back gives neither, and the level stays.
    const { cancel } = await question.ask('exit', { title: '退出本关', content: '退出后，本关尚未完成的进度将不保留。', cancelText: '退出', confirmText: '继续练习' })
    if (cancel && mine === run) openLevelMap()
  }

  return withSession(session, {
    state,
    map,
    belt,
    effects: effects.state,
    saving: saving.state,
    nextLevel,
    retryLoadData,
    openLevelMap,
    backToReady,
    startLevel,
    onTapLevel,
    retrySaveProgress,
    finishTutorial,
    closeSettings,

    load({ book_id = '' }: Record<string, string>): void {
      bookId = book_id
    },

    /** The levels are on their way while the app starts. */
    prepare(): void {
      ahead = api.list()
      // Keeps an early failure from being reported as unhandled; fetchLevels awaits the same
      // promise and shows the error.
      ahead.catch(() => {})
    },

    show(): Promise<void> {
      runtime.show()
      runtime.prepare(RIGHT, WRONG, WON)
      belt.refreshCooldown()
      return retryLoadData()
    },

    // The level itself is kept, without a reset, so that show can go on with it.
    hide(): void {
      runtime.hide()
      question.takeBack()
      dropLoads()
      effects.clear()
    },

    dispose(): void {
      reset()
      stop.forEach(end => end())
      effects.dispose()
      runtime.dispose()
    },

    /** A level goes on once its pupil has signed in again. */
    outlivesSession: true,
    // Drops what belonged to the former pupil, including a list that was requested early and the
    // note that the tutorial was offered.
    forget(): void {
      reset()
      map.chapters.value = []
      item = null
      ahead = undefined
      wasTutorialOffered = false
      Object.assign(state, { gameStatus: 'ready', dataStatus: 'idle', dataError: '', currentLevel: null })
    },

    /** Levels that were held back have arrived: a list in view may be older. */
    levelsStored(): void {
      // Otherwise retryLoadData would join a request that may have left before the levels arrived.
      // The older answer is then ignored by its number.
      listing = undefined
      void retryLoadData()
    },

    onTutorialAskSkip(): void {
      if (!state.showTutorialAsk) return
      state.showTutorialAsk = false
      belt.start()
    },

    onTutorialAskEnter(): void {
      if (!state.showTutorialAsk) return
      Object.assign(state, { showTutorialAsk: false, tutorialActive: true })
      belt.demonstrate(polyphoneTutorial)
    },

    /** A word may be taken off the belt. */
    canDrag: () => state.tutorialActive ? runtime.state.visible && !runtime.state.exit && !state.viewportBlocked : belt.canPlay(),

    sortInto(binIndex: number, card: BeltItem): void {
      const bin = belt.state.bins[binIndex]
      // A card that has meanwhile left the belt is ignored. In the tutorial a wrong bin does
      // nothing, and the drag layer puts the word back.
      if (!bin || card !== belt.state.card) return
      if (!state.tutorialActive) belt.sort(card, bin)
      else if (binIndex === card.readingIndex) finishTutorial()
    },

    setViewportBlocked(blocked: boolean): void {
      // isCovered watches this, so the game pauses and goes on by itself.
      state.viewportBlocked = blocked
    },

    openSettings(): void {
      if (state.gameStatus === 'playing' && !isCovered.value) runtime.open()
    },

    closeAward(): void {
      // The award itself stays until the next reset, so it can still be shared.
      state.awardVisible = false
    },

    imageReady(path: string): void {
      // A picture that is finished after the diploma was closed is dropped.
      if (session.visible && state.awardVisible) state.awardImage = path
    },

    // Each call takes away one layer, the uppermost first: diploma, settings, tip. Only then does
    // it ask about leaving a level, go back to the start screen from the map or the end, or leave
    // the game from the start screen.
    goBackDashboard(): void {
      if (state.awardVisible) state.awardVisible = false
      else if (runtime.state.settingsOpen) closeSettings()
      else if (belt.state.tip) belt.closeTip()
      else if (state.gameStatus === 'playing') void askToLeave()
      else if (state.gameStatus === 'ready') void goBackOr({ url: GAME_HALL, params: hallBook({ book_id: bookId }) })
      else backToReady()
    },

    share(shared?: ShareEvent) {
      const page = (title: string, share_scene: string, imageUrl = polyphoneShareImage) =>
        ({ title, path: gamePage('polyphoneSort'), params: { game: 'polyphoneSort', book_id: bookId, share_scene }, imageUrl })
      // An empty awardImage is passed as undefined, so that the default picture takes its place.
      if (shared?.target?.id === 'awardShareBtn' && state.award) return page(state.award.shareText, 'award', state.awardImage || undefined)
      if (state.gameStatus !== 'end') return page('多音字认不准？你来这里练一练！', 'default')
      // After a saved level the seconds are those of the stored report, because celebrate has
      // written them to the belt.
      return page(`我用${belt.state.playTimeSec}秒，轻松掌握${belt.state.char}字的多音，你呢？`, 'report')
    },
  }) satisfies PageModel & Record<string, unknown>
}

export type PolyphoneSortGame = ReturnType<typeof createPolyphoneSortGame>
