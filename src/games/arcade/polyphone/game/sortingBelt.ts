import { reactive } from 'vue'
import { showToast } from '@/platform/dialogs'
import type { GameRuntime } from '../../runtime/gameRuntime'
import { MUSIC, RIGHT, WON, WRONG } from '../../runtime/sounds'
import { comboRate } from '../../view/combo'
import type { PolyphoneWord, PolyphoneWordItem } from '../levels/polyphoneLevels'
import type { ComboEffects } from './comboEffects'
import type { GameQuestion } from './gameQuestion'

export interface ReadingBin {
  pinyin: string
  /** The first example. */
  tip: string
  /** Words that were sorted into it. */
  count: number
  /** It has just taken a word, rightly or not. */
  flash: 'ok' | 'bad' | null
}

/** A word on the belt. */
export interface BeltItem extends PolyphoneWord {
  id: number
  /** Left edge on the belt, in pixels. */
  x: number
  cardW: number
  /** How far a finger has taken it from its place. */
  drag: { x: number, y: number } | null
  /** It lies where it was dropped wrongly until that has been read about. */
  dropPinned: boolean
}

export interface PolyphoneWrongEntry { word: string, char: string, rightPinyin: string, /** The bin's reading, or "提示". */ wrongPinyin: string }

const SECOND = 1000
/** So often gets the card a new place; the stylesheet lets it glide there, which keeps a cheap phone less busy. */
const TICK = 200
/** A card hurries until all of it is in view, and then takes its time, whatever the width of the belt. */
export const CROSSING = { entering: 400, riding: 19_600 }
const NEXT_CARD = 300
const FLASH = 450
const POINTS = 10
const ERROR_PRICE = 5
const ERROR_SECONDS = 10
const HINT_PAUSE = 30 * SECOND
const TUTORIAL_PLACE = 48

const freshFigures = () => ({
  score: 0,
  correctCount: 0,
  /** With what errors and hints cost. */
  playTimeSec: 0,
  errorCount: 0,
  /** Seconds until the next hint. */
  hintCooldownLeft: 0,
  wrongList: [] as PolyphoneWrongEntry[],
})

/** Until the card can be measured. */
const wordCardWidth = (word: string): number => Math.max(96, 40 * [...word].length + 26)

