import { reactive, shallowRef, watch } from 'vue'
import { shuffleList } from '../../../shared/shuffleList'
import { MUSIC, RIGHT, WRONG } from '../../runtime/sounds'
import type { ModelFlow, ModelRuntime } from '../../view/gameView'
import { comboRate, comboTier, createComboBursts } from '../../view/combo'
import type { GameWord } from '../../words/gameWords'
import { createWordQueue, isOther, keyOf, type WordQueue } from '../../words/wordQueue'

/** Places are in per cent of the sky, from its upper left corner. */
export interface Balloon {
  id: number
  word: GameWord
  /** What it shows; the answers show the other side. */
  prompt: 'pinyin' | 'word'
  x: number
  /** Around which it sways. */
  baseX: number
  /** Its upper edge. */
  y: number
  /** It hurries up to here, so that the whole sky is full of words. */
  place: number
  /** Per second. */
  speed: number
  wobble: number
  wobbleSpeed: number
  color: typeof COLORS[number]
}

export interface BalloonAnswer { text: string, correct: boolean }
export interface FloatingText {
  id: number
  text: string
  isError: boolean
  /** What would have been right. */
  answer?: GameWord
}

/** What the game needs of the page around it. */
interface BalloonHost {
  getPlayCount(): number
  setPlayCount(count: number): void
  /** A hint was asked for while nothing is aimed at. */
  noTarget(): void
  /** Asks whether the pupil wants the hint; the answer comes to `answerHint`. */
  confirmHint(): void
}

/** Where balloons and lasers are drawn. */
export interface BalloonScene {
  showBalloons(balloons: readonly Balloon[], targetId: number): void
  /** From the tapped answer into the balloon. Tells where it ends. */
  fire(answer: number, balloon: Balloon, combo: number): { x: number, y: number }
  /** Lets lasers and sparks burn down. False when there are none any more. */
  draw(seconds: number): boolean
  clear(): void
}

const COLORS = ['red', 'blue', 'purple', 'yellow'] as const
const MOST_BALLOONS = 5
/** From here up a word can be read above the answers. */
const SEEN = 74
const HURRY = 40
/** Whoever has to read a word that is higher up has little time left. */
const LATE = 30
/** Here the word has left the screen. */
const GONE = -40
/** So far apart balloons don't cover one another's words, and so fast they make room. */
const ROOM = { x: 30, y: 34 }
const PUSH = 20
const GUIDES = 3
/** Milliseconds. A balloon that got a new place in every frame would keep a cheap phone busy; the stylesheet lets it glide there. */
const STEP = 190
const FRAME = 1000 / 30
const SECOND = 1000
export const POINTS = 10
export const WRONG_PRICE = 5
const HINT_PRICE = 30
const HINT_PAUSE = 30

export const freshBalloonState = () => ({
  phase: 'ready' as 'ready' | 'playing' | 'ended',
  /** Of play, with what mistakes and hints cost. */
  seconds: 0,
  score: 0,
  /** Right answers in a row. */
  combo: 0,
  hurt: false,
  /** Everything stands still until the first answer. */
  guide: false,
  /** The answers pulse. */
  highlight: false,
  /** Seconds until the next hint. */
  cooldown: 0,
  targetId: 0,
  /** The answer whose laser is being charged; -1 for none. */
  charging: -1,
  shakeTier: 0,
  shaking: false,
  edge: false,
})

const within = (x: number) => Math.min(88, Math.max(12, x))

/** A word without pinyin stands for itself. */
const sideOf = ({ word, pinyin }: GameWord, side: Balloon['prompt']) => side === 'pinyin' ? pinyin || word : word
export const balloonText = ({ word, prompt }: Balloon): string => sideOf(word, prompt)
const answerTo = (word: GameWord, prompt: Balloon['prompt']) => sideOf(word, prompt === 'word' ? 'pinyin' : 'word')

