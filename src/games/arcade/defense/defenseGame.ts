/*
 * Turns the words of a lesson into spelling questions and lets right answers act on a battle, from
 * loading the words to handing over the report. `start` needs loaded words and an attached
 * battlefield; it makes a new spelling and a new battle, which `beat` then moves on together. Taps
 * enter through `select`, and a finished question goes on to `spelled` or `missed`. The page reads
 * `view`, a copy renewed after changes, while the battlefield gets the battle itself through
 * `packet`. Times of question, hint and feedback are counted in steps of play, so they stand still
 * whenever the battle does.
 */
import { computed, markRaw, reactive, shallowReactive, shallowRef, watch } from 'vue'
import { isDeadEnd } from '@/core/api/errors'
import { sharedPictures } from '@/core/config/settings'
import { plainMessageOf } from '@/core/messageOf'
import { loadQuietly } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack, navigate } from '@/core/router/router'
import { storage as sharedStorage } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import type { StorageService } from '@/core/storage/service'
import { pageStack } from '@/platform/pages'
import { clockText } from '../../shared/clockText'
import { createReportDelivery } from '@/study/outbox/reportDelivery'
import { GAME_HALL, hallBook } from '../../shared/hall'
import { createArcadeSubmission } from '../flow/arcadeSubmission'
import { gameTable } from '../lessonGames'
import { gamePage, leaveGame } from '../pages'
import type { GameReport } from '../reports/gameReport'
import type { GameRuntime } from '../runtime/gameRuntime'
import { MUSIC, OVER, RIGHT, WON, WRONG } from '../runtime/sounds'
import type { GameWord } from '../words/gameWords'
import { parseGameQuery } from '../words/launchQuery'
import { Battle } from './battle/battle'
import { type DefenseDifficulty, defenseDifficulties, type DifficultyKey, LIVES, STEPS, WAVES } from './battle/rules'
import { createDefenseBattlefield, type DefenseBattlefield, defenseBattlefields, type DefenseMessage, type DefensePacket } from './battlefield'
import type { LetterKey } from './spelling/keyboard'
import { catalogWordSource } from './spelling/lessonWords'
import { createSpelling, type Question, type Spelling } from './spelling/spelling'

/**
 * Whatever is left out comes from the app itself; a fixed `random` makes both battle and questions
 * repeatable.
 */
interface Parts {
  user?(): UserRecord | null
  source?: typeof catalogWordSource
  storage?: Pick<StorageService, 'getRaw' | 'setRaw'>
  random?(): number
}

const GUIDE_SHOWN = 'word_defense_guide_shown'

/** A second. */
const BEATS = 10
/** Seconds. */
const HINT = { cooldown: 25, costs: 10 }
/**
 * Used twice for a missed word: for the line with its reading and for the wait until the next
 * question, so both end together.
 */
const ANSWER_STAYS = 3
const BREATH = 0.5
const FEEDBACK_STAYS = 2
const RESULT_STAYS = 2
const FAILED = '加载失败，请重试'
/** For three stars: this share of errors, and so many seconds. */
const EXCELLENT = { errors: 0.2, seconds: 340 }

/**
 * Keyed by what `Battle.spelled` returns; a new outcome there needs a line here.
 */
const GAINS = { built: '新塔建好了', fed: '塔升级了', fired: '一起开火' }

/**
 * What belongs to one battle. Title, difficulty and the loaded flag are kept apart in `state`, so
 * dropping a battle doesn't lose them.
 */
const freshState = () => ({
  phase: 'ready' as 'ready' | 'playing' | 'won' | 'lost',
  /** The price of a hint is being asked about. */
  hintConfirm: false,
  hintWord: undefined as GameWord | undefined,
  guide: false,
  /** The battle can be seen, and so it runs. */
  sceneReady: false,
})

/**
 * A function, so that each battle gets arrays of its own.
 */
const freshView = () => ({
  wave: 1,
  lives: LIVES,
  score: 0,
  duration: clockText(0),
  feedback: '',
  nextWaveSeconds: 0,
  /** Of the question. */
  seconds: 0,
  timePercent: 100,
  word: '',
  /** Seconds until the next hint. */
  cooldown: 0,
  questionId: 0,
  slots: [] as { text: string, filled: boolean }[],
  keyboard: [] as LetterKey[],
  guideKeyId: -1,
})

