import type { CallPath } from '@/core/api/client'
import { isRefusal, lostIn } from '@/core/api/errors'
import { messageOf } from '@/core/messageOf'
import type { UserRecord } from '@/core/session/user'
import { withinTime } from '@/platform/timeLimit'
import { homeworkPlace } from '../drafts/draft'
import { noteDate } from '../drafts/homeworkDates'
import { fill, nobody, type Outbox, type WaitingPage } from '../outbox/outbox'
import { ANSWER_CHALLENGE, HAND_IN_HOMEWORK } from '../outbox/paths'
import type { SpeechEngineFactory } from '../speech/runner'
import { addScores, type FollowUp, isBlank, isBrokenOff, isForSomebody, isPending, isTooWeak, isWhole, judge, newestPart, openRecipients, outdoes, type Paper, type Part, remedyOf } from './paper'
import { Scoring } from './scoring'
import { summarise } from './summary'

/** The page that shows a reading. While there is one, it decides what a pupil would decide. */
export interface Viewer {
  /** Something has changed. */
  look(): void
  /** Why something came to nothing. */
  tell(message: string): void
  /** A part has been stored, or has outdone another try. */
  stored?(part: Part): void
  /** The score of a part is there, and its call is about to be made. Resolves once the pupil sees it. */
  scored?(part: Part): Promise<void>
  /** Another window goes on with the reading. */
  lost?(): void
  /** What comes from another window may be of a text that has made room for this one. */
  inherited?(): void
}

export interface ReadingTools {
  user(): Pick<UserRecord, 'userid'> | null
  engine: SpeechEngineFactory
  outbox: Pick<Outbox, 'send'>
  /** Copies a sound of the speech service to its place among our own files. */
  copySound(address: string, path: string, isWanted: () => boolean): Promise<unknown>
  /** A text gets no score, and its pupil has left it to itself. */
  unscored(title: string, reason: string): void
  report(error: unknown, details: Record<string, unknown>): void
  warn(status: string | number, message: string): void
}

/** Where a reading is written down. */
export interface ReadingShelf {
  /** What an earlier page, or an earlier start of the app, has left. */
  paper?: Paper
  /** As it is now; nothing once it is over. */
  keep(paper: Paper | undefined): void
  /** Nobody looks at the reading, and it has done all that it could. */
  rested(reading: Reading): void
}

/** How far a reading is. The steps from the microphone to the score are those of the part under way. */
export type ReadingPhase = Scoring['step']
  /** Nothing of it was read yet. */
  | 'ready'
  /** A part has its score, or somebody is to get the text, and that is on its way to the server; */
  | 'storing'
  /** the server couldn't be reached, and the outbox goes on trying. */
  | 'unsaved'
  /** What was read is stored. Whether that is all of the text, `isWhole` tells. */
  | 'done'
  /** Everybody has it who waited for it, and its report may open. */
  | 'handedIn'

/** A weak line holds nothing up: the part is stored all the same, and the server completes the copy. */
const LONGEST_COPYING = 3000

/**
 * One text that a pupil reads or recites, part by part. It brings itself to its end: a page only shows it and gives it orders,
 * and may come and go meanwhile. What isn't in the server's hands is written down, so that the app may end at any moment, too.
 */
export class Reading {
  paper?: Paper
  private viewer?: Viewer
  private scoring?: Scoring
  private step?: Promise<void>
  /** Sends at once what waits for the network. */
  private sendAgain?: () => void

  constructor(private tools: ReadingTools, private shelf: ReadingShelf) {
    this.paper = shelf.paper
    // The app was closed while a part was being read.
    const { latest } = this.paper ?? {}
    if (latest && !latest.recording && !latest.result) this.paper!.latest = undefined
  }