/** The game in which balloons are shot by choosing what belongs to their word. It runs on the runtime's clock. */
export function createBalloonGameModel(flow: ModelFlow, runtime: ModelRuntime, host: BalloonHost, scene: BalloonScene, random: () => number = Math.random) {
  const { clock } = runtime
  const state = reactive(freshBalloonState())
  const bullets = shallowRef<BalloonAnswer[]>([])
  const floating = shallowRef<FloatingText[]>([])
  const { bursts, burst } = createComboBursts(clock)
  const hintTarget = shallowRef<Balloon | null>(null)

  let queue: WordQueue = createWordQueue([], random)
  let balloons: Balloon[] = []
  let errors: Record<string, number> = {}
  let lastId = 0
  let lastStep = 0
  /** The pupil's word on a hint; it waits until somebody looks. */
  let hintAnswer: boolean | null = null

  const any = <Item>(list: readonly Item[]) => list[Math.floor(random() * list.length)]
  const target = () => balloons.find(({ id }) => id === state.targetId)
  const isLookedAt = () => runtime.state.visible && !runtime.state.settingsOpen

  function float(text: string, isError = false, answer?: GameWord): void {
    const id = ++lastId
    floating.value = [...floating.value, { id, text, isError, answer }]
    clock.add(() => { floating.value = floating.value.filter(other => other.id !== id) }, answer ? 2000 : 800)
  }

  function blame(word: GameWord): void {
    errors[word.word] = (errors[word.word] ?? 0) + 1
  }

  function spawn(place?: number): void {
    const word = any(queue.open().filter(open => balloons.every(({ word: taken }) => keyOf(taken) !== keyOf(open))))
    if (!word) return
    const x = place === undefined ? 10 + random() * 75 : 12 + place * 2 % 5 * 19
    balloons.push({
      id: ++lastId,
      word,
      prompt: random() > 0.5 ? 'pinyin' : 'word',
      x,
      baseX: x,
      y: place === undefined ? 110 : 20 + 18 * place + random() * 10,
      place: SEEN - 24 * random(),
      speed: 4 + random() * 5,
      wobble: random() * 2 * Math.PI,
      wobbleSpeed: 1.5 + random() * 1.5,
      color: COLORS[Math.floor(random() * COLORS.length)]!,
    })
  }

  function refill(): void {
    const wanted = Math.min(MOST_BALLOONS, queue.open().length)
    while (balloons.length < wanted) spawn()
  }

  function answersTo({ word, prompt }: Balloon): BalloonAnswer[] {
    const right = answerTo(word, prompt)
    const others = new Set(queue.all.filter(isOther(word)).map(other => answerTo(other, prompt)))
    others.delete(right)
    const [one = '干扰项', other = '干扰项'] = shuffleList([...others], random)
    return shuffleList([{ text: right, correct: true }, { text: one, correct: false }, { text: other, correct: false }], random)
  }

  /** Where all words are about to leave the sky, one comes again from below. */
  function replaceHighest(): void {
    const highest = Math.min(...balloons.map(({ y }) => y))
    balloons = balloons.filter(({ y }) => y > highest)
    refill()
  }

  function aim(): void {
    if (target() && bullets.value.length) return
    if (balloons.every(({ y }) => y <= LATE)) replaceHighest()
    const byHeight = balloons.filter(({ y }) => y > LATE).sort((one, other) => other.y - one.y)
    const chosen = any(byHeight.filter(({ y }) => y <= SEEN).slice(0, 3)) ?? byHeight[0]
    // What is asked has to be seen soon; below the sky nobody notices the jump.
    if (chosen) chosen.y = Math.min(100, chosen.y)
    state.targetId = chosen?.id ?? 0
    bullets.value = chosen ? answersTo(chosen) : []
  }

  function loseAim(): void {
    Object.assign(state, { targetId: 0, charging: -1 })
    bullets.value = []
  }

  function remove(gone: Balloon): void {
    balloons = balloons.filter(balloon => balloon !== gone)
    if (gone.id === state.targetId) loseAim()
  }

  /** Balloons that meet push one another aside, so that their words stay in view. */
  function makeRoom(seconds: number): void {
    for (const [place, one] of balloons.entries()) {
      for (const other of balloons.slice(place + 1)) {
        const distance = other.baseX - one.baseX
        if (Math.abs(other.y - one.y) >= ROOM.y || Math.abs(distance) >= ROOM.x) continue
        const push = PUSH * seconds * (distance < 0 ? -1 : 1)
        one.baseX = within(one.baseX - push)
        other.baseX = within(other.baseX + push)
      }
    }
  }

  function step(seconds: number): void {
    if (state.phase !== 'playing') return
    makeRoom(seconds)
    for (const balloon of balloons) {
      balloon.y -= (balloon.y > balloon.place ? HURRY : balloon.speed) * seconds
      balloon.wobble += balloon.wobbleSpeed * seconds
      balloon.x = balloon.baseX + 4 * Math.sin(balloon.wobble)
    }
    // The balloon that a laser is on its way to stays for it.
    for (const balloon of balloons.filter(({ id, y }) => y < GONE && !(id === state.targetId && state.charging >= 0))) {
      if (balloon.id === state.targetId) {
        state.combo = 0
        runtime.play(WRONG)
        float('漏题啦', true)
      }
      remove(balloon)
    }
    refill()
    aim()
    scene.showBalloons(balloons, state.targetId)
  }

  function drift(): void {
    const now = clock.now()
    step(Math.min(2 * STEP, now - lastStep) / SECOND)
    lastStep = now
  }

  function burnDown(since: number): void {
    const now = clock.now()
    if (scene.draw((now - since) / SECOND)) clock.replace('burn', () => burnDown(now), FRAME)
  }

  function beginTimedPlay(): void {
    state.highlight = true
    clock.add(() => { state.highlight = false }, 3000)
    clock.add(() => {
      state.seconds++
      if (state.cooldown) state.cooldown--
    }, SECOND, true)
    lastStep = clock.now()
    clock.add(drift, STEP, true)
    runtime.music(MUSIC)
  }

  function confirmStart(): void {
    if (!state.guide || state.phase !== 'playing' || !isLookedAt() || runtime.state.exit || runtime.state.hint) return
    state.guide = runtime.state.dialog = false
    host.setPlayCount(host.getPlayCount() + 1)
    beginTimedPlay()
  }

  function stopEffects(): void {
    bursts.value = []
    Object.assign(state, { shakeTier: 0, shaking: false, edge: false })
    clock.clear('shake')
    clock.clear('edge')
  }

  function celebrateCombo(at: { x: number, y: number }): void {
    const tier = comboTier(state.combo)
    if (state.combo < 2) return
    if (tier >= 2) runtime.vibrate()
    if (!runtime.settings.effects) return
    burst(at, tier)
    Object.assign(state, { shaking: false, shakeTier: state.combo >= 10 ? 3 : state.combo >= 5 ? 2 : 1, edge: true })
    clock.replace('shake', () => {
      state.shaking = true
      clock.replace('shake', () => Object.assign(state, { shaking: false, shakeTier: 0, edge: false }), 300)
    }, 50)
    if (tier >= 3) clock.replace('edge', () => { state.edge = false }, 200 + 45 * tier)
  }

  /** An answer counts with the tap. The laser only shows it. */
  function judge({ word }: Balloon, isRight: boolean): void {
    if (isRight) state.score += POINTS
    else {
      state.seconds += WRONG_PRICE
      blame(word)
    }
    queue.record(word, isRight ? 'perfect' : 'failed')
    if (queue.isDone()) report()
  }

  function showShot(answer: number, balloon: Balloon, isRight: boolean): void {
    if (isRight) {
      state.combo++
      float(state.combo === 2 ? '连击 x2' : `击中 +${POINTS}`)
    }
    else {
      Object.assign(state, { combo: 0, hurt: true })
      clock.replace('hurt', () => { state.hurt = false }, 400)
      float('答错啦', true, balloon.word)
    }
    celebrateCombo(scene.fire(answer, balloon, state.combo))
    burnDown(clock.now())
    remove(balloon)
    goOn()
  }

  function goOn(): void {
    if (queue.isDone()) return void clock.replace('end', end, 500)
    refill()
    aim()
    scene.showBalloons(balloons, state.targetId)
  }

  function shoot(index: number): void {
    const isFree = state.guide ? isLookedAt() && !runtime.state.exit && !runtime.state.hint : !runtime.paused
    const balloon = target()
    const answer = bullets.value[index]
    if (state.phase !== 'playing' || state.charging >= 0 || !isFree || !balloon || !answer) return
    confirmStart()
    judge(balloon, answer.correct)
    if (!answer.correct) {
      runtime.play(WRONG)
      return showShot(index, balloon, false)
    }
    runtime.play(RIGHT, 'sound', comboRate(state.combo + 1))
    state.charging = index
    clock.add(() => showShot(index, balloon, true), 150)
  }

  const report = () => flow.report(state.seconds, state.score, errors)

  function end(): void {
    if (state.phase !== 'playing') return
    clock.clearAll()
    state.phase = 'ended'
    stopEffects()
    state.hurt = false
    floating.value = []
    scene.clear()
    runtime.music('', false)
  }

  function applyHintAnswer(): void {
    if (hintAnswer === null || !isLookedAt()) return
    const isWanted = hintAnswer
    hintAnswer = null
    if (!runtime.state.dialog || state.guide || state.phase !== 'playing') return
    runtime.state.hint = isWanted
    runtime.state.dialog = false
    if (!isWanted) return
    state.seconds += HINT_PRICE
    hintTarget.value = target() ?? null
    if (hintTarget.value) blame(hintTarget.value.word)
  }

  function reset(): void {
    clock.clearAll()
    queue = createWordQueue(flow.words, random)
    balloons = []
    errors = {}
    hintAnswer = null
    bullets.value = []
    floating.value = []
    bursts.value = []
    hintTarget.value = null
    scene.clear()
    Object.assign(state, freshBalloonState())
  }

  watch(isLookedAt, applyHintAnswer, { flush: 'sync' })
  watch(() => runtime.settings.effects, effects => effects || stopEffects(), { flush: 'sync' })

  return {
    state,
    bullets,
    floating,
    bursts,
    hintTarget,
    step,
    shoot,
    confirmStart,
    save: report,
    reset,
    dispose: reset,

    start(): void {
      if (!runtime.state.visible || runtime.paused || flow.state.loading || flow.state.saving) return
      if (!flow.words.length) return flow.selectBook()
      runtime.reset()
      reset()
      flow.begin()
      state.phase = 'playing'
      for (let place = 0; place < MOST_BALLOONS; place++) spawn(place)
      aim()
      if (host.getPlayCount() < GUIDES) {
        state.guide = runtime.state.dialog = true
        Object.assign(target() ?? {}, { x: 50, baseX: 50, y: 24, wobble: 0 })
      }
      else beginTimedPlay()
      scene.showBalloons(balloons, state.targetId)
    },

    /** Asks whether the pupil wants the answer at its price. */
    hint(): void {
      if (state.phase !== 'playing' || runtime.paused || state.cooldown || state.charging >= 0) return
      if (!target()) return host.noTarget()
      runtime.state.dialog = true
      host.confirmHint()
    },
    answerHint(isWanted: boolean): void {
      hintAnswer = isWanted
      applyHintAnswer()
    },
    /** The answer was read: it is shot by itself. */
    closeHint(): void {
      if (!runtime.state.hint || !isLookedAt()) return
      runtime.state.hint = false
      hintTarget.value = null
      state.cooldown = HINT_PAUSE
      shoot(bullets.value.findIndex(({ correct }) => correct))
    },
  }
}

export type BalloonGameModel = ReturnType<typeof createBalloonGameModel>
