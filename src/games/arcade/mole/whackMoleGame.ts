import { computed, reactive, shallowRef, watch } from 'vue'
import { showModal, showToast } from '@/platform/dialogs'
import { clockText } from '../../shared/clockText'
import type { ArcadeGameFlow } from '../flow/arcadeGameFlow'
import type { GameRuntime } from '../runtime/gameRuntime'
import { MUSIC, OVER, RIGHT, WRONG } from '../runtime/sounds'
import { comboRate } from '../view/combo'
import type { GameWord } from '../words/gameWords'
import { createWordQueue, isOther, type WordQueue } from '../words/wordQueue'

export interface Mole {
  id: number
  holeIndex: number
  word: GameWord
  /** On its board, fixed when it rises: the side of the word that isn't asked. */
  board: string
  /** Smashed: hit rightly. Told: the right one, after another was hit. Expired: gone untouched. Missed: so was the one that was asked for. */
  status: 'active' | 'smashed' | 'wrongHit' | 'told' | 'expired' | 'missed'
  /** On the game's clock. */
  spawnTime: number
  stayDuration: number
  hammerHits: number
}

type Target = GameWord & { promptType: 'pinyin' | 'word' }

const HOLES = 9
/** Beside the right one, which always finds a hole. */
const MOST_MOLES = 3
/** Each word that gets away gives the next ones so much more time. */
const EASE = 1.25
const LONGEST_STAY = 12_000
const SECOND = 1000
export const POINTS = 10
const WRONG_PRICE = 5
const HINT_PRICE = 30
const HINT_PAUSE = 30
const WRONG_STAYS = 650
const SINKING = 620
/** So long the right mole can be read after a wrong hit. */
const TOLD_STAYS = 1800

const freshState = () => ({
  phase: 'ready' as 'ready' | 'countdown' | 'playing' | 'ending' | 'ended',
  /** Of play, with what mistakes and hints cost. */
  seconds: 0,
  count: 3,
  /** Off and on again with every number, so that each bounces. */
  bounce: true,
  score: 0,
  /** Right hits in a row. */
  combo: 0,
  /** Seconds until the next hint. */
  cooldown: 0,
  /** The answer was shown. */
  hinted: false,
  shakeTier: 0,
  shaking: false,
})

const noMoles = (): (Mole | null)[] => Array(HOLES).fill(null)

