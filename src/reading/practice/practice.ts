import { shallowReactive } from 'vue'
import { messageOf } from '@/core/messageOf'
import { PageSession } from '@/core/page/pageSession'
import { navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import { choices } from '@/core/session/pupilStore'
import { showToast } from '@/platform/dialogs'
import { painted } from '@/platform/idle'
import type { PageQuery } from '@/platform/query'
import { isLongReading } from '@/study/leaving/practiceExitGuard'
import { scoreStars } from '@/study/lessons/scoreLooks'
import { isBlank, isBrokenOff, isForSomebody, isReadThrough, isWhole, newestPart, openRecipients, type Part, remedyOf } from '@/study/readings/paper'
import type { Reading, ReadingPhase } from '@/study/readings/reading'
import { homeworkMember, isHomework, memberOf, type PracticeContext, type PracticeDevice, tell } from './context'
import { createLoader } from './loading'
import { practiceModes } from './modes'
import { openReport } from './opening'
import type { PracticeOptions } from './options'
import { beginPaper, describePart, placeOf } from './parts'
import { createPlayback } from './playback'
import { createPreferences } from './preferences'
import { readPracticeQuery } from './query'
import { atStart, createPracticeState, type PracticePhase } from './state'
import { createPracticeText } from './text'

const CHALLENGE_DELAY = 500
/** When storing takes longer, the page says what it waits for. */
const SLOW = 800
const hasScore: PracticePhase[] = ['done', 'storing', 'unsaved', 'saving']

/**
 * A page on which a pupil reads or recites a text. It shows a `Reading` and gives it orders: whatever was read belongs to that, and outlives the page.
 * The page calls `load` once, `show` and `hide` as it appears and disappears, and `dispose` at its end.
 */
export class ReadingPractice {
  /** Orders of the paragraphs that the page shows at full length; the page's own. */
  readonly expanded = shallowReactive(new Set<number>())

  private context: PracticeContext
  private playback
  private loader
  private preferences
  private reading?: Reading
  private lastUser?: number | string
  /** The system's question for the microphone may hide the app for a moment. */
  private isAsking = false
  /** The page was hidden in the midst of a recording, and nobody has come back to it. */
  private hasLeftRecording = false
  private reporting?: Promise<void>
  /** Why something failed while nobody saw the page; told to whoever comes back. */
  private untold = ''

  /** What the reading tells the page. */
  private viewer = {
    look: () => this.look(),
    tell: (message: string) => {
      // The number at its end is for the toast, by which somebody may ask us.
      this.state.reason = message.replace(/ \(\d*\)$/, '')
      if (this.context.session.visible) tell(this.context, message)
      else this.untold = message
    },
    scored: (part: Part) => this.showAhead(part),
    stored: (part: Part) => this.goFurther(part),
    inherited: () => this.article && this.takeUp(),
    lost: () => {
      // Whoever looks at the page still waits for its text.
      if (!this.article && this.context.session.visible) return
      const isBroken = this.isPreparing || this.state.phase === 'recording'
      this.restart()
      if (isBroken) this.viewer.tell('录音中断了，课文已在另一个窗口打开')
    },
  }

  constructor(options: PracticeOptions, device: PracticeDevice = { storage, choices, navigate, showToast, painted }) {
    const { mode = 'read', profile = {} } = options
    const state = createPracticeState(mode)
    const text = createPracticeText(state, profile)
    this.context = { options, mode, texts: { ...practiceModes[mode], ...profile.texts }, profile, state, text, session: new PageSession(options.user), device }
    this.playback = createPlayback(this.context, () => this.reading?.paper && newestPart(this.reading.paper)?.result?.tmp_audio_url)
    this.loader = createLoader(this.context)
    this.preferences = createPreferences(this.context)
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

  /** Where the page stands. Against their look, 'read' is the text that is still to be read, and 'readed' the one that was. */
  get readStatus(): 'read' | 'reading' | 'readed' {
    const { phase } = this.state
    if (phase === 'ready') return 'read'
    return hasScore.includes(phase) ? 'readed' : 'reading'
  }

  /** The pupil would have to do something again after leaving now: read a long part, or hand in what has its score. */
  get isUnfinished(): boolean {
    const { phase, time } = this.state
    return phase === 'recording' ? isLongReading(time) : this.mayHandIn
  }

  /** Somebody waits for the text, and would take it as it is. */
  private get mayHandIn(): boolean {
    const { phase, submitScore, score } = this.state
    const paper = this.reading?.paper
    return phase === 'done' && !!paper && isWhole(paper) && isForSomebody(paper) && score >= submitScore
  }

  /** The text is on its way to whoever waits for it. */
  get isHandingIn(): boolean {
    return !!this.reading?.paper?.isOrdered
  }

  /** The device is full: what was read ends with the app. */
  get isOnlyHere(): boolean {
    const { options } = this.context
    const user = options.user()
    return !!user && options.readings.isOnlyHere(placeOf(this.context, user))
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
    this.hasLeftRecording = false
    state.visible = true
    this.identityChanged()
    this.preferences.restore()
    if (this.untold) tell(this.context, this.untold)
    this.untold = ''
    if (this.reading) await options.readings.hearOfLosses()
    if (!options.user()) return

    const isNew = !text.article
    if (isNew && !await this.loader.fetch(() => this.findReading())) return
    // The text was opened once more, above this page or in another window. Who did so while it was loading here keeps it until a tap.
    if (!isNew && !this.reading?.isShownBy(this.viewer)) await this.findReading()
    if (!this.reading?.isShownBy(this.viewer)) return
    this.takeUp()
    if (!isNew) return
    if (state.startsItself && state.phase === 'ready' && state.selected.length) session.later(() => void this.start(), CHALLENGE_DELAY)
  }

  /** The page names itself at once, before the text has come: a reading that nobody shows goes its own ways. */
  private async findReading(): Promise<void> {
    const { options, session, state, text } = this.context
    const user = options.user()!
    const token = session.captureOperation()
    const reading = await options.readings.at(placeOf(this.context, user))
    if (!session.validOperation(token)) return void reading.goOn()
    this.reading = reading
    state.reason = ''
    reading.show(this.viewer)
    if (!isHomework(this.context) || reading.paper) return
    try {
      options.refuseTwice(state.homeworkId, homeworkMember(this.context))
    }
    catch (error) {
      text.article = null
      throw error
    }
  }

  /** Goes on with what an earlier visit left, unless the text has changed since. */
  private takeUp(): void {
    const { options, session, state, text } = this.context
    const { reading } = this
    const { paper } = reading!
    const isOther = !!paper && text.sectionsOf(paper.selected).map(({ refText }) => refText).join() !== paper.texts.join()
    if (isOther) {
      void options.readings.adopt(paper)
      if (!isReadThrough(paper)) this.viewer.tell(`课文有修改，请重新${this.word}`)
      reading!.forget()
    }
    this.look()
    if (reading!.phase !== 'ready') void reading!.goOn()
    else if (state.phase === 'ready') {
      this.preferences.heedWish()
      text.divide()
    }
    this.look()
    // The phone may have locked meanwhile: who hasn't seen a score can't decide either.
    if (state.phase === 'done' && this.isLast && session.visible) this.showScore()
  }

  /** What the page has to tell of another try goes first: then the pupil asks for the score. */
  private showScore(): void {
    const { state } = this.context
    this.reading!.noteSeen()
    if (isHomework(this.context) && !state.isBrokenOff && !state.reason) state.modal = 'score'
  }

  /** Copies into the page's state what is known of the reading. */
  private look(): void {
    const { state, text, session } = this.context
    const { reading } = this
    const paper = reading?.paper
    if (!reading || !text.article) return
    if (!paper || isBlank(paper)) {
      if (state.shown !== 'ready') this.restart()
      return
    }

    // Nobody is counted in any more, also when what comes was recorded in another window.
    if (state.own) session.reset()
    const { latest, record, selected, level } = paper
    if (state.level !== level) this.preferences.holdLevel(level)
    const shown = newestPart(paper)!
    if (state.selected.join() !== selected.join() || !text.sections.length) {
      state.selected = selected
      text.divide()
    }
    // Nobody waits for the network to see the stars of a section. A text that is read in one go shows its own on the report.
    const showsScore = !latest || text.sections.length > 1
    const result = showsScore ? shown.result : undefined
    const isHeld = reading.phase === 'unscored' || reading.phase === 'unsaved'
    text.words = result?.Words ?? []
    Object.assign(state, {
      own: '',
      index: shown.index,
      time: shown.seconds,
      stars: result ? scoreStars(result.SuggestedScore) : -1,
      // While it is being scored or stored, it is too early to offer another reading.
      isBrokenOff: latest ? isHeld && !!latest.isCutOff : isBrokenOff(paper),
      score: Number(record?.score) || 0,
      remedy: latest ? undefined : remedyOf(paper),
    })
    this.enter(reading.phase, showsScore)
    if (reading.phase === 'handedIn' && session.visible) void this.openReport()
  }

  private enter(phase: ReadingPhase, showsScore: boolean): void {
    const { state, session } = this.context
    if (phase !== 'storing') state.shown = phase === 'handedIn' ? 'done' : phase
    else if (!showsScore) state.shown = 'assessing'
    else if (state.shown !== 'saving') {
      state.shown = 'storing'
      session.later(() => {
        if (state.shown === 'storing') state.shown = 'saving'
      }, SLOW)
    }
  }

  private async showAhead({ result }: Part): Promise<void> {
    const { options, state, text, device } = this.context
    if (state.homeworkId && memberOf(state)) options.track('homework_cn_assess', this.homeworkEvent(String(Math.trunc(result!.SuggestedScore))))
    if (text.sections.length > 1) await device.painted()
  }

  /** What opens by itself, for a pupil who looks and has finished. */
  private goFurther({ isCutOff }: Part): void {
    const { session, text, profile } = this.context
    if (!session.visible || !text.article || isCutOff || !isWhole(this.reading!.paper!)) return
    if (text.sections.length === 1 && !profile.manualReport && !isHomework(this.context)) void this.createReport()
    else this.showScore()
  }

  hide(): void {
    const { session, state } = this.context
    session.hide()
    this.playback.stop()
    Object.assign(state, { visible: false, modal: '', memory: false })
    // What was read so far is scored. The system's question for the microphone may hide the app for a moment: no reason to give up.
    if (state.phase === 'recording') {
      this.hasLeftRecording = true
      this.reading!.stop()
    }
    else if (this.isPreparing && !this.isAsking) this.giveUp()
  }

  /** The microphone doesn't hear yet. */
  private get isPreparing(): boolean {
    return !!this.state.own || this.state.shown === 'opening'
  }

  dispose(): void {
    this.playback.stop()
    this.context.session.dispose()
    this.reading?.leave(this.viewer, this.hasLeftRecording)
  }

  /** Nothing of one pupil's reading is left for the next. An ended session takes nobody's reading away: who signs in next decides whose it was. */
  identityChanged(): void {
    const { state, text, options } = this.context
    const userid = options.user()?.userid
    if (!userid || userid === this.lastUser) return
    const isFirst = this.lastUser === undefined
    this.lastUser = userid
    if (isFirst) return
    this.reading?.leave(this.viewer)
    this.reading = undefined
    this.preferences.forget()
    this.restart()
    state.memory = false
    // Which paragraphs the homework wants, and what was read of them, is answered for each pupil.
    Object.assign(text, { article: null, homeworkConfig: undefined })
  }

  select(order?: number): void { this.context.text.toggle(order) }
  level(level: number): void { this.preferences.chooseLevel(level) }
  font(size: number): void { this.preferences.font.choose(size) }
  play(): void { this.playback.toggle() }

  /** Gets the microphone ready, and counts the pupil in. */
  async start(): Promise<void> {
    const { session, text, state, options, mode, texts } = this.context
    if (!session.visible || !text.article || !this.reading || state.phase !== 'ready') return
    const objection = text.objection(mode)
    if (objection) return tell(this.context, objection)
    if (!options.user()) return
    // Another window had the text: first it is to be seen how far it is now.
    if (!this.reading.isShownBy(this.viewer)) return this.show()

    text.divide()
    Object.assign(state, { own: 'preparing', reason: '' })
    options.warning()
    const token = session.captureOperation()
    const isWanted = () => session.validOperation(token)
    this.isAsking = true
    try {
      await options.permission()
      if (!isWanted()) return
      if (!session.visible) return this.restart()
      if (!text.sections[0]?.refText) throw new Error(`${texts.word}内容为空，请重新选择段落`)
      this.countDown(3)
    }
    catch (error) {
      if (!isWanted()) return
      options.report(error, { article_id: text.article.id, sentence_index: 0 })
      this.restart()
      this.viewer.tell(messageOf(error, '请求失败，请重试'))
    }
    finally {
      this.isAsking = false
    }
  }

  private countDown(count: number): void {
    Object.assign(this.state, { own: 'countdown', count })
    if (count) this.context.session.later(() => this.countDown(count - 1), 1000)
    else this.record(0)
  }

  private record(index: number, isRepeated = false): void {
    const user = this.context.options.user()
    if (!user) return this.restart()
    this.playback.stop()
    this.state.reason = ''
    void this.reading!.record(describePart(this.context, user, index, isRepeated), () => beginPaper(this.context, user))
    this.look()
  }

  /** The pupil has finished the section. */
  finish(): void {
    const { state, profile, texts } = this.context
    if (state.phase !== 'recording') return
    if (state.time <= (profile.minimumFinishSeconds ?? texts.minimumFinishSeconds)) return tell(this.context, texts.tooFast)
    this.reading!.stop(true)
  }

  /** Records the next section, or the same one again. */
  next(again = false): void {
    const { state, session } = this.context
    if (state.phase !== 'done' || !session.visible || (!again && this.isLast)) return
    this.record(again ? state.index : state.index + 1, again)
  }

  /** Tries to bring on what waits for the network. */
  resume(): void {
    void this.reading?.goOn()
    this.look()
  }

  /**
   * What was read to its end waits for its score, and stays until then: nobody knows yet whether another reading would be better.
   * Only a text of one part that is handed in to nobody may be read again beside it. What broke off reaches nobody by itself.
   */
  get mustAwaitScore(): boolean {
    const paper = this.reading?.paper
    return !!paper?.latest && !paper.latest.isCutOff && (paper.texts.length > 1 || openRecipients(paper).length > 0)
  }

  /** Reads again instead of waiting for the score. */
  repeatUnscored(): void {
    const { index, phase } = this.state
    const paper = this.reading?.paper
    if (phase !== 'unscored' || !paper || this.mustAwaitScore) return
    if (!paper.latest!.isCutOff) {
      // It counts, with its own day, whatever is read after it.
      void this.context.options.readings.adopt(paper)
      return this.reset()
    }
    this.giveUp()
    if (this.state.phase === 'done') this.record(index, !!this.reading?.paper?.parts[index])
  }

  /** What was recorded last is gone. */
  private giveUp(): void {
    this.reading?.drop()
    if (this.reading && this.reading.phase !== 'ready') this.look()
    else this.restart()
  }

  /** Begins anew at the pupil's wish. False if that was a slip of the finger: what has several parts, or could be handed in, is only given up after a question. */
  async beginAnew(isSure = this.sections.length === 1 && !this.mayHandIn): Promise<boolean> {
    const { word } = this
    const isMeant = isSure || await this.context.session.ask({ title: '提示', content: `重新${word}将清空本次${word}，是否确认重新${word}？` })
    if (isMeant) this.reset()
    return isMeant
  }

  /** What was read so far is gone. */
  reset(): void {
    this.reading?.forget()
    this.state.reason = ''
    this.restart()
  }

  private restart(): void {
    this.playback.stop()
    this.context.session.reset()
    Object.assign(this.state, atStart)
    this.context.text.chooseAsked()
    this.preferences.heedWish()
  }

  /** What a share of the page says and opens. */
  share() {
    const { options, texts, profile, state, text } = this.context
    const title = `《${text.article?.title ?? ''}》在线`
    const { id, group, entrance } = state
    if (!options.profile) return { title: `${title}${texts.word} - ${texts.product}`, path: `/${texts.page}`, params: { id, group, entrance } }
    const { shareTitle, sharePath = '' } = profile
    return { title: shareTitle || `${title}朗读 - Voxbell`, path: sharePath, params: sharePath.includes('/reading/') ? { id, group } : {} }
  }

  /** Hands the text in where somebody waits for it, and opens its report. */
  async createReport(): Promise<void> {
    const { options, state, session } = this.context
    if (!session.visible || state.phase !== 'done') return
    state.modal = ''
    if (isHomework(this.context) && state.score < state.submitScore) return void (state.modal = 'score')
    // The report takes the score away.
    const event = this.homeworkEvent(state.score)
    if (await this.reading!.handIn() && isHomework(this.context)) options.track('homework_cn_score', event)
    await this.openReport()
  }

  /** It also opens for a pupil who comes back after the hand-in. Then the page is covered, but ready for a new reading. */
  private openReport(): Promise<void> {
    this.reporting ??= this.tryReport().finally(() => { this.reporting = undefined })
    return this.reporting
  }

  private async tryReport(): Promise<void> {
    const { session, profile } = this.context
    // Another pupil may have signed in during the hand-in.
    const { paper, phase } = this.reading ?? {}
    if (!session.visible || phase !== 'handedIn') return
    if (profile.handedIn) tell(this.context, profile.handedIn)
    try {
      if (!await openReport(this.context, paper!)) return
      this.preferences.dropLevel()
      this.reset()
    }
    catch (error) {
      tell(this.context, messageOf(error, '请求失败，请重试'))
    }
  }

  /** How the analytics tell homework of this kind. */
  private homeworkEvent(score: string | number) {
    const { word, page } = this.context.texts
    return { study_type: '课文', study_mode: `${word}课文`, study_score: score, source_page: page }
  }
}