/** The word tower defense: pupils spell characters, and every right spelling builds a tower that guards the school. */
export function createDefenseGame(runtime: GameRuntime, { user = currentUser, source = catalogWordSource, storage = sharedStorage, random = Math.random }: Parts = {}) {
  const state = reactive({
    ...freshState(),
    title: '',
    difficulty: 'easy' as DifficultyKey,
    loading: false,
    loaded: false,
    failure: '',
    leaving: false,
    // These getters name `delivery`, which is declared further down. That works because they run
    // when read, and not while the object is built.
    get saving() { return delivery.state.saving },
    get held() { return delivery.state.held },
    /** Why the report didn't come, unless the game is held. */
    get reportError() { return delivery.state.failed && !delivery.state.held ? delivery.state.reason : '' },
  })
  // Shallow: a change inside `slots` or `keyboard` goes unnoticed, so both are replaced as a
  // whole.
  const view = shallowReactive(freshView())
  const words = shallowRef<GameWord[]>([])
  const engine = shallowRef<Battle>()
  /** The question takes letters. */
  const isAnswering = shallowRef(false)
  const session = new PageSession(user)
  const delivery = createReportDelivery(runtime.state, { unsent: '成绩单没有生成，请重试', unopened: '成绩单没有打开，请重试' }, true)

  let query = parseGameQuery()
  // Empty until `attach` is called; `packet`, `start`, `receive` and `dispose` all rely on it.
  let battlefield: DefenseBattlefield
  defenseBattlefields.set(runtime, { canvas: createDefenseBattlefield() })

  let level: DefenseDifficulty = defenseDifficulties.easy
  let spelling: Spelling
  let question: Question
  /** Steps of play, without those of the guide. */
  let played = 0
  // Counts finished hints, each of which adds 10 seconds to the reported duration.
  let hints = 0
  /** The last wave that the pupil was told of. */
  let announced = 0
  /** All in steps that are left. */
  const left = { question: 0, next: 0, cooldown: 0, feedback: 0 }

  // Rounded up, so a display reaches 0 when the time is really over: 61 steps show 2, one step
  // shows 1.
  const seconds = (steps: number) => Math.max(0, Math.ceil(steps / STEPS))
  // 7530 steps and two hints give 125 + 20 = 145 seconds.
  const duration = () => Math.floor(played / STEPS) + hints * HINT.costs
  // All three are needed: a battle in progress, a view that shows it, and nothing that pauses the
  // runtime.
  const isRunning = () => state.phase === 'playing' && state.sceneReady && !runtime.paused.value

  // There is one line for all messages, so a later one replaces the earlier and starts its time
  // anew.
  function say(text: string, stays = FEEDBACK_STAYS): void {
    view.feedback = text
    left.feedback = stays * STEPS
  }

  function showQuestion(isAnswerShown = false): void {
    const { answer, typed, keys } = question
    // `filled` marks what the pupil typed, so a revealed answer can be told from a spelled one:
    // after `gu` of `guang`, two slots are filled and three just show their letter.
    view.slots = Array.from(answer, (letter, index) => ({ text: index < typed || isAnswerShown ? letter : '', filled: index < typed }))
    view.keyboard = keys.map(key => ({ ...key }))
    // Points at the first free key with the letter that is due, or is -1 without a guide.
    view.guideKeyId = state.guide ? keys.find(({ letter, used }) => !used && letter === answer[typed])?.id ?? -1 : -1
  }

  function showTime(): void {
    view.seconds = seconds(left.question)
    // Taken from the rounded seconds, so it moves once a second: 20 of 30 seconds left give 67.
    view.timePercent = Math.round(100 * view.seconds / level.seconds)
  }

  // Opens the next question. The sound of the word is prepared now, since it is spoken when the
  // question ends, whether right or missed.
  function ask(): void {
    question = spelling.ask()
    runtime.prepare(question.word.audio)
    left.question = level.seconds * STEPS
    view.word = question.word.word
    view.questionId = question.id
    isAnswering.value = true
    showTime()
    showQuestion()
  }

  // From here on taps and the question's time have no effect; `step` counts `left.next` down and
  // then asks again.
  function closeQuestion(nextIn: number): void {
    isAnswering.value = false
    left.next = nextIn * STEPS
  }

  // Shows the solution but counts nothing itself, so a caller has to see to the error first. The
  // guide ends before the keys are shown, or one would still be pointed at.
  function missed(): void {
    closeQuestion(ANSWER_STAYS)
    endGuide()
    showQuestion(true)
    say(`${question.word.word} 读作 ${question.word.pinyin}`, ANSWER_STAYS)
    runtime.play(WRONG)
    runtime.speak(question.word.audio)
  }

  function spelled(battle: Battle): void {
    closeQuestion(BREATH)
    endGuide()
    // The number of letters asked for, such as 5 for `guang`, sets both the points and the
    // strength that the tower gains.
    const gain = battle.spelled(question.answer.length)
    say(`${question.word.word} ${question.word.pinyin} 拼对了！${GAINS[gain]}`)
    runtime.play(RIGHT)
    runtime.speak(question.word.audio)
    // Brings the new score and the shortened pause to the page at once instead of with the next
    // step.
    showBattle(battle)
  }

  // Reached by a right word, a missed one and the pupil's own dismissal. Without a running guide
  // it does nothing, so the mark is stored just when one was shown.
  function endGuide(): void {
    if (!state.guide) return
    state.guide = false
    view.guideKeyId = -1
    storage.setRaw(GUIDE_SHOWN, true)
  }

  function showBattle(battle: Battle): void {
    if (battle.wave > announced) {
      announced = battle.wave
      say(announced === WAVES.length ? '最后一波，大魔王来了！' : `第 ${announced} 波来了`)
    }
    // `view.lives` still holds the value of the last call, so this comparison has to come before
    // the view is renewed. If a wave begins in the same step, the line about the lost lives wins.
    if (battle.lives < view.lives) {
      say(`生命减少 ${view.lives - battle.lives}，钟声赶退了怪物`)
      runtime.play(WRONG)
      runtime.vibrate('heavy')
    }
    // The battle counts wave 0 before the first monsters come, which the page shows as 1.
    Object.assign(view, { wave: Math.max(1, battle.wave), lives: battle.lives, score: battle.score, nextWaveSeconds: battle.secondsToWave, duration: clockText(duration()) })
  }

  /**
   * The one heartbeat of the game, so that whatever stops it stops all of it. Ten a second are enough for those who watch: a frame
   * for each step would keep a cheap phone busy.
   */
  function beat(): void {
    // Six steps for each beat. If the battle ends in one of them, the others return at once, as
    // the phase is no longer `playing`.
    for (let steps = STEPS / BEATS; steps > 0; steps--) step()
  }

  function step(): void {
    const battle = engine.value
    // The guide stops time here and not in `isRunning`, so that `select` still takes letters while
    // it is shown.
    if (!battle || !isRunning() || state.guide) return
    played++
    battle.tick()
    if (left.cooldown) view.cooldown = seconds(--left.cooldown)
    // Checked before it is lowered, so it rests at 0 and clears the line once.
    if (left.feedback && !--left.feedback) view.feedback = ''
    // Comes before the check for the end, so the page also shows the last score and the last lost
    // life.
    showBattle(battle)
    if (battle.lost || battle.won) return end(battle)
    // Between two questions the battle goes on; just the question's own time is left alone.
    if (!isAnswering.value) return void (--left.next <= 0 && ask())
    left.question--
    showTime()
    if (left.question > 0) return
    // Time that runs out is counted here, whereas after too many mistakes `select` calls `missed`
    // without counting.
    spelling.miss()
    missed()
  }

  // Changing the phase first stops all further steps. The report is put together at once, but its
  // page waits for the celebration and for the game to be visible.
  function end(battle: Battle): void {
    state.phase = battle.won ? 'won' : 'lost'
    // Its price was agreed to, though nobody can answer any more.
    if (isAnswering.value && question.hinted) spelling.miss()
    isAnswering.value = false
    view.feedback = ''
    runtime.music('', false)
    runtime.play(battle.won ? WON : OVER)
    const celebration = new Promise<void>(resolve => runtime.clock.add(resolve, 1000 * RESULT_STAYS))
    // Both conditions are chained, so being visible is asked about after the celebration is over.
    const mayOpen = () => celebration.then(runtime.awaitVisible)
    void delivery.begin(createArcadeSubmission({ service: source, mayOpen, reportPage: gamePage(gameTable.defense.report) }, query, report(battle)))
  }

  function report(battle: Battle): GameReport {
    // The tally is keyed by the word objects themselves, so `words` has to hold the very objects
    // that the spelling was made with.
    const tally = words.value.map(word => ({ id: Number(word.id) || 0, ...spelling.tally.get(word)! }))
    const sum = (field: 'asked' | 'errors') => tally.reduce((total, counts) => total + counts[field], 0)
    // With 10 questions asked, 2 errors still pass and 3 don't. The duration includes the price of
    // the hints.
    const isExcellent = sum('errors') <= EXCELLENT.errors * sum('asked') && duration() <= EXCELLENT.seconds
    return {
      game_type: gameTable.defense.gameType,
      book_id: query.book_id || 0,
      ...query.article_id && { article_id: query.article_id },
      duration: duration(),
      // Without any star the report would show three.
      stars: !battle.won ? 1 : isExcellent ? 3 : 2,
      list: tally.map(({ id, asked, errors }) => ({ id, error_count: errors, total_count: asked })),
    }
  }

  // Clears what belongs to one battle, including a report under way, and keeps the loaded words.
  // `start`, `forget` and `dispose` all go through it.
  function dropBattle(): void {
    delivery.forget()
    engine.value = undefined
    isAnswering.value = false
    Object.assign(state, freshState())
    runtime.reset()
  }

  async function loadWords(): Promise<void> {
    // Called with each `show`; once the words are there, or while nobody is signed in, it does
    // nothing.
    if (state.loaded || !user()) return
    await loadQuietly(state, session, async (isWanted) => {
      const lesson = await source.words(query.catalog_id).catch((error) => {
        // A dead end passes unchanged; every other error is turned into one with a message for the
        // pupil.
        throw isDeadEnd(error) ? error : new Error(plainMessageOf(error, FAILED))
      })
      // An answer that is no longer wanted must not fill the state.
      if (!isWanted()) return
      // Without words there is nothing to ask. Thrown before `loaded` is set, so the next `show`
      // tries again.
      if (!lesson.words.length) throw new Error(FAILED)
      words.value = lesson.words
      Object.assign(state, { loaded: true, title: lesson.title })
    })
  }

  return withSession(session, {
    state,
    view,
    words,
    engine,
    canAnswer: computed(() => state.phase === 'playing' && state.sceneReady && isAnswering.value),
    canHint: computed(() => state.phase === 'playing' && isAnswering.value && !state.guide && !view.cooldown),
    guideVisible: computed(() => state.guide && state.sceneReady),
    packet: computed<DefensePacket>(() => ({
      revision: battlefield.state.revision,
      request: battlefield.state.request,
      active: !!engine.value,
      visible: runtime.state.visible && !battlefield.state.suspended,
      running: !runtime.paused.value,
      effects: runtime.settings.effects,
      battle: engine.value,
    })),

    /** The battle is drawn there. */
    attach(binding: DefenseBattlefield): void {
      battlefield = binding
      // Sync, so that a lost view stops the battle within the same call and no beat can slip in
      // before it. Immediate, so that a view that is ready already counts too.
      watch(() => binding.state.ready, (ready) => {
        state.sceneReady = ready
        if (state.phase === 'playing') runtime.music('', ready)
      }, { flush: 'sync', immediate: true })
    },

    load(pageQuery: Record<string, string>): void {
      query = parseGameQuery(pageQuery)
    },
    async show(): Promise<void> {
      runtime.show()
      await loadWords()
    },
    // The first card tells why the app couldn't start.
    fail: () => runtime.show(),
    hide: () => runtime.hide(),
    /** A battle goes on, or its report arrives, once its pupil has signed in again. */
    outlivesSession: true,
    // Unlike `dropBattle` it also lets go of the lesson, so the next `show` fetches it anew.
    forget(): void {
      dropBattle()
      words.value = []
      Object.assign(state, { loaded: false, title: '', failure: '' })
    },
    dispose(): void {
      dropBattle()
      battlefield.dispose()
      runtime.dispose()
    },

    // The order matters: the old battle is dropped before any new value is set, the level is known
    // before spelling, battle and question use it, and the view is emptied before `ask` fills it.
    start(): void {
      if (!state.loaded || state.loading || runtime.paused.value) return
      dropBattle()
      level = defenseDifficulties[state.difficulty]
      spelling = createSpelling(words.value, level.keys, random)
      played = hints = announced = 0
      Object.assign(left, { question: 0, next: 0, cooldown: 0, feedback: 0 })
      Object.assign(view, freshView())
      Object.assign(state, { phase: 'playing', guide: !storage.getRaw(GUIDE_SHOWN) })
      // Raw, so that Vue doesn't wrap an object that changes sixty times a second; the page learns
      // of changes through `showBattle`.
      engine.value = markRaw(new Battle(level, random))
      // Makes the scene not ready, so no step is played until the new view reports that it has
      // drawn.
      battlefield.begin()
      ask()
      runtime.prepare(RIGHT, WRONG, WON, OVER)
      runtime.music(MUSIC)
      runtime.clock.add(beat, 1000 / BEATS, true)
    },

    dismissGuide: endGuide,

    // The question id comes from the keyboard that was tapped, so a late tap on the last question
    // can't count for the next.
    select(keyId: number, questionId: number): void {
      const battle = engine.value
      if (!battle || !isRunning() || !isAnswering.value || questionId !== question.id) return
      const result = spelling.tap(keyId)
      // Without a result the tap changed nothing, so there is nothing to show or play.
      if (!result) return
      showQuestion()
      if (result === 'wrong') {
        runtime.play(WRONG)
        runtime.vibrate()
      }
      else if (result === 'missed') missed()
      else if (result === 'spelled') spelled(battle)
    },

    hint(): void {
      // Opening the dialog holds the battle, so thinking about the price costs no time.
      if (isRunning() && isAnswering.value && !state.guide && !left.cooldown) state.hintConfirm = runtime.state.dialog = true
    },
    cancelHint(): void {
      state.hintConfirm = runtime.state.dialog = false
    },
    confirmHint(): void {
      if (!state.hintConfirm) return
      // Raised before the dialog's flag is lowered, so that there is no moment with neither set.
      runtime.state.hint = true
      state.hintConfirm = runtime.state.dialog = false
      state.hintWord = question.word
      // `end` reads this mark, so a hint is counted even when the battle is over before the
      // question.
      question.hinted = true
    },
    /** The pupil has read the answer, and now gets the time to spell it. */
    finishHint(): void {
      // `hintWord` is cleared below, so a second call can't charge the pupil twice.
      if (!state.hintWord) return
      hints++
      left.cooldown = HINT.cooldown * STEPS
      // The question starts over with its full time, 30 seconds on the easy level, however little
      // was left.
      left.question = level.seconds * STEPS
      view.cooldown = HINT.cooldown
      showTime()
      state.hintWord = undefined
      runtime.state.hint = false
    },
    playHint: () => void (state.hintWord?.audio && runtime.play(state.hintWord.audio, 'voice')),

    save: () => delivery.goOn(),

    /** To the lessons: where the pupil came from, if they lie below. */
    chooseLevel(): void {
      const url = gamePage('chapterSelect')
      // With no page below, the route is undefined and doesn't match, so the lessons replace this
      // page instead.
      if (`/${pageStack.value.at(-2)?.route}` === url) void goBack()
      else void navigate('redirectTo', { url, params: { game: gameTable.defense.game, book_id: query.book_id } })
    },

    exit(): void {
      state.leaving = true
      // Or it would open over the page that the pupil goes to.
      delivery.forget()
      // Stops the battle's timers and sounds before the page is left.
      runtime.reset()
      leaveGame(query.book_id)
    },

    share: () => ({
      title: gameTable.defense.shareTitle,
      path: GAME_HALL,
      params: { game: gameTable.defense.game, ...hallBook(query) },
      imageUrl: `${sharedPictures}game/${gameTable.defense.sharePicture}.png`,
    }),

    receive(event: DefenseMessage): void {
      // The way back is indirect: the message sets `ready` on the battlefield, and the watcher in
      // `attach` carries it into `state.sceneReady`.
      battlefield.receive(event)
    },
  }) satisfies PageModel & Record<string, unknown>
}

export type DefenseGame = ReturnType<typeof createDefenseGame>
