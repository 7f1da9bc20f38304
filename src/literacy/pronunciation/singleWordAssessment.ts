/*
 * Takes one reading of a word from permission through recording and scoring to a kept recording,
 * and plays the clips around it. `start` moves the phase from idle to preparing, the runner's
 * callbacks move it to recording, `stop` to scoring, and `apply` back to idle with the score.
 * Permission, results and uploads all arrive later, so each attempt has a number and late answers
 * are dropped when it no longer matches. Clips are guarded by a counter of their own in the same
 * way. Views read everything from the shared `state`.
 */
import { shallowReactive } from 'vue'
import { messageOf } from '@/core/messageOf'
import type { UserRecord } from '@/core/session/user'
import { getNetworkType } from '@/platform/device'
import { showToast } from '@/platform/dialogs'
import type { AssessmentResult } from '@/study/speech/result'
import { AssessmentRunner, type SpeechEngineFactory } from '@/study/speech/runner'
import { toneOf, withToneMark } from '@/study/text/tones'
import type { WordItem } from '../words/wordItem'
import { diagnoseSyllable, type SyllableDiagnostic } from './diagnosis'
import { present, twoDecimals, type WordAssessmentInfo } from './wordResult'

/** The word itself, its sample in a sheet, or the pupil's own recording. */
export type ClipKind = 'word' | 'sample' | 'record'

interface Collaborators {
  /** Whether the view around it is shown. */
  active(): boolean
  word(): Pick<WordItem, 'id' | 'value' | 'py'> | null | undefined
  user(): Pick<UserRecord, 'userid'> | null
  /** Settles once the microphone may be used; rejects with a text for the pupil. */
  permission(): Promise<unknown>
  engine: SpeechEngineFactory
  /**
   * `isCurrent` lets the upload find out whether its result is still wanted.
   */
  persist(url: string, key: string, isCurrent: () => boolean): Promise<string>
  /** Tells `done` when the clip ends, fails or is stopped. */
  play(url: string, done: () => void): void
  stopAudio(): void
}

const RECORDING_LIMIT = 10_000
const POOR_NETWORKS = ['2g', '3g', 'none']

/** Has one character or word read aloud and says how it sounded. */
export class SingleWordAssessment {
  /**
   * Only the top-level fields are tracked, so `diagnostic` has to be replaced as a whole; a change
   * inside it would not reach the view.
   */
  readonly state = shallowReactive({
    phase: 'idle' as 'idle' | 'preparing' | 'recording' | 'scoring',
    /** A whole number as text; empty without one. */
    score: '',
    /** Address of the pupil's last recording. */
    audio: '',
    /** What is being played. */
    playing: '' as ClipKind | '',
    diagnostic: null as SyllableDiagnostic | null,
  })

  private alive = true
  /**
   * Raised by each `close`; work begun under an older number is outdated.
   */
  private attempt = 0
  /**
   * Raised at each start and stop of a clip, so that a late `done` can't clear the name of a newer
   * one.
   */
  private playback = 0
  private runner?: AssessmentRunner

  constructor(private parts: Collaborators) {}

  async start(): Promise<void> {
    const { state, parts } = this
    const word = parts.word()
    const userid = parts.user()?.userid
    // The word's own clip is not in this list: `close` below stops it and the recording goes
    // ahead.
    const isBusy = state.phase !== 'idle' || state.playing === 'sample' || state.playing === 'record'
    if (!this.usable || !word || !userid || isBusy) return

    // Comes before the number is read, because closing raises it; the other way round the new
    // attempt would be outdated at once.
    this.close()
    const attempt = this.attempt
    // An attempt counts only while the view is shown and neither the user nor the word has changed
    // since it began.
    const isCurrent = () => this.usable && attempt === this.attempt && parts.user()?.userid === userid && parts.word()?.id === word.id
    const fail = (message: string, duration?: number) => {
      if (!isCurrent()) return
      state.phase = 'idle'
      showToast({ title: message, duration })
    }

    state.phase = 'preparing'
    // Not awaited, so looking up the network doesn't delay the question for the microphone.
    void warnOfPoorNetwork(isCurrent)
    try {
      await parts.permission()
      // The pupil may have closed the view or moved on while the permission was being asked for.
      if (!isCurrent()) return
      this.runner = new AssessmentRunner(parts.engine, RECORDING_LIMIT, userid, 1, {
        start() {
          if (isCurrent()) state.phase = 'recording'
        },
        time() {},
        // The key is made when the result arrives, so each reading of a word gets its own time
        // stamp, as in `read/new_words/7/24605/1000.mp3`.
        result: result => isCurrent() && this.apply(result, word, `read/new_words/${userid}/${word.id}/${Date.now()}.mp3`, isCurrent),
        error: error => fail(error.message),
      })
      await this.runner.start(withToneMark(word.value, word.py), 'chapter')
    }
    catch (error) {
      // Catches a refused permission as well as a runner that can't start; the text given here is
      // the fallback for errors without a message.
      fail(messageOf(error, '录音授权失败'), 2000)
    }
  }

