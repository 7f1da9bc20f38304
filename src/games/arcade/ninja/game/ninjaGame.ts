import { reactive, shallowRef, watch } from 'vue'
import { GameClock } from '../../../shared/clock/gameClock'
import { shuffleList } from '../../../shared/shuffleList'
import { RIGHT, WRONG } from '../../runtime/sounds'
import { comboRate, comboTier } from '../../view/combo'
import { createFlashCanvas } from '../../view/flashCanvas'
import type { ModelFlow, ModelRuntime } from '../../view/gameView'
import type { PlayField } from '../../view/playField'
import { type Answer, createWordQueue, type WordQueue } from '../../words/wordQueue'
import { type BladeTrail, createBlades, type NinjaTouches, type TouchPoint } from './blades'
import { createNinjaEffects } from './effects'
import { drawFlashes } from './painter'
import { createPlaqueLayer } from './plaqueLayer'
import { areTouching, cutPoint, demonstrationPlaque, follow, hasLanded, ninjaMetrics, refit, throwPlaque, type WordPlaque } from './plaques'
import { distractorsFor, type NinjaQuestion, plaqueText } from './questions'

const MUSIC = '/assets/teach/pc/MP3/zcrz_bgm_01.mp3'

const FRAME = 1000 / 60
const SECOND = 1000
/** So often is looked which plaques have left the field. */
const LOOK = 100
const CUT_ANIMATION = 400
/** Between two questions. */
const BREATH = 500
/** The last cut, and what is said about it, are still to be seen. */
const FAREWELL = 1000
export const POINTS = 50
const HINT_PRICE = 30
const HINT_PAUSE = 30
const MOST_IN_THE_AIR = 2
/** Whoever cuts nothing wrong, but too late, needs time: after each such question plaques stay in the air so much longer. */
const EASE = 1.25
const MOST_EASE = 4
/** A stroke that enters a wrong plaque has so long to reach the right one beside it. */
const DOUBT = 150
/** For so long after a right cut a stroke spares what is wrong: small fingers are slow, and other plaques fly into their way. */
const MEANT = 500

export const freshNinjaState = () => ({
  phase: 'ready' as 'ready' | 'playing' | 'ended',
  /** Of play; each hint adds some. */
  seconds: 0,
  score: 0,
  /** Number of the question. */
  level: 1,
  /** Right plaques in a row. */
  combo: 0,
  /** Seconds until the next hint. */
  cooldown: 0,
  /** The price of a hint is being asked about. */
  confirm: false,
  /** A hint cuts by itself, and everything else stands still. */
  auto: false,
  shaking: false,
  shakeTier: 0,
  /** The edges glow. */
  edge: false,
  float: '',
  floatError: false,
  /** Rises with every text, so that each moves anew. */
  floatKey: 0,
  damaged: false,
  lowEffects: false,
  /** Number of the guide that is shown; 0 for none. */
  guide: 0,
  guideSliced: false,
})

const freshTally = () => ({ correct: 0, slashes: 0, missed: 0, wrong: false, hinted: false })