/** The game in which the mole is hit that carries the word asked for, or its pinyin. */
export function createWhackMoleGame(flow: Pick<ArcadeGameFlow, 'state' | 'words' | 'report' | 'begin' | 'selectBook'>, runtime: GameRuntime, random: () => number = Math.random) {
  const { clock } = runtime
  const state = reactive(freshState())
  const holes = reactive(noMoles())
  const target = shallowRef<Target | null>(null)
  const errors = reactive<Record<string, number>>({})
  let queue: WordQueue = createWordQueue([], random)
  let lastId = 0
  let escapes = 0
  /** Since the question began, so many times another mole than the right one could have come. */
  let passedOver = 0
  let question: AbortController | null = null

  const mastery = () => queue.all.length ? 1 - queue.open().length / queue.all.length : 0
  const moles = () => holes.filter(mole => !!mole)
  const active = () => moles().filter(mole => mole.status === 'active')
  const isTarget = (mole: Mole) => mole.word.word === target.value?.word
  const any = <Item>(list: readonly Item[]) => list[Math.floor(random() * list.length)]

  /** The hole may have its next mole by then. */
  function clearLater(mole: Mole, delay: number): void {
    clock.add(() => {
      if (holes[mole.holeIndex]?.id === mole.id) holes[mole.holeIndex] = null
    }, delay)
  }

  function sink(mole: Mole, status: 'expired' | 'missed' = 'expired'): void {
    mole.status = status
    clearLater(mole, SINKING)
  }

  function raise(word: GameWord, holeIndex: number): void {
    holes[holeIndex] = {
      id: ++lastId,
      holeIndex,
      word,
      board: target.value?.promptType === 'word' ? word.pinyin || word.word : word.word,
      status: 'active',
      spawnTime: clock.now(),
      stayDuration: Math.min(LONGEST_STAY, Math.max(2200, 4200 - 2000 * mastery()) * EASE ** escapes),
      hammerHits: 1,
    }
  }

  function spawn(): void {
    const asked = target.value
    const free = holes.flatMap((mole, index) => mole ? [] : index)
    const standing = moles()
    if (state.phase !== 'playing' || !asked || !free.length) return
    const others = queue.all.filter(isOther(asked)).filter(({ word }) => standing.every(mole => mole.word.word !== word))
    // A mole that is alone would be hit without being read.
    const isHidden = active().length > 0 || !others.length
    const isDue = isHidden && !standing.some(isTarget) && random() < 0.4 + 0.3 * passedOver++
    if (isDue) raise(asked, any(free)!)
    else if (active().length < MOST_MOLES) raise(any(others) ?? asked, any(free)!)
  }

  function keepSpawning(delay: number): void {
    spawn()
    clock.replace('spawn', () => keepSpawning(1100 - 650 * mastery()), delay)
  }

  function aimAtNext(): void {
    clock.clear('spawn')
    passedOver = 0
    const word = queue.next()
    if (!word) return finish(0)
    // Without pinyin only the word itself can be asked.
    const next: Target = { ...word, promptType: word.pinyin && random() > 0.5 ? 'pinyin' : 'word' }
    // Old moles show the other side of their words, and would soon be gone. A cross would call the new answer wrong.
    const old = moles().filter(({ status }) => status === 'active' || status === 'wrongHit')
    old.filter(mole => !isOther(next)(mole.word)).forEach(mole => sink(mole))
    target.value = next
    keepSpawning(200)
  }

  function expire(): void {
    if (state.phase !== 'playing') return
    const gone = active().filter(mole => clock.now() - mole.spawnTime >= mole.stayDuration)
    const isMissed = gone.some(isTarget)
    gone.forEach(mole => sink(mole, isTarget(mole) ? 'missed' : 'expired'))
    if (!isMissed || !target.value) return
    escapes++
    state.combo = 0
    runtime.play(WRONG)
    queue.record(target.value, 'untouched')
    aimAtNext()
  }

  function shakeField(): void {
    if (!runtime.settings.effects || state.combo < 2) return
    const tier = 1 + [5, 10, 15, 20].filter(step => state.combo >= step).length
    Object.assign(state, { shaking: false, shakeTier: tier })
    clock.replace('shake', () => {
      state.shaking = true
      clock.replace('shake', stopShaking, 350 + 110 * tier)
    }, 50)
  }

  function stopShaking(): void {
    clock.clear('shake')
    Object.assign(state, { shaking: false, shakeTier: 0 })
  }

  /** Tells how long the hit mole is to be seen. */
  function smash(mole: Mole): number {
    state.combo = state.hinted ? 0 : state.combo + 1
    Object.assign(mole, { status: 'smashed', hammerHits: state.combo || 1 })
    state.score += POINTS
    runtime.play(RIGHT, 'sound', comboRate(state.combo))
    shakeField()
    return Math.max(700, 520 + 160 * mole.hammerHits)
  }

  function missTarget(mole: Mole): number {
    mole.status = 'wrongHit'
    state.combo = 0
    state.seconds += WRONG_PRICE
    runtime.play(WRONG)
    for (const right of active().filter(isTarget)) {
      right.status = 'told'
      clearLater(right, TOLD_STAYS)
    }
    return WRONG_STAYS
  }

  function hit(index: number, force = false): void {
    const mole = holes[index]
    const asked = target.value
    if (mole?.status !== 'active' || state.phase !== 'playing' || !asked || (runtime.paused.value && !force)) return
    const isRight = isTarget(mole)
    const stays = isRight ? smash(mole) : missTarget(mole)
    clearLater(mole, stays)
    const isPerfect = isRight && !state.hinted
    if (!isPerfect) errors[asked.word] = (errors[asked.word] ?? 0) + 1
    queue.record(asked, isPerfect ? 'perfect' : 'failed')
    state.hinted = false
    if (queue.isDone()) finish(isRight ? Math.max(800, stays) : TOLD_STAYS)
    else aimAtNext()
  }

  /** What was hit last is still to be seen. */
  function finish(delay: number): void {
    state.phase = 'ending'
    clock.clear('spawn')
    save()
    runtime.music('', false)
    // Not over the sound of the hit, nor so late that the report cuts it off.
    clock.add(() => runtime.play(OVER), 300)
    clock.add(() => {
      state.phase = 'ended'
      clock.clearAll()
      stopShaking()
    }, Math.max(500, delay))
  }

  const save = () => void flow.report(state.seconds, state.score, errors, () => state.phase === 'ending')

  function play(): void {
    state.phase = 'playing'
    runtime.music(MUSIC)
    clock.add(() => {
      if (state.phase !== 'playing') return
      state.seconds++
      if (state.cooldown) state.cooldown--
    }, SECOND, true)
    clock.add(expire, 100, true)
    aimAtNext()
  }

  function countDown(): void {
    const timer = clock.add(() => {
      if (!state.count) {
        clock.clear(timer)
        return play()
      }
      state.count--
      state.bounce = false
      clock.add(() => { state.bounce = true }, 50)
    }, SECOND, true)
  }

  function reset(): void {
    question?.abort()
    question = null
    clock.clearAll()
    escapes = 0
    target.value = null
    queue = createWordQueue(flow.words.value, random)
    Object.assign(holes, noMoles())
    for (const word of Object.keys(errors)) delete errors[word]
    Object.assign(state, freshState())
  }

  const stop = [
    watch(flow.words, reset, { flush: 'sync' }),
    watch(() => runtime.settings.effects, effects => effects || stopShaking(), { flush: 'sync' }),
    // A question nobody sees is over, and costs nothing.
    watch(() => runtime.state.visible, visible => visible || question?.abort(), { flush: 'sync' }),
  ]

  return {
    state,
    holes,
    target,
    errors,
    display: computed(() => clockText(state.seconds, 1)),
    isPlaying: () => state.phase === 'playing',
    hit,
    spawn,
    expire,
    save,
    reset,

    start(): void {
      if (runtime.paused.value || flow.state.loading || flow.state.saving || state.phase === 'countdown') return
      const { length } = flow.words.value
      if (!length) return void flow.selectBook()
      if (length < 2) return showToast({ title: '词库词语过少！' })
      runtime.reset()
      runtime.prepare(RIGHT, WRONG, OVER)
      reset()
      flow.begin()
      state.phase = 'countdown'
      countDown()
    },

    /** Asks whether the pupil wants the answer at its price. */
    async hint(): Promise<void> {
      if (state.phase !== 'playing' || runtime.paused.value || state.cooldown) return
      const mine = question = new AbortController()
      runtime.state.dialog = true
      const { confirm } = await showModal({ title: '使用提示', content: '使用提示会增加游戏总时长，最终影响星级评分噢！', signal: mine.signal })
      if (mine !== question) return
      question = null
      runtime.state.hint = confirm
      runtime.state.dialog = false
      if (!confirm) return
      state.seconds += HINT_PRICE
      state.hinted = true
      runtime.play(target.value?.audio ?? '', 'voice')
    },

    /** The answer was read: the hammer falls by itself. */
    closeHint(): void {
      if (!runtime.state.hint || !runtime.state.visible || !target.value) return
      runtime.state.hint = false
      state.cooldown = HINT_PAUSE
      if (!active().some(isTarget)) raise(target.value, Math.max(0, holes.indexOf(null)))
      hit(holes.findIndex(mole => mole?.status === 'active' && isTarget(mole)), true)
    },

    dispose(): void {
      stop.forEach(end => end())
      reset()
    },
  }
}

export type WhackMoleGame = ReturnType<typeof createWhackMoleGame>
