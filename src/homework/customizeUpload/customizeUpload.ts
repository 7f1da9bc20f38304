/*
 * Gathers the answer to a task. Picked files are checked, get an id and a key, join `media` and
 * are then kept and sent through the upload model, which holds the pictures itself. A recording
 * goes from permission through the recorder to `keepRecording`; meanwhile its pieces go to
 * `voice`, from which a broken one is rescued. Late callbacks are told apart by `attempt` and by
 * the check that `model.begin` returns, and aborting `question` withdraws a dialog whose subject
 * has ended.
 */
import { shallowReactive, shallowRef } from 'vue'
import { messageOf } from '@/core/messageOf'
import { today } from '@/core/page/calendar'
import type { PageModel } from '@/core/page/usePage'
import { removeFile } from '@/platform/files'
import { LARGEST_VIDEO, nativeFileMessage, type PickedFile } from '@/study/attachments/nativeFileBridge'
import { keepRest } from '@/study/drafts/draft'
import { isLongReading } from '@/study/leaving/practiceExitGuard'
import { createSounds } from '../attachments/sounds'
import { entriesOf, type Entry } from '../customizeDetail/content'
import { createHomeworkUploadModel, type HomeworkUploadParts } from '../upload/homeworkUpload'
import { createUploadList } from '../upload/uploadList'
import type { CustomizeMediaRuntime } from './mediaRuntime'
import { customizeObjectKey, endingOf, sectionsOf, type UploadedMediaItem } from './pieces'
import { RunningVoice } from './runningVoice'

interface Parts extends Pick<HomeworkUploadParts, 'user' | 'submit' | 'rejoin' | 'standing'> { runtime: CustomizeMediaRuntime }

const MOST_PICTURES = 25
const MOST_FILES = 5
/** Seconds. */
const LONGEST_RECORDING = 600
/** Milliseconds. */
const LONGEST_START = 5000
const films = ['mp4', 'mov']
const INTERRUPTED = '录音已中断，已保留前面的内容'
const documents = ['docx', 'doc', 'xlsx', 'xls', 'pdf', 'mp3']

/**
 * 1572864 bytes become `1.5M`.
 */
const megabytes = (bytes: number) => `${(bytes / 1024 / 1024).toFixed(1)}M`