/** The game in which flying plaques are cut that match a word or its pinyin. It runs on the runtime's clock, so a pause stops all of it. */
export function createNinjaGameModel(flow: ModelFlow, runtime: ModelRuntime, field: Pick<PlayField, 'size' | 'context'> & Partial<Pick<PlayField, 'host'>>, random: () => number = Math.random) {
  const { clock } = runtime
  const state = reactive(freshNinjaState())
  const question = shallowRef<NinjaQuestion | null>(null)
  const effects = createNinjaEffects(state, runtime, random)
  const blades = createBlades(clock, slash)
  /** The time of what flies, which also stands still while a hint cuts. */
  const air = new GameClock()

  let queue: WordQueue = createWordQueue([], random)
  let errors: Record<string, number> = {}
  let tally = freshTally()
  let plaques: WordPlaque[] = []
  /** Throws of this question that are still to come. */
  let throws = 0
  let isResolving = false
  let demonstration: WordPlaque | null = null
  let nextGuide = 0
  let tabletScale = 0
  let ease = 1
  let frameTimer = 0

  const size = () => field.size.width ? field.size : { width: 375, height: 600 }
  const metrics = () => ninjaMetrics(size().width, tabletScale, ease)
  const flashes = createFlashCanvas(field)
  const layer = field.host && createPlaqueLayer(field.host)
  /** One of the two right plaques is still to be cut. */
  const isOpen = () => !!question.value && tally.correct + tally.missed < 2
  const answer = (): Answer => {
    if (tally.correct >= 2 && !tally.missed && !tally.wrong && !tally.hinted) return 'perfect'
    return tally.slashes || tally.hinted ? 'failed' : 'untouched'
  }
  const maySlice = () => state.phase === 'playing' && !runtime.paused && !state.auto

  const showPlaques = () => layer?.show(demonstration ? [demonstration] : plaques, air.now(), runtime.paused || state.auto, metrics())

  function breakCombo(): void {
    state.combo = 0
    effects.endCelebration()
  }

  function cutRight(at: { x: number, y: number }, isHint: boolean): void {
    tally.correct++
    if (!isHint) {
      state.score += POINTS
      state.combo++
    }
    const count = isHint ? 2 : state.combo
    effects.throwParticles(at, count)
    if (count >= 2) effects.burstAt(at, isHint ? 2 : comboTier(count))
    if (!isHint) {
      effects.celebrateCombo()
      effects.float(state.combo >= 2 ? `连斩 x${state.combo}` : `斩杀正确+${POINTS}`)
    }
    runtime.play(RIGHT, 'sound', comboRate(count))
  }

  function cutWrong(at: { x: number, y: number }): void {
    tally.wrong = true
    breakCombo()
    effects.throwParticles(at, 0)
    effects.damage()
    effects.float('斩错啦！', true)
    runtime.play(WRONG)
  }

  function cut(plaque: WordPlaque, at: { x: number, y: number }, isHint = false): void {
    if (isResolving) return
    Object.assign(plaque, { sliced: true, slicedAt: clock.now() })
    showPlaques()
    keepFlashing()
    if (!isHint) tally.slashes++
    if (plaque.correct) cutRight(at, isHint)
    else cutWrong(at)
    resolveQuestion()
  }

  function cutDemonstration(at: { x: number, y: number }): void {
    if (!demonstration || demonstration.sliced) return
    demonstration.sliced = true
    showPlaques()
    state.guideSliced = true
    effects.float('斩切成功！正式开局')
    effects.burstAt(at, 1)
    runtime.play(RIGHT)
    clock.add(dismissGuide, 600)
  }

  /** Plaques cross one another. A stroke that cuts a right one was meant for it, not for the wrong one beside it. */
  function cutBy(blade: BladeTrail, plaque: WordPlaque, at: { x: number, y: number }): void {
    if (plaque.correct) {
      blade.hitAt = clock.now()
      return cut(plaque, at)
    }
    const judge = () => {
      if (clock.now() - blade.hitAt < MEANT) plaque.sparedBy = blade
      if (!plaque.sliced && plaque.sparedBy !== blade && plaques.includes(plaque)) cut(plaque, at)
    }
    const isBesideRight = plaques.some(other => other.correct && !other.sliced && areTouching(plaque, other, metrics()))
    if (isBesideRight) clock.add(judge, DOUBT)
    else judge()
  }

  function slash(from: TouchPoint, to: TouchPoint, blade: BladeTrail): void {
    if (demonstration) {
      const at = cutPoint(demonstration, metrics(), from, to)
      if (at) cutDemonstration(at)
      return
    }
    // What is seen was drawn a frame ago.
    const seenAt = air.now() - FRAME - (to.late ?? 0)
    plaques.forEach(plaque => follow(plaque, seenAt))
    for (const plaque of plaques.filter(({ sliced }) => !sliced)) {
      const at = cutPoint(plaque, metrics(), from, to)
      if (at) cutBy(blade, plaque, at)
    }
  }

  /** A throw that comes too early waits for its place in the air, and moves no other. */
  function throwWhenFree(text: string, correct: boolean): void {
    if (state.phase !== 'playing' || isResolving) return
    const flying = plaques.filter(({ sliced }) => !sliced).length
    if (flying >= MOST_IN_THE_AIR) return void clock.add(() => throwWhenFree(text, correct), 220 + random() * 180)
    throws--
    plaques.push(throwPlaque(text, correct, state.level, size(), metrics(), air.now(), random))
    showPlaques()
  }

  function ask(): void {
    plaques = []
    effects.dropParticles()
    isResolving = false
    tally = freshTally()
    const word = queue.next()
    if (!word) return finish()

    // Without pinyin only the word itself can be asked.
    const prompt = word.pinyin && random() > 0.5 ? 'pinyin' : 'word'
    question.value = { ...word, prompt }
    const others = distractorsFor(word, queue.open(), state.level > 15 ? 3 : 2, random)
    const texts = shuffleList([word, word, ...others].map(thrown => ({ text: plaqueText(thrown, prompt), correct: thrown.word === word.word })), random)
    throws = texts.length
    let delay = 0
    for (const { text, correct } of texts) {
      clock.add(() => throwWhenFree(text, correct), delay)
      delay += 1050 + random() * 400
    }
  }

  /** Once all has fallen. The last question of a game doesn't wait for that: many a pupil is gone by then, and the game with them. */
  function resolveQuestion(): void {
    if (isResolving || !question.value) return
    const result = answer()
    const isLast = !isOpen() && queue.isEndedBy(question.value, result)
    if (!isLast && (throws || plaques.length)) return
    isResolving = true
    if (tally.missed && !tally.wrong) ease = Math.min(MOST_EASE, EASE * ease)
    const { word } = question.value
    if (result === 'failed') errors[word] = (errors[word] ?? 0) + 1
    queue.record(question.value, result)
    if (isLast) return finish()
    clock.add(() => {
      state.level++
      ask()
    }, BREATH)
  }

  const report = () => flow.report(state.seconds, state.score, errors)

  function finish(): void {
    report()
    clock.add(end, FAREWELL)
  }

  function end(): void {
    if (state.phase !== 'playing') return
    state.phase = 'ended'
    clock.clearAll()
    frameTimer = 0
    plaques = []
    blades.clear()
    effects.clear()
    state.float = ''
    flashes.clear()
    showPlaques()
    runtime.music('', false)
  }

  function begin(): void {
    flow.begin()
    errors = {}
    queue = createWordQueue(flow.words, random)
    clock.add(() => {
      if (!state.auto) state.seconds++
      if (state.cooldown) state.cooldown--
    }, SECOND, true)
    clock.add(look, LOOK, true)
  }

  function dismissGuide(): void {
    if (!demonstration || !maySlice()) return
    demonstration = null
    blades.clear()
    Object.assign(state, { guide: 0, guideSliced: false })
    begin()
    ask()
  }

  function lose(plaque: WordPlaque): void {
    if (!plaque.correct) return
    tally.missed++
    breakCombo()
    if (!tally.slashes) return effects.float('漏题啦')
    effects.float('漏斩啦！', true)
    runtime.play(WRONG)
  }

  /** Takes away what has fallen or was cut. */
  function look(): void {
    if (state.auto) return
    const fallen = plaques.filter(plaque => !plaque.sliced && hasLanded(plaque, air.now()))
    plaques = plaques.filter(plaque => plaque.sliced ? clock.now() - plaque.slicedAt < CUT_ANIMATION : !fallen.includes(plaque))
    showPlaques()
    fallen.forEach(lose)
    resolveQuestion()
  }

  function keepFlashing(): void {
    frameTimer ||= clock.add(flash, FRAME)
  }

  /** Draws what flashes over the plaques. */
  function flash(): void {
    frameTimer = 0
    const isLit = drawFlashes(flashes, {
      now: clock.now(), particles: effects.particles(), blades: blades.trails,
      tier: runtime.settings.effects ? comboTier(state.combo) : 0, effects: runtime.settings.effects, lowEffects: state.lowEffects,
    })
    if (isLit) keepFlashing()
  }

  /** Begins with the first thing that is to be seen, once there is a place for it. */
  function kick(): void {
    if (state.phase !== 'playing' || !field.context.value || demonstration || question.value) return
    if (!nextGuide) return ask()
    demonstration = demonstrationPlaque(size(), metrics())
    state.guide = nextGuide
    nextGuide = 0
    showPlaques()
  }

  function reset(): void {
    clock.clearAll()
    frameTimer = throws = nextGuide = 0
    ease = 1
    isResolving = false
    demonstration = null
    plaques = []
    showPlaques()
    errors = {}
    blades.clear()
    question.value = null
    effects.clear()
    Object.assign(state, freshNinjaState())
  }

  watch(() => runtime.settings.effects, isOn => isOn || effects.clear(), { flush: 'sync' })
  watch(() => runtime.paused || state.auto, (isStill) => {
    air.hold(isStill)
    if (isStill) blades.clear()
    showPlaques()
  }, { flush: 'sync', immediate: true })
  watch(() => [field.size.width, field.size.height], () => {
    if (demonstration && !demonstration.sliced) demonstration = demonstrationPlaque(size(), metrics())
    plaques.filter(({ sliced }) => !sliced).forEach(plaque => refit(plaque, air.now(), size(), metrics()))
    showPlaques()
  })
  watch(field.context, () => {
    blades.clear()
    kick()
  }, { flush: 'sync' })

  const isAnswering = () => runtime.state.visible && !runtime.state.settingsOpen

  return {
    state,
    question,
    bursts: effects.bursts,

    start(guide = 0, lowEffects = false, padScale = 0): void {
      if (!runtime.state.visible || runtime.paused || flow.state.loading || flow.state.saving) return
      if (!flow.words.length) return flow.selectBook()
      runtime.reset()
      reset()
      tabletScale = padScale
      nextGuide = [1, 2, 3].includes(guide) ? guide : 0
      Object.assign(state, { phase: 'playing', lowEffects })
      runtime.music(MUSIC)
      if (!nextGuide) begin()
      kick()
    },

    dismissGuide,

    /** Asks whether the pupil wants the answer at its price. */
    hint(): void {
      if (!maySlice() || !isOpen() || state.cooldown) return
      state.confirm = runtime.state.dialog = true
    },
    cancelHint(): void {
      if (!state.confirm || !isAnswering()) return
      state.confirm = runtime.state.dialog = false
    },
    confirmHint(): void {
      if (!state.confirm || !isAnswering()) return
      state.confirm = false
      runtime.state.hint = true
      runtime.state.dialog = false
    },
    /** The answer was read: the game cuts it by itself. */
    closeHint(): void {
      if (!runtime.state.hint || !isAnswering()) return
      const right = plaques.filter(({ sliced, correct }) => !sliced && correct)
      right.forEach(plaque => follow(plaque, air.now()))
      tally.hinted = true
      tally.slashes += Math.max(1, right.length)
      Object.assign(state, { seconds: state.seconds + HINT_PRICE, cooldown: HINT_PAUSE, auto: true })
      runtime.state.hint = false
      right.forEach((plaque, index) => clock.add(() => cut(plaque, plaque, true), 110 * index))
      clock.add(() => { state.auto = false }, right.length && 110 * (right.length - 1) + 480)
    },

    save: report,

    touch(touches: NinjaTouches, kind: 'start' | 'move' | 'end'): void {
      if (!maySlice()) return
      blades.touch(touches, kind)
      keepFlashing()
    },

    reset,
    dispose: reset,
  }
}

export type NinjaGameModel = ReturnType<typeof createNinjaGameModel>