  /** Follows from what is known; nobody sets it. */
  get phase(): ReadingPhase {
    const { paper } = this
    if (!paper || isBlank(paper)) return 'ready'
    if (paper.latest && !paper.latest.result) return this.scoring?.step ?? 'unscored'
    if (paper.latest || this.isHandingIn) return this.sendAgain ? 'unsaved' : 'storing'
    return paper.isOrdered ? 'handedIn' : 'done'
  }

  /** Nobody looks at it, and nothing is left that it could do by itself. */
  get isIdle(): boolean {
    return !this.viewer && !this.step && !this.paper?.latest
  }

  // What the page orders.

  /** Begins with what a full device hasn't written down. */
  takeOver(paper: Paper): void {
    if (this.paper) return
    this.paper = paper
    this.write()
  }

  /** From now on the page decides. The same text may have been opened above itself: then another page did so before. */
  show(viewer: Viewer): void {
    if (this.viewer && !this.isShownBy(viewer)) this.dropRecording()
    this.viewer = viewer
  }

  isShownBy(viewer: Viewer): boolean {
    return this.viewer === viewer
  }

  /** The pupil has left. What was being recorded until then is given up, everything else comes to its end. */
  leave(viewer: Viewer, hasLeftRecording = false): void {
    if (!this.isShownBy(viewer)) return
    this.viewer = undefined
    // If a locked phone had ended it before, its pupil may still want it to count.
    this.dropRecording(!hasLeftRecording && !!this.paper?.latest && isForSomebody(this.paper))
    this.settle()
    void this.goOn()
  }

  /** Another window has taken it, and goes on from what is written down. What is being recorded follows as soon as its sound is there. */
  letGo(): void {
    const { viewer, scoring, paper } = this
    // The page goes first, or it would show that its recording is being scored.
    this.viewer = undefined
    this.stop()
    if (scoring?.step !== 'assessing' || paper!.latest!.recording) scoring?.end()
    this.paper = this.scoring = this.sendAgain = undefined
    viewer?.lost?.()
  }

  /** What another window was still recording when it lost the reading. It counts if the reading stands where it stood then, however late it comes. */
  inherit(paper: Paper): void {
    const { latest } = paper
    const isTaken = this.phase !== 'ready' && this.phase !== 'done'
    if (isTaken || !latest?.recording && !latest?.result || keysOf(paper) !== keysOf(this.paper)) return
    this.paper = paper
    this.write()
    this.viewer?.inherited?.()
    void this.goOn()
  }

  /** Its reader has left before the end of the part. */
  private dropRecording(keepsCutOff = false): void {
    const { latest } = this.paper ?? {}
    if (latest && !latest.result && (latest.isCutOff && !keepsCutOff || !latest.recording && this.scoring?.step !== 'assessing')) this.drop()
  }

  /** Records a part. The first one begins the reading. */
  async record(part: Part, begin: () => Paper): Promise<void> {
    if (!this.paper || isBlank(this.paper)) {
      // The same text goes on in its record, of which a first part that broke off is to be read again. Each level has its own rank.
      const before = this.paper
      this.paper = begin()
      if (before?.texts.join() === this.paper.texts.join() && before.level === this.paper.level) this.paper.record = before.record
    }
    this.accept(part)
    this.paper.latest = part
    await this.beginScoring(part, scoring => scoring.record())
  }

  /**
   * Whoever begins the next part has decided that the one before it may stay, though it broke off. So may a better try of that.
   * Only what keeps homework below its mark is still to be read again if the next part isn't read to its end.
   */
  private accept(next: Part): void {
    const paper = this.paper!
    const last = paper.parts.at(-1)
    if (last?.index === next.index) next.isAccepted = last.isAccepted
    else if (last && isBrokenOff(paper) && !remedyOf(paper)) {
      last.isAccepted = true
      // Without the next part: with it, a half-read text would be kept as long as one that waits for its score.
      this.shelf.keep({ ...paper })
    }
  }

  /** What was read so far is scored. */
  stop(isFinished = false): void {
    if (this.phase === 'recording') this.scoring!.stop(isFinished)
  }

