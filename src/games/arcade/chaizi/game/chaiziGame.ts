/*
 * Runs one level from fetching its character to leaving it. `show` fetches the character, the view
 * reports through `hear` that it stands there, and from then on `toggle` and `check` take in
 * strokes. `take` puts a found character into its slot and, with the last one, starts saving and
 * celebrating. Ordinary levels, friends' levels and the tutorial share this path, but only the
 * ordinary ones send a result to the server. Steps of play that wait compare `generation` with the
 * number they began with, so that they don't go on in a level that was forgotten or left.
 */
import { computed, shallowReactive, shallowRef } from 'vue'
import { DeadEnd, isDeadEnd } from '@/core/api/errors'
import { plainMessageOf } from '@/core/messageOf'
import { noteFailure } from '@/core/page/loadPage'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { analytics, storage } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import type { ShareEvent } from '@/core/share/usePageShare'
import { showModal } from '@/platform/dialogs'
import { AwardCopywriter, fetchAwardCopyFile } from '../../../shared/award/awardCopywriter'
import type { StarAward } from '../../../shared/award/awardPicture'
import { clockText } from '../../../shared/clockText'
import { createLevelSaving, type LevelSaving } from '../../flow/levelSaving'
import { gamePage, goBackOr } from '../../pages'
import type { GameRuntime } from '../../runtime/gameRuntime'
import { MUSIC, WON } from '../../runtime/sounds'
import { ChaiziApi } from '../chaiziApi'
import { buildChaiziChapters, chaiziLevelRefs } from '../map/chapters'
import { chaiziLevelCache, LAST_LEVEL, type LastLevel, TUTORIAL_DONE } from '../progress'
import type { ChaiziViewNews, ChaiziViewProxy } from '../view/chaiziViewProxy'
import { parseChaiziQuery } from './chaiziQuery'
import { shareLevel } from './chaiziShare'
import { type ChaiziAnswer, type ChaiziPuzzle, type ChaiziSlot, easiestAnswer, findAnswer, nameStrokes, parseChaiziPuzzle } from './puzzle'
import { chaiziTutorialSteps } from './tutorial'

type ToastType = 'info' | 'success' | 'error'

/**
 * The caller has to bring `view` and `collect`; the other parts have defaults.
 */
interface Parts {
  /** Writes strokes on the character. */
  view: Pick<ChaiziViewProxy, 'animate'>
  /** Carries a found character to its slot. Resolves when it has arrived there. */
  collect(char: string, slot: number): Promise<void>
  /**
   * A function, so that each use sees who is signed in at that moment.
   */
  user?(): Pick<UserRecord, 'userid'> | null
  api?: Pick<ChaiziApi, 'list' | 'word'>
  saving?: LevelSaving
  copywriter?: Pick<AwardCopywriter, 'shouldShow' | 'award' | 'mark'>
}

const PICK_STROKES = '点选笔画组合汉字'
const EXERCISE = '拆字挑战'
const SECOND = 1000
/** A stroke that isn't written by then won't be. */
const LONGEST_WRITING = 2500
/** So long a character is looked at in its slot before the level goes on. */
const AFTER_FOUND = 360
const MAP = { url: gamePage('chaiziLanding'), params: { show_map: 1 } }

const chaiziAwardCopywriter = new AwardCopywriter({ fetchFile: () => fetchAwardCopyFile('assets/vxbl/json/chaizi_game_awards.json') })

/**
 * Both the first state and the one after `forget` come from here. A field that is missing here
 * would keep its old value in the next attempt.
 */
const freshLevel = () => ({
  loading: false,
  /** There is no such level. */
  failure: '',
  /** Why the level can't be played yet. */
  error: '',
  /** The character stands there. */
  ready: false,
  /** What the selected strokes are, or build. */
  preview: PICK_STROKES,
  matched: false,
  /** In the order of the taps. */
  selected: [] as readonly number[],
  hints: [] as readonly number[],
  hintRemaining: 2,
  slots: [] as readonly ChaiziSlot[],
  /** The last character, or one of the tutorial, is on its way to its slot. */
  locked: false,
  /** A stroke is being written. Only the tutorial waits for that. */
  animating: false,
  errors: 0,
  seconds: 0,
  completed: false,
  /** The next level is offered. */
  clear: false,
  /** Of the tutorial. */
  step: 0,
  toast: '',
  toastType: 'info' as ToastType,
  toastVisible: false,
  awardVisible: false,
  award: null as StarAward | null,
  awardImage: '',
  shareImage: '',
})

