import { reactive, shallowRef, watch } from 'vue'
import { shuffleList } from '../../../shared/shuffleList'
import { RIGHT, WRONG } from '../../runtime/sounds'
import { comboRate, comboTier } from '../../view/combo'
import { createFlashCanvas } from '../../view/flashCanvas'
import type { ModelFlow, ModelRuntime } from '../../view/gameView'
import type { PlayField } from '../../view/playField'
import { createWordQueue, type WordQueue } from '../../words/wordQueue'
import { type BladeTrail, createBlades, type NinjaTouches } from './blades'
import { createNinjaEffects } from './effects'
import { drawFlashes } from './painter'
import { createPlaqueLayer } from './plaqueLayer'
import { areTouching, CUT_ANIMATION, cutPoint, demonstrationPlaque, fitPlaque, hangingPlace, leaveTrail, movePlaque, ninjaMetrics, throwPlaque, type WordPlaque } from './plaques'
import { distractorsFor, type NinjaQuestion, plaqueText } from './questions'

const MUSIC = '/assets/teach/pc/MP3/zcrz_bgm_01.mp3'

const FRAME = 1000 / 60
const SECOND = 1000
/** Between two questions, and before the end. */
const BREATH = 500
const POINTS = 50
const HINT_PRICE = 30
const HINT_PAUSE = 30
const MOST_IN_THE_AIR = 2
/** Whoever cuts nothing wrong, but too late, needs time: after each such question plaques stay in the air so much longer. */
const EASE = 1.25
const MOST_EASE = 4
/** A stroke that enters a wrong plaque has so long to reach the right one beside it. */
const DOUBT = 150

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
  let lastFrame = 0
  let fieldWidth = 0

  const size = () => field.size.width ? field.size : { width: 375, height: 600 }
  const metrics = () => ninjaMetrics(size().width, tabletScale, ease)
  const flashes = createFlashCanvas(field)
  const layer = field.host && createPlaqueLayer(field.host)
  /** One of the two right plaques is still to be cut. */
  const isOpen = () => !!question.value && tally.correct + tally.missed < 2
  const maySlice = () => state.phase === 'playing' && !runtime.paused && !state.auto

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
      effects.float(state.combo >= 2 ? `连斩 x${state.combo}` : '斩杀正确+50')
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
    Object.assign(plaque, { active: false, sliced: true, slicedAt: clock.now() })
    if (!isHint) tally.slashes++
    if (plaque.correct) cutRight(at, isHint)
    else cutWrong(at)
  }

  function cutDemonstration(at: { x: number, y: number }): void {
    if (!demonstration || demonstration.sliced) return
    Object.assign(demonstration, { sliced: true, slicedAt: clock.now() })
    state.guideSliced = true
    effects.float('斩切成功！正式开局')
    effects.burstAt(at, 1)
    runtime.play(RIGHT)
    clock.add(dismissGuide, 600)
  }

  /** Plaques cross one another. A stroke that cuts a right one was meant for it, not for the wrong one beside it. */
  function cutBy(blade: BladeTrail, plaque: WordPlaque, at: { x: number, y: number }): void {
    const neighbours = plaques.filter(other => other.correct !== plaque.correct && areTouching(plaque, other, metrics()))
    if (plaque.correct) {
      neighbours.forEach(other => Object.assign(other, { sparedBy: blade }))
      return cut(plaque, at)
    }
    if (plaque.sparedBy === blade) return
    if (!neighbours.some(({ active }) => active)) return cut(plaque, at)
    clock.add(() => {
      if (plaque.active && plaque.sparedBy !== blade) cut(plaque, at)
    }, DOUBT)
  }

  function slash(from: { x: number, y: number }, to: { x: number, y: number }, blade: BladeTrail): void {
    if (demonstration) {
      const at = cutPoint(demonstration, metrics(), from, to)
      if (at) cutDemonstration(at)
      return
    }
    for (const plaque of plaques.filter(({ active }) => active)) {
      const at = cutPoint(plaque, metrics(), from, to)
      if (at) cutBy(blade, plaque, at)
    }
  }

  /** A throw that comes too early waits for its place in the air, and moves no other. */
  function throwWhenFree(text: string, correct: boolean): void {
    if (state.phase !== 'playing') return
    const flying = plaques.filter(({ active }) => active).length
    if (flying >= MOST_IN_THE_AIR) return void clock.add(() => throwWhenFree(text, correct), 220 + random() * 180)
    throws--
    plaques.push(throwPlaque(text, correct, state.level, size(), metrics(), random))
  }

  function ask(): void {
    plaques = []
    effects.dropParticles()
    isResolving = false
    tally = freshTally()
    const word = queue.next()
    if (!word) return void clock.add(end, BREATH)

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

  function resolveQuestion(): void {
    if (isResolving || throws || plaques.length || !question.value) return
    isResolving = true
    if (tally.missed && !tally.wrong) ease = Math.min(MOST_EASE, EASE * ease)
    const isPerfect = tally.correct >= 2 && !tally.missed && !tally.wrong && !tally.hinted
    const isUntouched = !tally.slashes && !tally.hinted
    const { word } = question.value
    if (!isPerfect && !isUntouched) errors[word] = (errors[word] ?? 0) + 1
    queue.record(question.value, isPerfect ? 'perfect' : isUntouched ? 'untouched' : 'failed')
    clock.add(() => {
      if (queue.isDone()) return end()
      state.level++
      ask()
    }, BREATH)
  }

  function report(): void {
    void flow.report(state.seconds, state.score, errors)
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
    layer?.clear()
    runtime.music('', false)
    report()
  }

  function begin(): void {
    flow.begin()
    errors = {}
    queue = createWordQueue(flow.words, random)
    clock.add(() => {
      if (!state.auto) state.seconds++
      if (state.cooldown) state.cooldown--
    }, SECOND, true)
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

  function move(frames: number): void {
    if (isResolving) return
    const [bounds, measures, now] = [size(), metrics(), clock.now()]
    if (fieldWidth !== bounds.width) {
      fieldWidth = bounds.width
      plaques.forEach(plaque => Object.assign(plaque, fitPlaque(plaque.text, measures, fieldWidth)))
    }
    for (let index = plaques.length - 1; index >= 0; index--) {
      const plaque = plaques[index]!
      if (plaque.sliced) {
        if (now - plaque.slicedAt >= CUT_ANIMATION) plaques.splice(index, 1)
        continue
      }
      movePlaque(plaque, frames, bounds, measures)
      if (runtime.settings.effects) leaveTrail(plaque, now)
      if (!plaque.peaked || plaque.y <= bounds.height + 2 * measures.halfH) continue
      plaques.splice(index, 1)
      lose(plaque)
    }
    resolveQuestion()
  }

  function frame(): void {
    frameTimer = 0
    if (state.phase !== 'playing' || !field.context.value) return
    const now = clock.now()
    const frames = lastFrame ? Math.min(2, Math.max(0.5, (now - lastFrame) / FRAME)) : 1
    lastFrame = now
    if (demonstration) Object.assign(demonstration, hangingPlace(size(), metrics()))
    else if (!state.auto) move(frames)
    // The last question of a game may have ended with this very step.
    if (state.phase !== 'playing') return
    layer?.show(demonstration ? [demonstration] : plaques, now, metrics(), size().width)
    drawFlashes(flashes, {
      now, particles: effects.particles(), blades: blades.trails, demonstration,
      tier: runtime.settings.effects ? comboTier(state.combo) : 0, effects: runtime.settings.effects, lowEffects: state.lowEffects,
    })
    frameTimer = clock.add(frame, FRAME)
  }

  /** Begins to draw, or goes on with it. */
  function kick(): void {
    if (state.phase !== 'playing' || !field.context.value || frameTimer) return
    lastFrame = 0
    if (nextGuide) {
      demonstration = demonstrationPlaque(size(), metrics())
      state.guide = nextGuide
      nextGuide = 0
    }
    if (!demonstration && !question.value) ask()
    frame()
  }

  function reset(): void {
    clock.clearAll()
    frameTimer = lastFrame = throws = nextGuide = 0
    ease = 1
    isResolving = false
    demonstration = null
    plaques = []
    layer?.clear()
    errors = {}
    blades.clear()
    question.value = null
    effects.clear()
    Object.assign(state, freshNinjaState())
  }

  watch(() => runtime.paused, paused => paused && blades.clear(), { flush: 'sync' })
  watch(() => runtime.settings.effects, (isOn) => {
    if (isOn) return
    effects.clear()
    plaques.forEach(plaque => plaque.trail.splice(0))
  }, { flush: 'sync' })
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
      lastFrame = 0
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
      const right = plaques.filter(({ active, correct }) => active && correct)
      tally.hinted = true
      tally.slashes += Math.max(1, right.length)
      Object.assign(state, { seconds: state.seconds + HINT_PRICE, cooldown: HINT_PAUSE, auto: true })
      runtime.state.hint = false
      right.forEach((plaque, index) => clock.add(() => cut(plaque, plaque, true), 110 * index))
      clock.add(() => {
        state.auto = false
        lastFrame = 0
        kick()
      }, right.length && 110 * (right.length - 1) + 480)
    },

    save: report,

    touch(touches: NinjaTouches, kind: 'start' | 'move' | 'end'): void {
      if (maySlice()) blades.touch(touches, kind)
    },

    reset,
    dispose: reset,
  }
}

export type NinjaGameModel = ReturnType<typeof createNinjaGameModel>
