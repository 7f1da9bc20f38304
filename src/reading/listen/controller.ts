import type { ChapterItem } from '@/core/learning/chapterItem'
import { PageSession } from '@/core/page/pageSession'
import { navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import { showToast } from '@/platform/dialogs'
import type { ReaderEntry } from '@/study/lessons/article'
import type { ReadingRankRow } from '@/study/lessons/rankRow'
import { CAME_BACK } from '@/study/audio/comeback'
import { safeDecode } from '@/study/text/queryLists'
import { intoTextbook, openAction } from './actions'
import { type ListeningAction, listeningSpeeds } from './choices'
import { createChoice } from './choosing'
import { type ListeningContext, type ListeningDevice, type ListeningOptions, tell } from './context'
import { createEnding } from './ending'
import { createFollow } from './follow'
import { createListeningTime } from './listeningTime'
import { createLoader } from './loading'
import { createMaterials } from './materials'
import { createPlayback, type Playback } from './playback'
import { createPreferences } from './preferences'
import { createSleepTimer } from './sleepTimer'
import { createListeningState } from './state'
import { createListeningText } from './text'

const wholeNumber = (text = '') => Number.parseInt(text, 10) || 0

/**
 * A pupil listens to a text, and to those that follow it, while the page shows what is being read.
 * The page calls `load` once, `show` and `hide` as it appears and disappears, and `dispose` at its end.
 */
export class ListeningController {
  private context: ListeningContext
  private playback: Playback
  private loader
  private choice
  private preferences
  private materials
  private follow
  private sleepTimer
  private listeningTime
  private latestWay
  private isAlive = true

  constructor(options: ListeningOptions, device: ListeningDevice = { storage, navigate, showToast }) {
    const context = this.context = {
      options, device,
      state: createListeningState(),
      text: createListeningText(),
      session: new PageSession(options.user),
      isAlive: () => this.isAlive,
    }
    this.playback = createPlayback(context, createEnding(context, {
      again: () => this.playback.claim(),
      open: node => void this.choice.chapter(node, true),
    }))
    this.loader = createLoader(context, this.playback)
    this.choice = createChoice(context, this.playback, this.loader)
    this.preferences = createPreferences(context)
    this.materials = createMaterials(context)
    this.follow = createFollow(context, this.playback.isPlaying)
    this.sleepTimer = createSleepTimer(context, { pause: this.playback.pause, advanceLoop: this.preferences.nextLoop })
    this.listeningTime = createListeningTime(options)
    this.latestWay = context.session.latest()
  }

  get state() { return this.context.state }
  get text() { return this.context.text }

  get percent(): number {
    const { time, duration } = this.state
    return duration ? Math.min(100, time / duration * 100) : 0
  }

  /** The element that the view keeps in sight. */
  get currentItem(): string {
    const { autoFollow, outer, inner, showPy } = this.state
    return autoFollow && outer >= 0 ? `${showPy ? 'py' : 'text'}-${outer}-${inner}` : ''
  }

  load({ id, book_id, group = '', entrance = '', type = '', vacation_plan }: Record<string, string | undefined>): void {
    Object.assign(this.state, { id: wholeNumber(id), bookId: wholeNumber(book_id), group, entrance, defaultType: type, vacation: safeDecode(vacation_plan) })
    this.preferences.restore()
  }

  /** A textbook's text needn't wait for the start of the app. It sounds if the pupil asks for it, but not yet by itself. */
  async prepare(): Promise<void> {
    const { session, state, text } = this.context
    if (state.group !== 'textbook') return
    session.show()
    const view = session.capture()
    this.preferences.font.restore()
    if (!text.article) await this.loader.article()
    if (!text.article || !session.valid(view)) return
    this.appear()
    await this.loader.book()
  }

  /** Once the app has started. */
  async show(): Promise<void> {
    const { session, state, text } = this.context
    session.show()
    if (!session.visible) return
    this.preferences.font.restore()
    this.appear()
    // Where the session has ended, the login is about to cover the page: the text waits for whoever signs in.
    if (this.context.options.user()) this.playback.beginLate()
    if (this.playback.comeback.tryNow()) tell(this.context, CAME_BACK)
    if (!text.article || state.loading) await this.loader.article()
    await this.loader.book()
  }

  /** From now on the page shows what sounds. */
  private appear(): void {
    this.state.visible = true
    this.listeningTime.begin()
    this.sleepTimer.tick()
    if (this.text.article) this.playback.restore()
  }

  /** The reading, its loop and its timer go on. */
  hide(): void {
    this.context.session.hide()
    Object.assign(this.state, { visible: false, memory: false })
    this.dropPersonal()
    this.follow.hide()
    this.listeningTime.end()
  }

  dispose(): void {
    this.hide()
    this.isAlive = false
    this.context.session.dispose()
    this.sleepTimer.cancel()
    this.playback.release()
  }

  /** Another pupil signed in: the reading goes on, what was personal goes. */
  identityChanged(): void {
    this.context.session.reset()
    this.dropPersonal()
    this.listeningTime.end()
    if (this.state.visible) this.listeningTime.begin()
  }

  /** Also what a pupil may have changed by reading aloud before coming back: who reads best. */
  private dropPersonal(): void {
    Object.assign(this.text, { ranks: [], reward: null })
    Object.assign(this.state, { ranksLoaded: false, modal: '' })
  }

  pause(): void { this.playback.pause() }
  togglePlay(): void { this.playback.toggle() }
  seek(percent: number): void { this.playback.seek(percent) }
  touchStart(y: number): void { this.follow.touchStart(y) }
  touchEnd(y: number): void { this.follow.touchEnd(y) }

  loop(): void { this.preferences.nextLoop() }
  font(size: number): void { this.preferences.font.choose(size) }
  timer(index: number): void { this.sleepTimer.choose(index) }
  speed(speed: string): void {
    if (!listeningSpeeds.includes(speed)) return
    Object.assign(this.state, { speed, modal: '' })
    this.playback.speed()
  }

  selectReader(entry: ReaderEntry | ReadingRankRow): void { this.choice.reader(entry) }
  selectChapter(node: ChapterItem): Promise<void> { return this.choice.chapter(node) }
  video(): Promise<void> { return this.materials.playVideo() }
  readers(): void {
    const { state } = this
    state.modal = state.modal === 'readers' ? '' : 'readers'
    if (state.modal) void this.materials.loadRanks()
  }

  async go(action: ListeningAction): Promise<void> {
    if (!this.context.session.visible || !this.text.article) return
    const isWanted = this.latestWay()
    this.playback.pause()
    if (action === 'read' || action === 'recite') this.sleepTimer.cancel()
    if (intoTextbook.includes(action) && !this.text.book) {
      await this.loader.book()
      if (!this.text.book || !isWanted()) return
    }
    openAction(this.context, action)
  }
}