/** One level: smaller characters hide in a large one, and the pupil finds them by tapping its strokes. */
export function createChaiziGame(runtime: GameRuntime, {
  view,
  collect,
  user = currentUser,
  api = new ChaiziApi(),
  saving = createLevelSaving(),
  copywriter = chaiziAwardCopywriter,
}: Parts) {
  // Only its own fields are watched. `slots`, `selected` and `hints` have to be replaced as a
  // whole, since a change inside them would redraw nothing.
  const state = shallowReactive(freshLevel())
  const word = shallowRef<ChaiziPuzzle | null>(null)
  const { clock } = runtime
  const query = shallowReactive(parseChaiziQuery())
  // Who was signed in at the last `show`. `dispose` notes the level under this id, even if the
  // session has ended by then; without an id it notes nothing.
  let owner: string | undefined
  let startedAt = 0
  /** Further hints before the next submission are free. */
  let isHintCharged = false
  // Keeps a second tap from saving and leaving again while the first is still under way.
  let isMovingOn = false

  const isFriendLevel = () => query.help || query.challenge
  // Only such a level is saved, and only such a level is noted as the last one when the page goes.
  const isNormal = () => !query.tutorial && !isFriendLevel()
  const tutorialStep = computed(() => query.tutorial ? chaiziTutorialSteps[state.step] : undefined)
  // In the tutorial the step moves on only when the stroke is written. A tap before that would be
  // measured against the old step, so it is ignored.
  const isIdle = () => !runtime.paused.value && state.ready && !state.locked && !state.completed && !(query.tutorial && state.animating)
  const wait = (milliseconds: number) => new Promise<void>(resolve => clock.add(resolve, milliseconds))

  /** Rises when what is under way belongs to nobody any more. */
  let generation = 0
  /** Strokes that are being written. */
  const wet = new Set<number>()
  // Number of the latest request for the word. An answer that comes back under an older number is
  // dropped.
  let fetching = 0
  /** Whether a step may still change what the pupil sees, told once nothing lies over the game. */
  const mayGoOn = async (step: number) => await runtime.awaitVisible() && step === generation

  // All messages share one timer, so a new one isn't hidden early by the timer of the one before.
  function toast(text: string, type: ToastType = 'info', milliseconds = 1500): void {
    Object.assign(state, { toast: text, toastType: type, toastVisible: true })
    clock.replace('toast', () => { state.toastVisible = false }, milliseconds)
  }
  const tip = (text: string) => toast(text, 'info', 1200)

  // Resolves when the dialog is answered. The level may be gone by then, so callers compare
  // `generation` before they lead anywhere.
  async function ask(title: string, content: string, confirmText: string): Promise<void> {
    runtime.state.dialog = true
    await showModal({ title, content, confirmText, showCancel: false })
    runtime.state.dialog = false
  }

  // Reads `word` only when strokes are selected. So it may also be called before the character has
  // been fetched, as `hear` can do.
  function updatePreview(): void {
    const { selected } = state
    const answer = selected.length ? findAnswer(word.value!, selected) : undefined
    state.matched = !!answer
    if (answer) state.preview = `当前组合：${answer.char} ${answer.pinyin}`
    else state.preview = selected.length ? `${nameStrokes(word.value!, selected)} · 暂无匹配` : PICK_STROKES
  }

  // The message takes the place of the preview, and `isIdle` refuses taps until the view reports
  // `ready`.
  function fail(error: string): void {
    Object.assign(state, { error, preview: error, ready: false })
  }

  async function fetchWord(): Promise<void> {
    // A word that is there is kept: showing the page again neither fetches it twice nor starts the
    // time anew.
    if (word.value || state.loading) return
    if (!query.wordId) return noteFailure(state, new DeadEnd('缺少拆字词库 ID'))
    const mine = ++fetching
    Object.assign(state, { loading: true, error: '', failure: '' })
    let failure = ''
    // Failures of the request and of the parsing both end here and leave `puzzle` undefined. What
    // is noted as a dead end must belong to the latest request, as it changes the state at once.
    const puzzle = await api.word(query.wordId).then(parseChaiziPuzzle).catch((error) => {
      if (isDeadEnd(error) && mine === fetching) noteFailure(state, error)
      failure = plainMessageOf(error, '关卡加载失败，请返回重试')
    })
    // The number is compared after the wait, because `hide` may have raised it in the meantime.
    if (!await runtime.awaitVisible() || mine !== fetching) return
    state.loading = false
    if (!puzzle) return fail(failure)
    word.value = puzzle
    runtime.prepare(...puzzle.answers.map(({ sound }) => sound))
    // From here on the id of the fetched puzzle counts; `save` sends it.
    query.wordId = puzzle.id
    Object.assign(state, { slots: puzzle.slots, preview: PICK_STROKES })
    startedAt = clock.now()
    // The time is the distance from the start rather than a count of ticks, so a late tick loses
    // nothing. Once completed, it stays at what `complete` has set.
    clock.add(() => {
      if (!state.completed) state.seconds = Math.floor((clock.now() - startedAt) / SECOND)
    }, SECOND, true)
  }

  /** A level opened from the map knows the next one; one that follows another has to look. */
  async function findNextLevel(): Promise<void> {
    // A known `nextWordId` also means that the search has succeeded, so later calls end here. A
    // search that failed leaves it empty and is repeated by the next call.
    if (query.tutorial || !query.levelId || query.nextWordId) return
    const userId = String(user()?.userid ?? '')
    const step = generation
    if (!chaiziLevelCache.get(userId).length) {
      const found = await api.list().catch(() => null)
      if (!found || step !== generation) return
      chaiziLevelCache.set(userId, chaiziLevelRefs(buildChaiziChapters(found.list)))
    }
    const levels = chaiziLevelCache.get(userId)
    const place = levels.findIndex(({ levelId }) => levelId === query.levelId)
    // A level that isn't in the list has the place -1, and adding one would offer the very first
    // level as the next. After the last level there is none, and `next` leads to the map.
    const next = place < 0 ? undefined : levels[place + 1]
    if (next) Object.assign(query, { nextLevel: next.level, nextLevelId: next.levelId, nextWordId: next.wordId })
  }

  // Rounded up and at least 1: after 12.3 seconds it gives 13, while the running display shows 12.
  // After completion it hands back the stored seconds.
  const duration = () => state.completed ? state.seconds : Math.max(1, Math.ceil((clock.now() - startedAt) / SECOND))

  // Returns the text of the problem, or an empty one if there is none, also where nothing is to be
  // saved. `next` calls it once more with the same result, as mistakes and time no longer change
  // after completion.
  async function save(): Promise<string> {
    if (!isNormal()) return ''
    const { levelId, wordId } = query
    if (!levelId || !wordId) return '关卡信息不完整，无法保存进度'
    const { errors, seconds } = state
    // No mistake brings three stars, one or two bring two, and from the third on it is one.
    const isSaved = await saving.save({
      game_type: 'chaizi',
      entity_id: levelId,
      duration: seconds,
      stars: errors === 0 ? 3 : errors <= 2 ? 2 : 1,
      list: [{ id: wordId, duration: seconds, error_count: errors }],
    })
    return isSaved ? '' : '进度保存失败，请重试'
  }

  /** Whether there was one: a pupil gets a diploma once a day. */
  async function award(): Promise<boolean> {
    const step = generation
    const userid = user()?.userid
    if (!copywriter.shouldShow(userid, 'chaizi')) return false
    const questions = Math.max(1, state.slots.length)
    // The diploma has three stars whatever the level earned. Mistakes enter through the rate: one
    // mistake with four slots is 0.25.
    const copy = await copywriter.award(3, { errorRate: state.errors / questions, avgTime: duration() / questions, exerciseType: EXERCISE })
    if (!await mayGoOn(step)) return false
    // Both names of the exercise become one, so “拆字练习大王” turns into “拆字挑战大王”.
    const named = (text: string) => text.replaceAll('拆字挑战练习', EXERCISE).replaceAll('拆字练习', EXERCISE)
    const { awardName, popupText, shareText, sealText } = copy
    state.award = { ...copy, star: 3, awardName: named(awardName), popupText: named(popupText), shareText: named(shareText), sealText: named(sealText) }
    state.awardVisible = true
    // Marked only when it is on show. A diploma cut off by leaving the level doesn't use up the
    // day's one.
    copywriter.mark(userid, 'chaizi')
    return true
  }

  async function endFriendLevel(): Promise<void> {
    const step = generation
    if (query.challenge) await ask('挑战成功', '你已成功完成好友的考一考挑战！', '前往地图')
    else await ask('帮助成功', '你已成功帮助好友完成本关！', '前往地图')
    if (step === generation) await navigate('redirectTo', MAP)
  }

  /** What counts stands with the last character, though that one still has to fly to its slot. */
  function complete(): Promise<string> {
    // The time has to be taken before `completed` is set, since `duration` then only returns
    // `state.seconds`, which may still be at the last tick.
    state.seconds = duration()
    state.completed = true
    return save()
  }

  async function celebrate(saved: Promise<string>): Promise<void> {
    const step = generation
    state.locked = false
    runtime.play(WON)
    if (isFriendLevel()) {
      // If the diploma fails or isn't due, the farewell follows at once. Otherwise `closeAward`
      // brings it, so that the two don't lie over each other.
      const hasAward = await award().catch(() => false)
      if (!hasAward && step === generation) await endFriendLevel()
      return
    }
    // The search runs again in case the one in `show` failed. Both have to be over before `clear`
    // offers the next level.
    const [problem] = await Promise.all([saved, findNextLevel()])
    if (!await mayGoOn(step)) return
    state.clear = true
    // Without a network there are no pictures for a diploma either: the next level brings it.
    if (problem) toast(problem, 'error')
    else await award().catch(() => {})
  }

  async function endTutorial(): Promise<void> {
    const step = generation
    // Stored before the dialog, so the tutorial counts as done even if the pupil leaves without
    // answering.
    storage.setRaw(TUTORIAL_DONE, '1')
    runtime.vibrate()
    await ask('教程完成', '你已经会点选笔画、组合汉字和提交答案了。', '进入地图')
    if (step === generation) await game.back(true)
  }

  // Moves on by one for each stroke that was written and each character that has arrived in its
  // slot.
  function advanceTutorial(): void {
    state.step++
    if (state.step === chaiziTutorialSteps.length) void endTutorial()
  }

  async function write(stroke: number): Promise<void> {
    const step = generation
    wet.add(stroke)
    state.animating = true
    // Whichever is first ends the writing. A view that stays silent would otherwise leave
    // `animating` on and block the tutorial.
    await Promise.race([view.animate(stroke), wait(LONGEST_WRITING)])
    // Taken out before the check: `forget` doesn't empty the set, so a stroke cut off by it would
    // count as being written for good.
    wet.delete(stroke)
    if (!await mayGoOn(step)) return
    // Strokes overlap when they are tapped quickly, and only the last one to finish ends the
    // animation.
    state.animating = wet.size > 0
    if (query.tutorial) advanceTutorial()
  }

  /** Found characters fill the slots from the left. While one flies there, the next may already be built. */
  async function take({ char, pinyin, sound }: ChaiziAnswer): Promise<void> {
    const step = generation
    // The number of found characters is the slot the new one flies to. If “人” is the first to be
    // found among “一”, “人” and “大”, the order becomes “人”, “一”, “大” and it flies to slot 0.
    const found = state.slots.filter(slot => slot.found)
    const hidden = state.slots.filter(slot => !slot.found && slot.char !== char)
    const isLast = !hidden.length
    const praise = `找到了：${char} ${pinyin}`
    // All of this is set before the first wait. A quick second submission then finds the character
    // marked as found, and the next one gets the slot after it.
    Object.assign(state, {
      slots: [...found, { char, pinyin, found: true, arriving: true }, ...hidden],
      selected: [],
      hints: [],
      locked: isLast || query.tutorial,
      preview: praise,
      matched: true,
    })
    const saved = isLast && !query.tutorial ? complete() : undefined
    runtime.speak(sound)
    toast('找到了！', 'success', 500)
    await collect(char, found.length)
    if (!await mayGoOn(step)) return

    // Works on the slots as they are now. Another character may have been found during the flight,
    // and the lists from the start of this method would undo that.
    state.slots = state.slots.map(slot => slot.char === char ? { ...slot, arriving: false } : slot)
    runtime.vibrate()
    await wait(AFTER_FOUND)
    if (step !== generation) return
    // Strokes tapped in the meantime have written a preview of their own, which must not be lost.
    if (state.preview === praise) updatePreview()
    if (saved) return celebrate(saved)
    // When an earlier character is still on its way as the last one is found, its arrival must not
    // unlock the finished level.
    if (!state.completed) state.locked = false
    if (query.tutorial) advanceTutorial()
  }

  // A character that was already found counts as a mistake too, though its message looks milder.
  // The tutorial counts none.
  function refuse(text: string, type: ToastType = 'error'): void {
    if (!query.tutorial) state.errors++
    toast(text, type)
  }

  const game = {
    state,
    query,
    word,
    saving: saving.state,
    tutorialStep,
    elapsed: computed(() => clockText(state.seconds)),
    goal: computed(() => query.tutorial ? '依次找出「一」「二」「三」' : `找出${state.slots.length}个常用字`),
    /** The end is near. */
    burning: computed(() => {
      const missing = state.slots.filter(({ found }) => !found).length
      // With three slots it begins when two characters are missing. With two slots it waits for
      // the last one, or it would be on from the start.
      return !query.tutorial && (missing === 1 || missing === 2 && state.slots.length > 2)
    }),

    // Has to come before `show`, which takes the ids from `query`.
    load(pageQuery: Record<string, string>): void {
      Object.assign(query, parseChaiziQuery(pageQuery))
    },

    async show(): Promise<void> {
      owner = String(user()?.userid ?? '')
      runtime.show()
      runtime.music(MUSIC)
      runtime.prepare(WON)
      await Promise.all([fetchWord(), findNextLevel()])
    },

    hide(): void {
      runtime.hide()
      // The next showing asks again: the session may have ended meanwhile.
      fetching++
      state.loading = false
    },

    /** A level goes on once its pupil has signed in again. */
    outlivesSession: true,
    // `query` stays as it is and `word` is emptied, so the next `show` fetches the same level from
    // its beginning.
    forget(): void {
      generation++
      saving.forget()
      runtime.reset()
      word.value = null
      isHintCharged = isMovingOn = false
      Object.assign(state, freshLevel())
    },

    dispose(): void {
      if (isNormal() && owner) {
        storage.setRaw(LAST_LEVEL, { level: query.level, userId: owner } satisfies LastLevel)
        analytics.report('game_chaizi_end_v2', { level: String(query.level) })
      }
      generation++
      saving.forget()
      runtime.dispose()
    },

    /** News of the character that the view draws. */
    hear(news: ChaiziViewNews): void {
      if (news.type === 'loading') state.ready = false
      if (news.type === 'failure') fail('字形加载失败，请返回重试')
      if (news.type === 'ready') {
        state.ready = true
        // An earlier attempt may have failed.
        if (state.error) updatePreview()
        state.error = ''
      }
      // Taps come with the index of the stroke that was hit, below 0 for none. The remark about a
      // miss is left out while the game can't be played; a hit is checked again by `toggle`.
      if (news.type !== 'hit' || runtime.paused.value || !state.ready) return
      if (news.index < 0) toast('请点在笔画上', 'info', 900)
      else game.toggle(news.index)
    },

    /** A tap on a stroke takes it in, another one lets it go. */
    toggle(stroke: number): void {
      if (!isIdle() || !word.value || stroke < 0 || stroke >= word.value.catalog.length) return
      const isSelected = state.selected.includes(stroke)
      const step = tutorialStep.value
      if (step?.type === 'submit') return tip('请点“提交”继续')
      if (step && step.index !== stroke) return tip('请点指引中的笔画')
      // Letting a stroke go writes nothing, so the step would not move on and the guide would wait
      // for a stroke already tapped.
      if (step && isSelected) return tip('这一步不用取消笔画')

      state.selected = isSelected ? state.selected.filter(other => other !== stroke) : [...state.selected, stroke]
      updatePreview()
      if (!isSelected) void write(stroke)
    },

    /** Submits the selected strokes. */
    check(): void {
      if (!isIdle() || !state.selected.length) return
      const step = tutorialStep.value
      if (step?.type === 'stroke') return tip('请先按指引点笔画')
      // Set back before the combination is judged, so a wrong submission ends the free hints as
      // well.
      isHintCharged = false
      const answer = findAnswer(word.value!, state.selected)
      // The strokes stay selected, so the pupil can change a few of them. Submitting the same ones
      // again counts as another mistake.
      if (!answer) return refuse('这个组合还不对')
      if (step && step.char !== answer.char) return tip(`这一步要提交「${step.char}」`)
      if (state.slots.some(({ char, found }) => found && char === answer.char)) return refuse(`「${answer.char}」已经找过了`, 'info')
      void take(answer)
    },

    // Clears only the selection; found characters, mistakes and used hints remain.
    reset(): void {
      if (query.tutorial) return tip('教程中请跟着指引操作')
      if (state.locked || state.completed || !word.value) return
      state.selected = []
      updatePreview()
    },

    hint(): void {
      if (query.tutorial) return tip('教程中请跟着指引操作')
      if (!isIdle()) return
      if (state.hintRemaining <= 0) return toast('本关提示已用完')
      const easiest = easiestAnswer(word.value!, state.slots)
      if (!easiest) return
      if (!isHintCharged) state.hintRemaining--
      isHintCharged = true
      // The selection is emptied so that tapping the hinted strokes builds exactly this character.
      Object.assign(state, { hints: easiest.strokes, selected: [], preview: `提示：试试组成「${easiest.char}」`, matched: false })
    },

    async next(): Promise<void> {
      if (isMovingOn || runtime.paused.value) return
      isMovingOn = true
      const step = generation
      // The way on opens only when nothing is left to save. With a problem the pupil stays here,
      // sees the message and can tap again.
      const problem = await save()
      if (await mayGoOn(step)) {
        if (problem) toast(problem, 'error')
        else if (query.nextWordId) await navigate('redirectTo', { url: gamePage('chaiziGame'), params: { level: query.nextLevel, level_id: query.nextLevelId, word_id: query.nextWordId } })
        else await game.back(true)
      }
      isMovingOn = false
    },

    /** The tutorial is short and explains the game: it is left at its end, unless it can't be played. */
    async back(isForced = false): Promise<void> {
      if (query.tutorial && !isForced && word.value && !state.error) return toast('请先完成新手教程')
      await goBackOr(MAP)
    },

    // A second call does nothing, so the farewell of a friend's level comes once per diploma.
    closeAward(): void {
      if (!state.awardVisible) return
      state.awardVisible = false
      if (isFriendLevel()) void endFriendLevel()
    },

    // Can also be called before the character has been fetched; the card then gets an empty one.
    share(event?: ShareEvent) {
      const { slots, award, shareImage, awardImage } = state
      const { card, kind } = shareLevel({ query, char: word.value?.char ?? '', slots, duration: duration(), award, shareImage, awardImage }, event)
      analytics.report('game_chaizi_share', { type: kind })
      return card
    },
  } satisfies PageModel & Record<string, unknown>
  return game
}

export type ChaiziGame = ReturnType<typeof createChaiziGame>