  /** Gives up the part under way. What was stored before stays. */
  drop(): void {
    this.endScoring()
    const { paper } = this
    if (!paper?.latest) return
    paper.latest = undefined
    if (isBlank(paper) && !paper.record) this.paper = undefined
    this.write()
  }

  /** Forgets everything: the pupil begins anew, or has got the report. */
  forget(): void {
    this.endScoring()
    this.sendAgain = undefined
    if (!this.paper) return
    this.paper = undefined
    this.write()
  }

  /** The pupil sees the score of the finished text. */
  noteSeen(): void {
    if (!this.paper || this.paper.isSeen || !isWhole(this.paper)) return
    this.paper.isSeen = true
    this.write()
  }

  /** The pupil wants it to count, whatever it holds. True once everybody has it who waits for it, false if it was refused. */
  async handIn(): Promise<boolean> {
    const { paper } = this
    if (!paper || this.phase !== 'done') return false
    paper.isOrdered = true
    this.write()
    await this.goOn()
    return !openRecipients(paper).length
  }

  /** What waits for the network is tried again at once; otherwise the reading takes its next step. Whoever calls it too often does no harm. */
  goOn(): Promise<void> {
    this.sendAgain?.()
    const { latest } = this.paper ?? {}
    if (latest?.recording) this.score(latest)
    this.step ??= this.advance().finally(() => {
      this.step = undefined
      this.viewer?.look()
      if (this.isIdle) this.shelf.rested(this)
    })
    return this.step
  }

  // From the sound to the score.

  private async beginScoring(part: Part, begin: (scoring: Scoring) => Promise<void>): Promise<void> {
    const { paper } = this
    const isWanted = () => this.scoring === scoring && this.paper === paper && paper?.latest === part
    const scoring: Scoring = new Scoring(part, paper!.userid, this.tools.engine, {
      changed: () => {
        if (!isWanted()) return
        if (scoring.step === 'unscored') noteWaiting(paper!)
        this.viewer?.look()
      },
      recorded: (recording) => {
        part.recording = recording
        this.shelf.keep(paper)
        if (!isWanted()) scoring.end()
      },
      scored: (heard) => {
        if (!isWanted()) return
        const before = paper!.parts[part.index]
        try {
          part.result = judge(part, heard)
        }
        catch (error) {
          // Whoever was called away didn't read too softly.
          return before && part.isCutOff ? this.keepBefore(before, part) : this.fail(error)
        }
        if (before && !outdoes(part, before)) return this.keepBefore(before, part)
        part.recording = undefined
        this.endScoring()
        this.viewer?.look()
        void this.goOn()
      },
      failed: error => isWanted() ? this.fail(error) : scoring.end(),
      warning: this.tools.warn,
    })
    this.scoring = scoring
    try {
      await begin(scoring)
    }
    catch (error) {
      if (isWanted()) this.fail(error)
    }
  }

  /** What is scored in another pupil's session is lost for its own, and without a session the login page would open, whatever is being done. */
  private score(part: Part): void {
    const isOurs = this.tools.user()?.userid === this.paper!.userid
    if (!isOurs && !this.viewer) this.endScoring()
    else if (this.scoring) this.scoring.again()
    else if (isOurs) {
      noteWaiting(this.paper!)
      void this.beginScoring(part, scoring => scoring.takeUp(part.recording!))
    }
  }

  private endScoring(): void {
    const { scoring } = this
    this.scoring = undefined
    scoring?.end()
  }

  /** The other try of the same part was better: this one is never sent. */
  private keepBefore(before: Part, { isCutOff }: Part): void {
    // Whoever has read it to its end, and left, thinks that the text is on its way.
    if (!isCutOff) this.paper!.isSeen = false
    this.drop()
    this.viewer?.tell(isCutOff ? '录音中断了，原来的成绩还在' : '这次没有上次好，原来的成绩还在')
    this.viewer?.look()
    this.viewer?.stored?.(before)
    void this.goOn()
  }