/** The words of one level ride by, one at a time, and are sorted into the bins of their readings. */
export function createSortingBelt(runtime: GameRuntime, effects: ComboEffects, question: GameQuestion, finished: () => void) {
  const { clock } = runtime
  const state = reactive({
    ...freshFigures(),
    combo: 0,
    maxCombo: 0,
    /** The character whose readings are sorted. */
    char: '',
    bins: [] as ReadingBin[],
    card: null as BeltItem | null,
    beltWidth: 320,
    /** What an error or a hint teaches; the game waits. */
    tip: null as { kind: 'wrong' | 'hint', body: string } | null,
  })
  let item: PolyphoneWordItem | null = null
  let queue: PolyphoneWord[] = []
  let penalised = new Set<string>()
  let isRunning = false
  let lastId = 0
  let levelStart = 0
  let lastTick = 0
  let nextFeedAt = 0
  let penaltySeconds = 0
  let hintReadyAt = 0

  const canPlay = () => !runtime.paused.value && isRunning
  const playedSeconds = () => Math.floor((clock.now() - levelStart) / SECOND) + penaltySeconds

  /** The pause between two hints passes in a paused game, too. */
  function refreshCooldown(): void {
    state.hintCooldownLeft = Math.max(0, Math.ceil((hintReadyAt - performance.now()) / SECOND))
  }

  function lay(next: PolyphoneWordItem): void {
    item = next
    state.char = next.entry.char
    state.bins = next.entry.readings.map(({ pinyin, words }) => ({ pinyin, tip: words[0] ?? '', count: 0, flash: null }))
  }

  function putOnBelt(word: PolyphoneWord, x: number): void {
    state.card = { ...word, id: ++lastId, x, cardW: wordCardWidth(word.word), drag: null, dropPinned: false }
  }

  function feed(): void {
    const word = canPlay() && !state.card && queue.shift()
    if (word) putOnBelt(word, state.beltWidth)
  }

  function endCombo(): void {
    state.combo = 0
    effects.clear()
  }

  function ride(card: BeltItem, passed: number): void {
    const edge = state.beltWidth - card.cardW
    if (card.x > edge) card.x = Math.max(edge, card.x - card.cardW * passed / CROSSING.entering)
    else card.x -= state.beltWidth * passed / CROSSING.riding
    if (card.x + card.cardW > 0) return
    queue.push({ word: card.word, readingIndex: card.readingIndex })
    state.card = null
    endCombo()
  }

  function tick(): void {
    const now = clock.now()
    const passed = Math.max(0, now - lastTick)
    lastTick = now
    state.playTimeSec = playedSeconds()
    refreshCooldown()
    if (state.card && !state.card.drag) ride(state.card, passed)
    if (now >= nextFeedAt) feed()
  }

  function flash(bin: ReadingBin, kind: 'ok' | 'bad', rate = 1): void {
    state.bins.forEach((other) => { other.flash = null })
    bin.flash = kind
    clock.replace('flash', () => { bin.flash = null }, FLASH)
    runtime.play(kind === 'ok' ? RIGHT : WRONG, 'sound', rate)
  }

  /** However often a word goes wrong, it costs points and is listed only once; time it costs again. */
  function registerError({ word, readingIndex }: BeltItem, kind: 'wrong' | 'hint', picked: string): void {
    const rightPinyin = state.bins[readingIndex]!.pinyin
    if (!penalised.has(word)) {
      penalised.add(word)
      state.score = Math.max(0, state.score - ERROR_PRICE)
      state.wrongList.push({ word, char: state.char, rightPinyin, wrongPinyin: picked })
    }
    state.errorCount++
    penaltySeconds += ERROR_SECONDS
    state.playTimeSec += ERROR_SECONDS
    endCombo()
    const lesson = kind === 'wrong' ? `\n\n你放进了：${picked}\n记住：看词语，再定读音！` : ''
    state.tip = { kind, body: `「${word}」里的「${state.char}」\n正确读音是：${rightPinyin}${lesson}` }
  }

  function finish(): void {
    isRunning = false
    state.playTimeSec = Math.max(1, playedSeconds())
    clock.clearAll()
    runtime.music('', false)
    runtime.play(WON)
    finished()
  }

  function takeRight(bin: ReadingBin): void {
    state.combo++
    flash(bin, 'ok', comboRate(state.combo))
    bin.count++
    state.score += POINTS
    state.correctCount++
    state.maxCombo = Math.max(state.maxCombo, state.combo)
    effects.celebrate(state.combo)
    state.card = null
    nextFeedAt = clock.now() + NEXT_CARD
    if (!queue.length) finish()
  }

  return {
    state,
    canPlay,
    refreshCooldown,

    /** Of a word on the belt or in the tutorial. */
    syllables: (word: string): readonly string[] => item?.pinyin.get(word) ?? [],

    /** The level lies ready; its words come with `start`. */
    begin(level: PolyphoneWordItem, keepCombo: boolean): void {
      Object.assign(state, freshFigures())
      if (!keepCombo) Object.assign(state, { combo: 0, maxCombo: 0 })
      lay(level)
      queue = [...level.words]
      penalised = new Set()
      penaltySeconds = hintReadyAt = 0
    },

    start(): void {
      isRunning = true
      levelStart = lastTick = nextFeedAt = clock.now()
      clock.add(tick, TICK, true)
      feed()
      runtime.music(MUSIC)
    },

    /** One word stands still, to be sorted without any haste. */
    demonstrate(tutorial: PolyphoneWordItem): void {
      lay(tutorial)
      putOnBelt(tutorial.words[0]!, TUTORIAL_PLACE)
    },

    /** The belt has another width; a card halfway across stays halfway. */
    resize(width: number): void {
      const { card, beltWidth } = state
      if (card && !card.drag) card.x = (card.x + card.cardW) / (beltWidth + card.cardW) * (width + card.cardW) - card.cardW
      state.beltWidth = width
    },

    sort(card: BeltItem, bin: ReadingBin): void {
      if (!canPlay()) return
      if (bin === state.bins[card.readingIndex]) return takeRight(bin)
      flash(bin, 'bad')
      card.dropPinned = true
      registerError(card, 'wrong', bin.pinyin)
    },

    closeTip(): void {
      state.tip = null
      if (state.card) Object.assign(state.card, { drag: null, dropPinned: false })
      refreshCooldown()
    },

    async hint(): Promise<void> {
      if (!canPlay() || state.card?.drag) return
      refreshCooldown()
      if (state.hintCooldownLeft) return showToast({ title: `提示还要等 ${state.hintCooldownLeft} 秒` })
      const { card } = state
      if (!card) return showToast({ title: '传送带上还没有词语' })
      const { confirm } = await question.ask('hint', { title: '提示', content: '使用提示会增加游戏总时长，最终影响星级评分噢！' })
      if (!confirm || !canPlay() || card !== state.card) return
      flash(state.bins[card.readingIndex]!, 'ok')
      hintReadyAt = performance.now() + HINT_PAUSE
      registerError(card, 'hint', '提示')
      refreshCooldown()
    },

    clear(): void {
      isRunning = false
      queue = []
      Object.assign(state, { card: null, tip: null })
    },
  }
}
