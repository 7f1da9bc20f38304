import { shallowReactive } from 'vue'
import { PageSession } from '@/core/page/pageSession'
import { navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import { showToast } from '@/platform/dialogs'
import { painted } from '@/platform/idle'
import type { PageQuery } from '@/platform/query'
import { isLongReading } from '@/study/leaving/practiceExitGuard'
import { KeptRecording } from '@/study/speech/keptRecording'
import { newReading, type PracticeContext, type PracticeDevice, tell } from './context'
import { createReport, earnWithoutReport } from './finishing'
import { createLoader } from './loading'
import { practiceModes } from './modes'
import type { PracticeOptions } from './options'
import { createPlayback } from './playback'
import { createPreferences } from './preferences'
import { readPracticeQuery } from './query'
import { createRounds } from './rounds'
import { atStart, createPracticeState, type PracticePhase } from './state'
import { createPracticeText } from './text'

const CHALLENGE_DELAY = 500
const outlivesPage: PracticePhase[] = ['assessing', 'unscored', 'storing', 'unsaved', 'saving']
const outlivesSession: PracticePhase[] = [...outlivesPage, 'done']
const hasScore: PracticePhase[] = ['done', 'storing', 'unsaved', 'saving']

/**
 * A pupil reads or recites a text, section by section, into one record.
 * The page calls `load` once, `show` and `hide` as it appears and disappears, and `dispose` at its end.
 */
export class ReadingPractice {
  /** Orders of the paragraphs that the page shows at full length; the page's own. */
  readonly expanded = shallowReactive(new Set<number>())

  private context: PracticeContext
  private playback
  private loader
  private preferences
  private rounds
  private lastUser?: number | string

  constructor(options: PracticeOptions, device: PracticeDevice = { storage, navigate, showToast, painted }) {
    const { mode = 'read', profile = {} } = options
    const state = createPracticeState(mode)
    const text = createPracticeText(state, profile)
    const session = new PageSession(options.user)
    this.context = { options, mode, texts: practiceModes[mode], profile, state, text, session, device, kept: new KeptRecording(), reading: newReading() }
    this.playback = createPlayback(this.context)
    this.loader = createLoader(this.context)
    this.preferences = createPreferences(this.context)
    this.rounds = createRounds(this.context, {
      playback: this.playback,
      reset: () => this.reset(),
      createReport: () => this.createReport(),
    })
  }

  get state() { return this.context.state }
  get article() { return this.context.text.article }
  get homeworkConfig() { return this.context.text.homeworkConfig }
  get paragraphs() { return this.context.text.paragraphs }
  get selected() { return this.context.state.selected }
  get chosen() { return this.context.text.chosen }
  get allSelected() { return this.context.text.allSelected }
  get locked() { return this.context.text.locked }
  get sections() { return this.context.text.sections }
  get current() { return this.context.text.current }
  get words() { return this.context.text.words }
  get isLast() { return this.context.text.isLast }
  /** What the pupil does with the text: reading or reciting it. */
  get word() { return this.context.texts.word }

  get readStatus(): 'read' | 'reading' | 'readed' {
    const { phase } = this.state
    if (phase === 'ready') return 'read'
    return hasScore.includes(phase) ? 'readed' : 'reading'
  }

  /** What was read reaches no report if the pupil leaves now. */
  get isUnfinished(): boolean {
    const { phase, index, time } = this.state
    return phase === 'done' || (phase === 'recording' && isLongReading(time)) || (index > 0 && ['preparing', 'countdown', 'recording'].includes(phase))
  }

  load(query: PageQuery): void {
    const { mode, profile, state } = this.context
    Object.assign(state, readPracticeQuery(query, mode), profile.group && { group: profile.group })
    this.loader.open(query)
  }

  prepare(): Promise<void> {
    return this.loader.prepare()
  }

  async show(): Promise<void> {
    const { session, state, text, options } = this.context
    session.show()
    if (!session.visible) return
    state.visible = true
    this.identityChanged()
    this.preferences.restore()
    const { reading } = this.context
    if (reading.untold) tell(this.context, reading.untold)
    Object.assign(reading, { untold: '', isCutShort: false })
    if (!options.user()) return

    if (state.phase === 'unscored') this.rounds.resume()

    const isNew = !text.article
    if (isNew && !await this.loader.fetch()) return
    this.preferences.takeHandOver()
    void this.takeUp()
    if (!isNew) return
    text.divide()
    if (state.startsItself && state.selected.length) session.later(() => void this.start(), CHALLENGE_DELAY)
  }

  /** Goes on with what an earlier visit left. The page stands already, for nearly always there is nothing. */
  private async takeUp(): Promise<void> {
    if (await this.rounds.takeUp()) this.preferences.holdLevel(this.state.level)
  }

  hide(): void {
    const { session, state, reading } = this.context
    session.hide()
    this.playback.stop()
    Object.assign(state, { visible: false, modal: '', memory: false })
    switch (state.phase) {
      // What was read so far is stored, but nothing opens over the page that came in front.
      case 'recording':
        reading.isCutShort = true
        return this.rounds.end()
      case 'assessing':
      case 'storing':
      case 'unscored':
      case 'unsaved':
      case 'saving': return
      case 'preparing':
      case 'countdown':
        // The system's question for the microphone may hide the app for a moment: no reason to give up.
        if (!reading.isAsking) this.reset()
        return
      default: this.rounds.release()
    }
  }

  /** Whoever goes back while reading gives the reading up; one that was finished still gets its score and its place. */
  dispose(): void {
    const { session, state, reading } = this.context
    if (outlivesPage.includes(state.phase) && !(reading.isCutShort && state.phase === 'assessing')) return this.rounds.leave()
    if (state.phase === 'done') earnWithoutReport(this.context)
    session.dispose()
    this.rounds.release()
  }

  /** Nothing of one pupil's reading is left for the next. */
  identityChanged(): void {
    const { state, text, options } = this.context
    const userid = options.user()?.userid
    if (userid === this.lastUser) return
    // An ended session takes nobody's reading away: who signs in next decides whose it was.
    if (!userid && outlivesSession.includes(state.phase)) return
    this.lastUser = userid
    this.reset()
    this.preferences.forget()
    Object.assign(state, { modal: '', memory: false })
    // Which paragraphs the homework wants is answered for each pupil.
    if (state.homeworkId) Object.assign(text, { article: null, homeworkConfig: undefined })
  }

  select(order?: number): void { this.context.text.toggle(order) }
  level(level: number): void { this.preferences.chooseLevel(level) }
  font(size: number): void { this.preferences.font.choose(size) }
  start(): Promise<void> { return this.rounds.start() }
  finish(): void { this.rounds.finish() }
  next(again = false): Promise<void> { return this.rounds.next(again) }
  /** Tries to bring on a result that waits for the network. */
  resume(): void { this.rounds.resume() }
  /** Reads again instead of waiting. */
  giveUp(): void { this.rounds.giveUp() }
  play(): void { this.playback.toggle() }

  /** What a share of the page says and opens. */
  share() {
    const { options, texts, profile, state, text } = this.context
    const title = `《${text.article?.title ?? ''}》在线`
    const { id, group, entrance } = state
    if (!options.profile) return { title: `${title}${texts.word} - ${texts.product}`, path: `/${texts.page}`, params: { id, group, entrance } }
    const { shareTitle, sharePath = '' } = profile
    return { title: shareTitle || `${title}朗读 - Voxbell`, path: sharePath, params: sharePath.includes('/reading/') ? { id, group } : {} }
  }

  async createReport(): Promise<void> {
    // The page is covered by now, but whoever comes back to it finds it ready for a new reading.
    if (await createReport(this.context)) this.reset()
  }

  /** Gives up the current reading. */
  reset(): void {
    this.rounds.release()
    this.context.session.reset()
    this.context.reading = newReading()
    Object.assign(this.state, atStart)
  }
}