/** A pupil's work for a free task: pictures, recordings, films and files, each sent as soon as it is there and all handed in once. */
export function createCustomizeUploadModel({ runtime, ...parts }: Parts) {
  const media = createUploadList<UploadedMediaItem>({ folder: 'media/', idOf: ({ id }) => id, failure: '上传失败' })
  /** What the teacher allows. */
  const menu = shallowRef(entriesOf(0))
  /** For recording. */
  const panel = shallowReactive({
    /** It is open. */
    popup: false,
    preparing: false,
    recording: false,
    /** Seconds. */
    recordDuration: 0,
  })
  // The callbacks use `voice` and `sounds`, which are declared further down, so they must not run
  // while the model is being built.
  const model = createHomeworkUploadModel({
    ...parts,
    imageLimit: MOST_PICTURES,
    noRoom: `最多${MOST_PICTURES}张图片`,
    key: customizeObjectKey,
    runtime: { choose: runtime.images, preview: runtime.preview },
    content: {
      list: media,
      // Waiting for permission or for the recorder to start counts too, not just the running
      // sound.
      isRecording: () => panel.preparing || panel.recording,
      async opened(place) {
        // Versions until December 2026 named a file only when it was sent.
        for (const piece of media.items) piece.key ??= model.keyFor('', piece.ext)
        // `rescueVoice` reads this variable, so it has to be set first.
        voice = new RunningVoice(place)
        if (await rescueVoice()) tell(INTERRUPTED)
      },
      sections: sectionsOf,
      reset() {
        // The recorder is cancelled while `voice` still exists, and its late callbacks become
        // outdated.
        stopRecording()
        sounds.destroy()
        voice = undefined
        panel.popup = false
      },
    },
  })
  const { state, tell, mayChange } = model
  const sounds = createSounds({ isHeard: () => state.visible, failed: () => tell('音频播放失败，请重试'), createPlayer: runtime.audio })
  let voice: RunningVoice | undefined
  /** Later pieces have higher ones, also after a reload. */
  let lastId = 0
  let recorder: ReturnType<typeof runtime.recorder> | undefined
  /** Every recording that is begun or given up ends those before it. */
  let attempt = 0
  /** Ends with what is asked about: the recording, or this showing of the page. */
  let question = new AbortController()
  let startTimer: ReturnType<typeof setTimeout> | undefined
  let clock: ReturnType<typeof setInterval> | undefined

  const isOffered = (entry: Entry) => mayChange() && menu.value.includes(entry)

  function stopClocks(): void {
    clearTimeout(startTimer)
    clearInterval(clock)
    // An open question about discarding loses its subject when the recording ends.
    question.abort()
  }

  /** Gives up a recording that runs or is about to. */
  function stopRecording(): void {
    // Raised before `cancel`, so that whatever the recorder still reports belongs to an old
    // attempt: a late file is removed and a late fault ignored.
    attempt++
    stopClocks()
    recorder?.cancel()
    Object.assign(panel, { preparing: false, recording: false })
  }

  function add(...pieces: Omit<UploadedMediaItem, 'id' | 'key' | 'url'>[]): UploadedMediaItem[] {
    return media.add(pieces.map((piece) => {
      // Several pieces may be added within one millisecond: at 1000 the first gets 1000, the next
      // max(1000, 1001) = 1001. The order also holds when the clock is set back while the page is
      // open.
      lastId = Math.max(Date.now(), lastId + 1)
      return { ...piece, url: '', id: `piece-${lastId}`, key: model.keyFor(piece.tempPath!, piece.ext) }
    }))
  }

  /** The second film of a day is called 视频2. */
  function nameOf(label: string, type: UploadedMediaItem['type'], ending: string): string {
    // Counts what is listed now: with no film the name is 视频_20260701.mov, with one it is
    // 视频2_20260701.mov. A picked mp3 has the type `voice` and counts among the recordings.
    const others = media.items.filter(piece => piece.type === type).length
    return `${label}${others ? others + 1 : ''}_${today().replaceAll('-', '')}.${ending}`
  }

  const fromFile = ({ path, name, size }: PickedFile, piece: Pick<UploadedMediaItem, 'type' | 'source' | 'name'>) =>
    ({ ...piece, ext: endingOf(name || path), size: megabytes(size), duration: 0, tempPath: path })

  /** What a child has filmed for minutes is listed and kept before it is sent, and stays when that fails. */
  const takeIn = (pieces: UploadedMediaItem[]) => model.takeIn(media, pieces)

  async function sendFilm(film?: PickedFile): Promise<void> {
    if (!film) return
    const ending = endingOf(film.name || film.path)
    // Both checks come before `add`, so a refused film is neither listed nor sent.
    if (!films.includes(ending)) return tell('仅支持mp4/mov格式')
    if (film.size > LARGEST_VIDEO) return tell('视频超过200M限制')
    await takeIn(add(fromFile(film, { type: 'video', source: 'video', name: nameOf('视频', 'video', ending) })))
  }

  async function sendDocuments(files: PickedFile[]): Promise<void> {
    if (!files.length) return
    // Counted again after the picker has closed, and before `add` changes the number.
    const room = roomForFiles()
    const fitting = files.filter(({ name }) => documents.includes(endingOf(name)))
    const taken = fitting.slice(0, room)
    // Files left out are given back here, as just those taken are passed on.
    for (const file of files) if (!taken.includes(file)) removeFile(file.path)
    if (!taken.length) return tell('仅支持doc/xls/pdf/mp3格式')
    // With room for 1 and five files of which one is a txt, 4 fit and 1 is taken: 3 are too many
    // and 1 is unfit.
    const [tooMany, unfit] = [fitting.length - taken.length, files.length - fitting.length]
    runtime.tellLeftOut(tooMany && `只能再放${room}份，有${tooMany}份没有加入`, unfit && `有${unfit}份文件没有加入，仅支持doc/xls/pdf/mp3格式`)
    // An mp3 becomes a `voice`, so it can be played in the list, yet its source still counts it
    // among the files.
    await takeIn(add(...taken.map(file => fromFile(file, { type: endingOf(file.name) === 'mp3' ? 'voice' : 'file', source: 'message', name: file.name }))))
  }

  // Films and recordings take none of these places, as their source is not `message`.
  const roomForFiles = () => MOST_FILES - media.items.filter(({ source }) => source === 'message').length

  /** Lists a recording. Its pieces make room for it as a whole, which a full device takes in only then. */
  function addVoice(tempPath: string, duration: number) {
    const pieces = add({ type: 'voice', source: 'record', name: nameOf('录音', 'voice', 'mp3'), ext: 'mp3', size: '', duration, tempPath })
    // The pieces go after the attempt to keep the whole, not before it. `keepRest` then follows
    // when their space is free.
    return { pieces, keeping: media.keep(pieces).then(() => voice?.drop()).then(keepRest) }
  }

  /** Lists what the device has of a recording that never ended. */
  async function rescueVoice(): Promise<boolean> {
    // Reading the pieces takes time, and the list may have been replaced by then.
    const isCurrent = model.begin()
    const found = await voice?.found()
    if (!found || !isCurrent()) return false
    addVoice(found.tempPath, found.duration)
    return true
  }

  function keepRecording(tempPath: string): void {
    // The last tick counts, so 5.9 seconds are 5. A late tick can show more than the limit, hence
    // the cap.
    const duration = Math.min(LONGEST_RECORDING, panel.recordDuration)
    stopClocks()
    Object.assign(panel, { preparing: false, recording: false, popup: false })
    if (duration < 1) {
      // Nothing lists this file, so it is removed here.
      removeFile(tempPath)
      return tell('录音时间太短')
    }
    const { pieces, keeping } = addVoice(tempPath, duration)
    void model.takeIn(media, pieces, keeping)
  }

  function startRecorder(isCurrent: () => boolean): void {
    const fail = (message: string) => {
      if (!isCurrent()) return
      stopRecording()
      tell(message)
    }
    // Set before `start`, because the recorder may answer at once and `start` below has to find
    // the timer to clear it.
    startTimer = setTimeout(() => fail('录音启动失败，请重试'), LONGEST_START)
    recorder ??= runtime.recorder()
    recorder.start({
      start() {
        // A start reported after the deadline or after giving up must not set the clock going.
        if (!isCurrent()) return
        clearTimeout(startTimer)
        // It may run over the deadline.
        model.noteBeginning()
        Object.assign(panel, { preparing: false, recording: true, recordDuration: 0 })
        // The time is measured rather than ticks counted, so a delayed tick still gives the right
        // second: 3250 ms are 3.
        const began = performance.now()
        clock = setInterval(() => {
          panel.recordDuration = Math.floor((performance.now() - began) / 1000)
          // Goes the same way as the pupil's own stop, so the sound is kept.
          if (panel.recordDuration >= LONGEST_RECORDING) actions.stopRecord()
        }, 1000)
      },
      stop({ tempFilePath }) {
        // A file of an attempt that was given up would otherwise be left lying, since nothing
        // lists it.
        if (isCurrent()) keepRecording(tempFilePath)
        else removeFile(tempFilePath)
      },
      async error() {
        if (!isCurrent()) return
        // No file comes after a fault. The attempt is ended first, then the pieces decide which
        // message is shown.
        stopRecording()
        tell(await rescueVoice() ? INTERRUPTED : '录音失败，请重试')
      },
      // The seconds go along with the sound, so that a rescued recording has a duration.
      piece: sound => voice?.add(sound, panel.recordDuration),
    })
  }

  const actions = {
    model,
    state,
    media,
    panel,
    menu,
    sounds,

    load(query: Record<string, string>): void {
      model.load(query)
      menu.value = entriesOf(query.submit_format)
    },
    show: () => model.show(),
    /** A phone that locks ends a recording, and what was read until then is kept. */
    hide(): void {
      // Read first, as `stopRecord` may clear the flag before it returns.
      const wasRecording = panel.recording
      actions.stopRecord()
      // The question for permission may itself hide the app. The panel stays open then, since
      // `startRecord` still needs it afterwards.
      if (!panel.preparing) panel.popup = false
      sounds.stop()
      question.abort()
      model.hide()
      if (wasRecording) tell(INTERRUPTED)
    },
    // A getter, so that the value is read from the model at the time of asking and not copied
    // once.
    get outlivesSession() { return model.outlivesSession },
    forget: () => model.forget(),
    dispose(): void {
      stopRecording()
      model.dispose()
      recorder = undefined
    },

    async images(): Promise<void> {
      if (isOffered('image')) await model.choose()
    },

    async pick(kind: 'video' | 'file'): Promise<void> {
      if (!isOffered(kind)) return
      // Asked before the picker opens, so nobody chooses files in vain.
      if (kind === 'file' && roomForFiles() <= 0) return tell(`最多${MOST_FILES}份文件`)
      const isCurrent = model.begin()
      const failureOf = (error: unknown) => nativeFileMessage((error as { code?: string }).code) ?? '上传失败'
      if (kind === 'video') await sendFilm(await model.selectFiles(() => runtime.video(isCurrent), failureOf))
      else await sendDocuments(await model.selectFiles(() => runtime.files(roomForFiles(), isCurrent), failureOf) ?? [])
    },

    openRecord(): void {
      if (!isOffered('record')) return
      sounds.stop()
      Object.assign(panel, { popup: true, recordDuration: 0 })
    },
    closeRecord(): void {
      // A running recording is not ended by closing the panel; that takes `stopRecord` or
      // `cancelRecord`.
      if (!panel.recording) actions.cancelRecord()
    },
    isRecordingLong: (): boolean => panel.recording && isLongReading(panel.recordDuration),
    async cancelRecord(): Promise<void> {
      if (actions.isRecordingLong()) {
        // An aborted controller stays aborted, so each question needs a new one.
        question = new AbortController()
        if (!await runtime.confirm('discard', question.signal)) return
      }
      stopRecording()
      // Otherwise the next visit would rescue what was just given up.
      voice?.drop()
      panel.popup = false
    },
    async startRecord(): Promise<void> {
      if (!isOffered('record') || !panel.popup) return
      const isSameList = model.begin()
      const mine = ++attempt
      // Outdated when the list has changed or when another recording was begun or given up.
      const isCurrent = () => isSameList() && mine === attempt
      panel.preparing = true
      try {
        // The system's own question may hide the app for a moment.
        await runtime.permission(() => isCurrent() && panel.popup)
        if (!isCurrent()) return
        // Permission may arrive while the page is hidden. Recording does not begin then, and
        // `stopRecording` clears `preparing`.
        if (state.visible) startRecorder(isCurrent)
        else stopRecording()
      }
      catch (error) {
        if (!isCurrent()) return
        stopRecording()
        tell(messageOf(error, '录音授权失败'))
      }
    },
    stopRecord(): void {
      if (!panel.recording) return
      // Unlike `stopRecording`, this leaves `attempt` as it is, so the file that the recorder
      // delivers is still current and gets kept. The duration stays at the last tick meanwhile.
      stopClocks()
      recorder?.stop()
    },

    play({ id, url, tempPath, type }: UploadedMediaItem): void {
      if (!mayChange() || type !== 'voice') return
      // A second tap on what is playing stops it. The copy on the device is preferred to the url,
      // which is empty until the piece is sent.
      if (sounds.state.active === id && sounds.state.playing) sounds.stop()
      else sounds.play(id, tempPath || url)
    },

    async remove(kind: 'image' | 'media', index: number): Promise<void> {
      // The entry is taken before the question, because its index may shift while the pupil
      // thinks.
      const entry = kind === 'image' ? state.images[index] : media.items[index]
      if (!mayChange() || !entry) return
      const isCurrent = model.begin()
      if (!await runtime.confirm('delete') || !isCurrent() || !mayChange()) return
      // Looked up anew by identity, for the same reason.
      if (kind === 'image') return model.remove(state.images.findIndex(photo => photo === entry))
      const piece = entry as UploadedMediaItem
      if (sounds.state.active === piece.id) sounds.stop()
      media.remove(piece)
    },

    async submit(): Promise<void> {
      if (!state.visible || model.disabled.value) return
      const isCurrent = model.begin()
      model.open()
      // Lets `hide` withdraw the question when the page is left.
      question = new AbortController()
      const isSure = await runtime.confirm('submit', question.signal)
      // An answer for an older state of the page neither confirms nor closes anything.
      if (!isCurrent()) return
      if (isSure) await model.confirm()
      else model.close()
    },
  } satisfies PageModel & Record<string, unknown>
  return actions
}