  private fail(error: unknown): void {
    const { title = '课文', latest } = this.paper!
    const reason = messageOf(error, '请求失败，请重试')
    // The parts before it can't be read on.
    if (lostIn(error)) this.forget()
    else this.drop()
    this.viewer?.tell(reason)
    this.viewer?.look()
    this.tools.report(error, { article_id: latest!.articleId, sentence_index: latest!.index })
    // What the server refuses is told by the outbox.
    if (!this.viewer && !isRefusal(error)) this.tools.unscored(title, reason)
  }

  // From the score to the end.

  private async advance(): Promise<void> {
    for (let { paper } = this; paper; { paper } = this) {
      if (paper.latest && !paper.latest.result) return
      if (paper.latest) {
        await this.store(paper, paper.latest)
        continue
      }
      if (isWhole(paper)) {
        if (!isTooWeak(paper)) noteHomework(paper)
        this.followUp(paper)
      }
      if (!this.isHandingIn) return this.settle()
      await this.deliver(paper)
    }
  }

  private async store(paper: Paper, part: Part): Promise<void> {
    const isWanted = () => this.paper === paper && paper.latest === part
    try {
      await this.viewer?.scored?.(part)
      if (isWanted() && part.copiesSound) await this.copySound(part, isWanted)
      if (!isWanted()) return
      if (part.store) {
        const { path, errand } = part.store
        const storing = this.send(part, path, addScores(part, paper.record?.record_id), errand && { score: part.result!.SuggestedScore, ...errand })
        // Writing a long reading down takes a cheap phone 20 ms, in which the call is on its way already.
        this.write()
        const stored = await storing
        if (!isWanted()) return
        if (!stored?.record_id) throw new Error(part.objections.unstored)
        paper.record = stored
      }
    }
    catch (error) {
      if (isWanted()) this.fail(error)
      return
    }
    paper.latest = undefined
    paper.parts[part.index] = part
    if (!part.isCutOff) this.acceptAll(paper.parts.slice(0, part.index))
    if (!part.store) paper.record = summarise(paper.parts)
    for (const call of part.listeners) this.entrust(part, call)
    // The record has changed, so whoever got it must get it again.
    Object.assign(paper, { answers: {}, isOrdered: false, isSeen: false })
    this.write()
    this.viewer?.look()
    this.viewer?.stored?.(part)
  }

  /** Whoever has read the next part to its end keeps those before it. Only the last of them is still looked at. */
  private acceptAll(parts: Part[]): void {
    for (const part of parts) {
      part.isAccepted = true
      if (part.store && part !== parts.at(-1)) part.result = undefined
    }
  }

  /** A sound that can't be copied, or is gone, costs nobody the score. */
  private async copySound({ result, audioPath }: Part, isWanted: () => boolean): Promise<void> {
    await withinTime(LONGEST_COPYING, this.tools.copySound(result!.tmp_audio_url, audioPath, isWanted)).catch(() => {})
  }

  /** A last part that broke off needs a tap before the text counts as finished. */
  private followUp(paper: Paper): void {
    if (paper.isFollowed || isBrokenOff(paper) && !paper.isOrdered) return
    const last = paper.parts.at(-1)!
    const isAllHeard = !paper.parts.some(({ isCutOff }) => isCutOff)
    for (const call of last.followUps) if (isAllHeard || !call.needsWhole) this.entrust(last, call)
    paper.isFollowed = true
    this.write()
  }

  /** Somebody waits for the reading, and may have it now. */
  private get isHandingIn(): boolean {
    const { paper } = this
    if (!paper || paper.latest || !isWhole(paper)) return false
    const open = openRecipients(paper)
    if (!open.length || paper.isOrdered) return open.length > 0
    return !this.viewer && !paper.isSeen && !isBrokenOff(paper) && !open.some(({ needsTap }) => needsTap)
  }

