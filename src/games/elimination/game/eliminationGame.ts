/*
 * Runs the game in which characters are paired with their pinyin, from loading the words to
 * handing over the result. `load` sets the query, `show` fetches the words and deals them, and a
 * repeating tick leads through the countdown into play. Taps go through `choose` to `judge`, which
 * locks the board while a pair settles and hands the result in with the last match. `pause` and
 * `goOn` hold and release one clock for ticks and settling alike, so hiding the page or asking
 * about the exit freezes both.
 */
import { computed, reactive, shallowRef } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { noteFailure } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import type { ShareDetail } from '@/core/share/answers'
import type { WordItem, WordSet } from '@/literacy/words/wordItem'
import { showModal, showToast } from '@/platform/dialogs'
import { GameClock } from '../../shared/clock/gameClock'
import { clockText } from '../../shared/clockText'
import { createReportDelivery } from '@/study/outbox/reportDelivery'
import { type EliminationApi, eliminationSharePicture } from '../eliminationApi'
import { createEliminationSubmission, type SubmissionApi } from './eliminationSubmission'
import { loadEliminationWords, parseEliminationQuery } from './eliminationWords'
import { buildEliminationRounds, type EliminationCard } from './rounds'

export interface EliminationGameParts {
  user?: () => Pick<UserRecord, 'userid'> | null
  api: SubmissionApi & Pick<EliminationApi, 'query' | 'group' | 'byIds' | 'sections' | 'mistake'>
  /** Throws while this homework is still on its way to the class. */
  refuseTwice(homeworkId: string, memberId: string): void
  /** What shared cards say and show. */
  shareInfo(): Promise<ShareDetail>
  /** Starts or pauses the music. */
  music(on: boolean): void
  /** Plays the sound for a right or a wrong pair. */
  sound(name: 'match' | 'miss'): void
  /** Reads a character out. */
  say(address: string): void
  stopSound(): void
  vibrate(): void
  random?(): number
}

const SECOND = 1000
/**
 * Milliseconds, unlike the countdown and the hint constants below, which count ticks of one
 * second.
 */
const SETTLING = 300
const COUNTDOWN = 3
const HINT_PRICE = 30
const HINT_PAUSE = 30

/**
 * Builds a new object at each call, to be assigned over the running state. `exitPending` and
 * `failure` are not part of it and survive a new deal.
 */
const freshGame = () => ({
  phase: 'countdown' as 'idle' | 'countdown' | 'playing' | 'finished',
  round: 0,
  /** On the clock, hints included. */
  seconds: 0,
  /** What is left of the countdown. */
  count: COUNTDOWN,
  /** Places of the chosen cards on the board; -1 for none. */
  text: -1,
  sub: -1,
  /** A pair settles. */
  locked: false,
  /** The pupil wants music. */
  music: true,
  /** The list of all words is open. */
  tips: false,
  /** Seconds until the next hint. */
  cooldown: 0,
  /** The price of a hint is being asked about. */
  hintPending: false,
})