  /** Ends the recording; the result follows. */
  stop(): void {
    if (!this.usable || this.state.phase !== 'recording') return
    // Set before the runner is stopped, so that the phase can't overwrite what a prompt result
    // leaves behind.
    this.state.phase = 'scoring'
    this.runner?.stop()
  }

  /** Forgets the recording, also one that is still being made or scored. */
  close(): void {
    // Raised first, so that anything the runner or player still reports while being shut down is
    // already outdated.
    this.attempt++
    this.stopAudio()
    this.runner?.dispose()
    this.runner = undefined
    Object.assign(this.state, { phase: 'idle', score: '', audio: '', diagnostic: null })
  }

  dispose(): void {
    // Closes while still alive, then bars `start`, `stop` and `play` for good through `usable`.
    this.close()
    this.alive = false
  }

  /**
   * Does nothing unless the phase is idle, so no clip sounds into a recording.
   */
  play(url: string | undefined, kind: ClipKind = 'word'): void {
    const { state, parts } = this
    if (!this.usable || !url || state.phase !== 'idle') return
    this.stopAudio()
    // `stopAudio` has raised the counter once already. The first clip gets 2 and the next 4, so a
    // late `done` from clip 2 no longer matches and leaves `playing` alone.
    const playback = ++this.playback
    state.playing = kind
    parts.play(url, () => {
      if (playback === this.playback) state.playing = ''
    })
  }

  stopAudio(): void {
    this.playback++
    this.parts.stopAudio()
    this.state.playing = ''
  }

  private get usable(): boolean {
    return this.alive && this.parts.active()
  }

  /**
   * Expects a result already checked with `isCurrent`. The diagnosis is set even when no score
   * follows.
   */
  private apply(result: AssessmentResult, word: Pick<WordItem, 'value' | 'py'>, key: string, isCurrent: () => boolean): void {
    const { state, parts } = this
    const info = wordAssessment(result, word)
    state.phase = 'idle'
    state.diagnostic = diagnoseSyllable(info)
    // A score of 0 is refused unless the diagnosis rests on the audio alone; then the 0 is shown
    // together with its tip.
    if (info.overall <= 0 && !state.diagnostic.audioOnly) return showToast({ title: '请认真朗读哦' })

    state.score = String(Math.round(info.overall))
    // The service's address is used at once, so the recording can be played while the upload runs,
    // and stays if that fails.
    state.audio = info.audioUrl
    if (!info.audioUrl) return
    parts.persist(info.audioUrl, key, isCurrent).then((address) => {
      // Checked again because the word may have changed during the upload.
      if (address && isCurrent()) state.audio = address
    }, () => {
      // The service keeps the recording long enough to listen to it now.
    })
  }
}

async function warnOfPoorNetwork(isCurrent: () => boolean): Promise<void> {
  const { networkType } = await getNetworkType()
  // The check for the attempt comes after the wait, so a warning doesn't appear over another word.
  if (POOR_NETWORKS.includes(networkType) && isCurrent()) showToast({ title: '当前网络状况不佳，可能会影响朗读得分', duration: 2000 })
}

/**
 * Fills gaps in the result from its first word and then from the word asked for. `overall` falls
 * back with `||`, so a total of 0 gives way to the first word's score, say 62.5. `phn` uses `??`,
 * so a 0 there stands.
 */
function wordAssessment(result: AssessmentResult, { value, py }: Pick<WordItem, 'value' | 'py'>): WordAssessmentInfo {
  const first = result.Words[0]
  return {
    taskId: result.TaskId ?? '',
    readText: first?.ReadText || result.readtext || value,
    overall: twoDecimals(result.SuggestedScore || first?.SuggestedScore),
    phn: twoDecimals(first?.PronAccuracy ?? result.PronAccuracy),
    toneScore: twoDecimals(first?.toneScore),
    pinyin: first?.pinyin || py || '',
    refText: value,
    audioUrl: result.tmp_audio_url,
    ...present({
      toneRef: first?.toneRef ?? (py ? toneOf(py) : undefined),
      toneSoundLike: first?.toneSoundLike,
      toneConfidence: first?.toneConfidence,
      type: first?.type,
      rawPinyin: first?.rawPinyin,
      phonemes: first?.phonemes,
      audioInfo: first?.audioInfo,
    }),
  }
}