  private async deliver(paper: Paper): Promise<void> {
    const last = paper.parts.at(-1)!
    const [recipient] = openRecipients(paper)
    const { path, handIns = [] } = recipient!
    // Whoever comes back finds it on its way.
    paper.isOrdered = true
    this.write()
    this.viewer?.look()
    try {
      const answer: object | null = await this.send(last, path, fill(recipient!, paper.record))
      if (this.paper !== paper) return
      // There would be nothing to open.
      if (path === ANSWER_CHALLENGE && !(answer as { pk_id?: unknown } | null)?.pk_id) throw new Error('对决报告生成失败，请重试')
      for (const next of handIns) this.entrust(last, next, { ...answer, ...paper.record })
      Object.assign(paper.answers, { [path]: answer ?? null })
      this.write()
    }
    catch (error) {
      if (this.paper !== paper) return
      const { viewer } = this
      if (lostIn(error) || !viewer && !isTooWeak(paper)) this.forget()
      else {
        // From now on only a tap hands it in. A pupil who isn't here was told by the outbox.
        Object.assign(paper, { isOrdered: false, isSeen: true })
        this.write()
      }
      viewer?.tell(messageOf(error, '请求失败，请重试'))
    }
  }

  /** Whose call it is, and what for: the outbox may still have it when the reading is gone. */
  private originOf({ key, at }: Part, path: CallPath) {
    const { userid, title } = this.paper!
    return { key: `${key} ${path}`, at, userid, title }
  }

  private async send<Path extends CallPath>(part: Part, path: Path, body: object, errand?: unknown) {
    const page: WaitingPage = {
      held: (retry) => {
        this.sendAgain = () => {
          this.sendAgain = undefined
          retry()
        }
        this.viewer?.look()
      },
      isPageGone: () => !this.viewer,
    }
    try {
      return await this.tools.outbox.send(path, body, { errand, page, ...this.originOf(part, path) })
    }
    finally {
      this.sendAgain = undefined
    }
  }

  /** Nobody here waits for the answer. From now on the outbox has the call in hand, also after another start. */
  private entrust(part: Part, call: FollowUp, record = this.paper!.record): void {
    const { path, isForSomebody } = call
    this.tools.outbox.send(path, fill(call, record), { page: isForSomebody && nobody, ...this.originOf(part, path) })
      .catch(error => this.tools.report(error, { path }))
  }

  /**
   * What stays when nobody looks any more. If somebody waits for the text, and would take it as it is, its pupil decides, however late.
   * Otherwise a last part that broke off, or was too weak, is to be read again, and what was seen is done.
   */
  private settle(): void {
    const { paper } = this
    if (!paper || this.viewer || paper.latest) return
    // Nobody can read on there, or tap for it.
    if (paper.isFormer) return this.forget()
    const isAwaited = isPending(paper)
    if (isAwaited && (paper.isOrdered || !isTooWeak(paper))) return
    const isDecided = isWhole(paper) && (paper.isOrdered || paper.isSeen)
    if (isBrokenOff(paper) && !paper.isOrdered || isDecided && isAwaited && remedyOf(paper) === 'part') {
      do paper.parts.pop()
      while (isBrokenOff(paper))
      this.write()
    }
    else if (isDecided) this.forget()
  }

  write(): void {
    this.shelf.keep(this.paper)
  }
}

/** Whoever has to wait for a score can't know that the text should be read better before the deadline. */
function noteWaiting(paper: Paper): void {
  if (!paper.latest!.isCutOff) noteHomework(paper)
}

/** A text counts from when it was read, though its pupil may read it once more, or tap only days later. */
function noteHomework(paper: Paper): void {
  for (const { path, body } of openRecipients(paper)) {
    if (path === HAND_IN_HOMEWORK) noteDate(homeworkPlace(paper.userid, body.homework_id, body.memberid), newestPart(paper)!.at)
  }
}

const keysOf = (paper?: Paper) => paper?.parts.map(({ key }) => key).join() ?? ''