/** The game that is won by pairing characters with their pinyin. */
export function createEliminationGame(parts: EliminationGameParts) {
  const { api, user = currentUser, random = Math.random } = parts
  const state = reactive({ ...freshGame(), phase: 'idle' as ReturnType<typeof freshGame>['phase'], exitPending: false, failure: '' })
  const session = new PageSession(user)
  const delivery = createReportDelivery(session, { unsent: '提交失败', unopened: '打开报告失败，请重试' })
  const clock = new GameClock()
  const list = shallowRef<WordItem[]>([])
  const rounds = shallowRef<EliminationCard[][]>([])
  const share = shallowRef<ShareDetail>({})

  let query = parseEliminationQuery({})
  /** Takes the question about a hint back. */
  let question = new AbortController()
  // Null until a lesson with words has arrived; `show` loads the words as long as it is null.
  let found: { set: WordSet, groupId: string } | null = null
  /** Cards that were tapped while a pair settled: a slow phone hears of a tap late, and a quick pupil is at the next pair by then. */
  let tappedEarly: number[] = []

  // After the last round `round` points past the end, and the board is empty.
  const cards = computed(() => rounds.value[state.round] ?? [])
  // One card for each word, over all rounds, so progress counts pairs rather than cards.
  const characters = computed(() => rounds.value.flat().filter(card => card.text))
  const progress = computed(() => {
    const cleared = characters.value.filter(card => card.visible === 'hide').length
    // With 1 of 3 pairs cleared this gives 33. The `|| 1` avoids dividing zero by zero before
    // words are dealt.
    return Math.round(100 * cleared / (characters.value.length || 1))
  })

  function tick(): void {
    // The count drops only during the countdown: 3, 2, 1, and with the third tick play begins. The
    // first second of play is counted by the fourth tick.
    if (state.phase === 'countdown' && --state.count === 0) {
      Object.assign(state, { phase: 'playing', count: COUNTDOWN })
      parts.music(state.music)
    }
    else if (state.phase === 'playing' && !state.hintPending) {
      state.seconds++
      if (state.cooldown) state.cooldown--
    }
  }

  /** Everything that moves or sounds stands still. */
  function pause(): void {
    // Taps from before a pause must not choose cards after it.
    tappedEarly = []
    clock.hold(true)
    parts.music(false)
    parts.stopSound()
  }

  function goOn(): void {
    clock.hold(false)
    // The countdown stays silent; `tick` starts the music when play begins.
    if (state.phase === 'playing') parts.music(state.music)
  }

  function deal(words: readonly WordItem[]): void {
    pause()
    // Drops the old tick and a pair that is still settling, whose callback would otherwise unlock
    // and change the new game.
    clock.clearAll()
    delivery.forget()
    const dealt = buildEliminationRounds(words, random)
    list.value = dealt.list
    // The cards are changed in place, which a shallow ref alone would not notice.
    rounds.value = reactive(dealt.rounds)
    Object.assign(state, freshGame())
    clock.add(tick, SECOND, true)
    goOn()
  }

  async function loadWords(): Promise<void> {
    const showing = session.capture()
    state.failure = ''
    try {
      // Inside the `try`, so that a refusal is shown like any other failure and no words are
      // requested.
      if (query.homeworkId) parts.refuseTwice(query.homeworkId, query.memberId)
      const answer = await loadEliminationWords(api, query)
      if (!session.valid(showing)) return
      if (!answer.set.words?.length) throw new DeadEnd('暂无可练习汉字')
      // Set only after the check for words: an empty lesson leaves it null, and the next `show`
      // asks again.
      found = answer
      deal(answer.set.words)
    }
    catch (error) {
      if (!session.valid(showing)) return
      noteFailure(state, error)
      showToast({ title: state.failure })
    }
  }

  async function loadShare(): Promise<void> {
    if (share.value.content || share.value.image_url) return
    // A failure leaves the object empty, so the next `show` tries once more.
    share.value = await parts.shareInfo().catch(() => ({}))
  }

  function judge(character: EliminationCard, pinyin: EliminationCard): void {
    // Of two characters that sound alike either pinyin is right.
    const isMatch = character.id === pinyin.id || character.sub === pinyin.sub
    state.locked = true
    character.visible = pinyin.visible = isMatch ? 'blink' : 'error'
    parts.sound(isMatch ? 'match' : 'miss')
    if (isMatch) character.complete_at = state.seconds
    else {
      parts.vibrate()
      // `err_count` grows only when the pair has settled, so it is still 0 at a character's first
      // mistake. Later mistakes with the same character are counted but not sent.
      if (!character.err_count) api.mistake(character.id).catch(() => {})
    }
    // A blinking pair counts as cleared, so the result is on its way before the last pair has
    // settled. Cards of later rounds are still on display and keep this from happening early.
    if (rounds.value.flat().every(card => card.visible === 'hide' || card.visible === 'blink')) handIn()

    clock.add(() => {
      character.visible = pinyin.visible = isMatch ? 'hide' : 'display'
      if (!isMatch) character.err_count++
      // Unlocks before the queued taps are replayed; otherwise `choose` would just queue them
      // again.
      Object.assign(state, { text: -1, sub: -1, locked: false })
      if (cards.value.every(card => card.visible === 'hide')) endRound()
      // `splice(0)` empties the queue first. If the first two taps form a pair, the board locks
      // again and the rest are appended anew in their order; looping over the queue itself would
      // then never end.
      for (const index of tappedEarly.splice(0)) game.choose(index)
    }, SETTLING)
  }

  /** The last pair still settles meanwhile. */
  function handIn(): void {
    // The seconds are read here, so neither settling nor sending adds to the result.
    const submit = createEliminationSubmission(api, { query, ...found!, seconds: state.seconds, characters: characters.value })
    void delivery.begin(submit, () => state.phase === 'playing')
  }

  function endRound(): void {
    state.round++
    // Ten words make two rounds: after the first, `round` is 1 and the second board shows; after
    // the second it is 2 and the game is over.
    if (state.round < rounds.value.length) return
    state.phase = 'finished'
    // Stops the tick, so the displayed time stays as it is.
    clock.clearAll()
    parts.music(false)
  }

  const game = {
    state,
    list,
    cards,
    total: computed(() => list.value.length),
    progress,
    display: computed(() => clockText(state.seconds)),
    /** The game was set as a task or a challenge: it is played once, and not passed on. */
    isTask: () => !!query.homeworkId || query.from === 'xxl_challenge',

    load(values: Record<string, string>): void {
      query = parseEliminationQuery(values)
    },

    async show(): Promise<void> {
      if (session.visible) return
      session.show()
      void loadShare()
      // Three cases: no words yet, a finished game whose report may still have to be sent or
      // opened, or a game in progress that simply continues.
      if (!found) await loadWords()
      else if (state.phase === 'finished') await delivery.goOn()
      else goOn()
    },

    fallback: '请求失败',

    hide(): void {
      session.hide()
      // Takes an open hint question back.
      question.abort()
      pause()
      // `hint` returns without resetting `hintPending` when its showing is over, so it has to be
      // done here. Left set, it would stop the seconds and block taps after the return.
      Object.assign(state, { tips: false, hintPending: false, exitPending: false })
    },

    outlivesSession: true,
    forget(): void {
      // The query stays, so the next `show` loads the same lesson for whoever is there then.
      found = null
      clock.clearAll()
      delivery.forget()
      list.value = []
      rounds.value = []
      share.value = {}
      // The phase has to come last, because `freshGame` would set the countdown going.
      Object.assign(state, freshGame(), { phase: 'idle' })
    },

    dispose(): void {
      session.dispose()
      clock.dispose()
      delivery.forget()
    },

    restart(): void {
      // Deals the same words anew without asking the server, but not while a result is being saved
      // or the exit question is open.
      if (session.visible && found && !delivery.state.saving && !state.exitPending) deal(list.value)
    },

    /** The pupil taps a card: it is chosen, or no longer. */
    choose(index: number): void {
      const card = cards.value[index]
      const isWaiting = state.tips || state.hintPending || state.exitPending
      if (!session.visible || state.phase !== 'playing' || isWaiting || !card || card.visible === 'hide') return
      if (state.locked) {
        // The two cards of the settling pair are left out: after a wrong pair, a nervous second
        // tap would choose the card again as soon as it comes back.
        if (![state.text, state.sub].includes(index)) tappedEarly.push(index)
        return
      }
      const kind = card.text ? 'text' : 'sub'
      // Keeps one choice of each kind: another card of that kind replaces it, the same card clears
      // it.
      state[kind] = state[kind] === index ? -1 : index
      // An index of -1 finds no card, so `judge` runs only when both kinds are chosen.
      const [character, pinyin] = [cards.value[state.text], cards.value[state.sub]]
      if (character && pinyin) judge(character, pinyin)
    },

    toggleMusic(): void {
      if (!session.visible || state.exitPending) return
      state.music = !state.music
      // During the countdown only the wish is noted, and `tick` follows it when play begins.
      if (state.phase === 'playing') parts.music(state.music)
    },

    /** Shows all words, at the price of half a minute. */
    async hint(): Promise<void> {
      if (!session.visible || state.phase !== 'playing' || state.exitPending || state.hintPending || state.locked) return
      if (state.tips) return game.closeTips()
      if (state.cooldown) return showToast({ title: `提示冷却中 (${state.cooldown}s)` })
      const showing = session.capture()
      state.hintPending = true
      // A new controller for each question, since one that was aborted stays aborted and would end
      // the next question at once.
      question = new AbortController()
      const { confirm } = await showModal({ title: '提示', content: `使用提示会增加游戏总时长(${HINT_PRICE}秒)，最终影响星级评分噢！`, signal: question.signal })
      if (!session.valid(showing)) return
      state.hintPending = false
      if (!confirm) return
      // Added to the played time itself: a hint at second 1 puts the clock at 31, and the result
      // is handed in with that.
      state.seconds += HINT_PRICE
      state.tips = true
    },

    closeTips(): void {
      if (!session.visible || !state.tips) return
      // The pause starts when the list closes, not when it opens, and is counted down by `tick` in
      // seconds of play.
      Object.assign(state, { tips: false, cooldown: HINT_PAUSE })
      parts.stopSound()
    },

    sample(word: WordItem): void {
      const address = word.read_audio || word.audio
      if (session.visible && state.tips && address) parts.say(address)
    },

    interceptExit(): void {
      if (!session.visible || state.exitPending) return
      state.exitPending = true
      // A pair that is settling stays locked until `continueExit` releases the clock.
      pause()
    },

    continueExit(): void {
      if (!session.visible) return
      state.exitPending = false
      goOn()
    },

    exit(): void {
      if (!session.visible) return
      state.exitPending = false
      pause()
      void goBack()
    },

    /** Whether the finished game has arrived. */
    delivery: delivery.state,
    submitAgain: delivery.goOn,

    share: () => ({
      title: share.value.content || '一个记汉字的PK战场，邀请你来挑战！（无需下载)',
      path: '/pkgLiteracy/pages/wordXxl/index',
      params: { is_share: 1, catalog_id: query.catalogId, word_group_id: found?.groupId ?? query.groupId },
      imageUrl: share.value.image_url || eliminationSharePicture,
    }),
  } satisfies PageModel & Record<string, unknown>
  return game
}
