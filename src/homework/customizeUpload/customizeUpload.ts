import { computed, shallowReactive } from 'vue'
import { messageOf } from '@/core/messageOf'
import type { PageModel } from '@/core/page/usePage'
import { isCancellation } from '@/core/share/runtime'
import { removeFile } from '@/platform/files'
import { LARGEST_VIDEO, nativeFileMessage, type PickedFile } from '@/study/attachments/nativeFileBridge'
import { isLongReading } from '@/study/leaving/practiceExitGuard'
import { createSounds } from '../attachments/sounds'
import { submitFormat } from '../customizeDetail/content'
import { createHomeworkUploadModel, type HomeworkUploadParts } from '../upload/homeworkUpload'
import type { CustomizeMediaRuntime } from './mediaRuntime'
import { customizeObjectKey, endingOf, mediaDraft, mediaId, sectionsOf, type UploadedMediaItem } from './pieces'
import { RunningVoice } from './runningVoice'

interface Parts extends Pick<HomeworkUploadParts, 'user' | 'upload' | 'submit' | 'rejoin' | 'standing'> { runtime: CustomizeMediaRuntime }

export type Entry = 'image' | 'record' | 'video' | 'file'

const everything: readonly Entry[] = ['image', 'record', 'video', 'file']
/** What the teacher allows, by the task's format. */
const menus: readonly (readonly Entry[])[] = [everything, ['record'], ['image'], ['record'], ['video'], ['file']]

const MOST_PICTURES = 25
const MOST_FILES = 5
/** Seconds. */
const LONGEST_RECORDING = 600
/** Milliseconds. */
const LONGEST_START = 5000
const films = ['mp4', 'mov']
const INTERRUPTED = '录音已中断，已保留前面的内容'
const documents = ['docx', 'doc', 'xlsx', 'xls', 'pdf', 'mp3']

const megabytes = (bytes: number) => `${(bytes / 1024 / 1024).toFixed(1)}M`

/** The local date as eight digits. */
function today(): string {
  const now = new Date()
  return String(now.getFullYear() * 10_000 + (now.getMonth() + 1) * 100 + now.getDate())
}

/** A pupil's work for a free task: pictures, recordings, films and files, each sent as soon as it is there and all handed in once. */
export function createCustomizeUploadModel({ runtime, ...parts }: Parts) {
  const draft = shallowReactive({
    format: 0,
    media: [] as UploadedMediaItem[],
    /** A file is being chosen or sent. */
    picking: false,
    /** The panel for recording is open. */
    popup: false,
    preparing: false,
    recording: false,
    /** Seconds. */
    recordDuration: 0,
    /** The question before handing in is open. */
    asking: false,
  })
  const model = createHomeworkUploadModel({
    ...parts,
    imageLimit: MOST_PICTURES,
    key: customizeObjectKey,
    runtime: { choose: runtime.images, preview: runtime.preview },
    content: {
      hasContent: () => draft.media.length > 0,
      unsent: () => new Map(unsent().map(piece => [mediaId(piece), piece])),
      sections: pictures => sectionsOf(pictures, draft.media.map(piece => ({ ...piece, url: piece.url || mediaId(piece) }))),
      reset() {
        stopRecording()
        model.release(draft.media)
        sounds.destroy()
        kept = voice = undefined
        Object.assign(draft, { media: [], popup: false, picking: false, asking: false })
      },
      async restore(place) {
        const isCurrent = model.begin()
        kept = mediaDraft(place)
        const pieces = await kept.pieces()
        if (!isCurrent()) return
        // Earlier versions named a file only when it was sent.
        draft.media = [...pieces.map(piece => shallowReactive({ ...piece, key: piece.key ?? model.keyFor('', piece.ext) })), ...draft.media]
        voice = new RunningVoice(place)
        if (await rescueVoice()) tell(INTERRUPTED)
      },
      isBusy: () => draft.picking || draft.preparing || draft.recording || draft.asking,
      sendRest: () => unsent().length && void sendPieces(unsent()),
    },
  })
  const { state, tell } = model
  const sounds = createSounds({ isHeard: () => state.visible, failed: () => tell('音频播放失败，请重试'), createPlayer: runtime.audio })
  /** What the device keeps of `media`. */
  let kept: ReturnType<typeof mediaDraft> | undefined
  let voice: RunningVoice | undefined
  /** Later pieces have higher ones, also after a reload. */
  let lastId = 0
  let recorder: ReturnType<typeof runtime.recorder> | undefined
  /** Every recording that is begun or given up ends those before it. */
  let attempt = 0
  /** Whether to give the recording up is asked while it goes on, and no longer. */
  let question = new AbortController()
  let startTimer: ReturnType<typeof setTimeout> | undefined
  let clock: ReturnType<typeof setInterval> | undefined

  const unsent = () => draft.media.filter(({ url }) => !url)
  const menu = computed(() => menus[draft.format]!)
  const isReady = () => state.visible && ![state.saving, state.submitted, state.uploading, state.choosing, draft.picking, draft.recording, draft.preparing].includes(true)
  const isOffered = (entry: Entry) => isReady() && menu.value.includes(entry)

  function stopClocks(): void {
    clearTimeout(startTimer)
    clearInterval(clock)
    question.abort()
  }

  /** Gives up a recording that runs or is about to. */
  function stopRecording(): void {
    attempt++
    stopClocks()
    recorder?.cancel()
    Object.assign(draft, { preparing: false, recording: false })
  }

  const add = (piece: Omit<UploadedMediaItem, 'id' | 'key'>) => {
    lastId = Math.max(Date.now(), lastId + 1)
    const item = shallowReactive({ ...piece, id: `piece-${lastId}`, key: model.keyFor(piece.tempPath!, piece.ext) })
    draft.media = [...draft.media, item]
    return item
  }

  /** The second film of a day is called 视频2. */
  function nameOf(label: string, type: UploadedMediaItem['type'], ending: string): string {
    const others = draft.media.filter(piece => piece.type === type).length
    return `${label}${others ? others + 1 : ''}_${today()}.${ending}`
  }

  async function send(piece: UploadedMediaItem): Promise<void> {
    const path = piece.tempPath!
    piece.url = await model.upload(piece)
    if (piece.source !== 'record') {
      piece.tempPath = ''
      removeFile(path)
    }
    void kept?.keep(piece.id, piece)
  }

  async function sendPieces(pieces: UploadedMediaItem[]): Promise<boolean> {
    const isCurrent = model.begin()
    draft.picking = true
    const outcomes = await Promise.allSettled(pieces.map(send))
    if (!isCurrent()) return false
    draft.picking = false
    const failures = outcomes.filter(outcome => outcome.status === 'rejected')
    if (failures.some(({ reason }) => !isCancellation(messageOf(reason)))) tell('上传失败')
    return !failures.length
  }

  async function keep(piece: UploadedMediaItem): Promise<boolean> {
    const isKept = await kept?.keep(piece.id, piece) ?? true
    // As a whole it is on the device now.
    if (piece.source === 'record') voice?.drop()
    return isKept
  }

  /** What a child has filmed or read for minutes is listed and kept before it is sent, and stays when that fails. */
  async function takeIn(pieces: UploadedMediaItem[]): Promise<void> {
    const keeping = pieces.map(keep)
    const sending = sendPieces(pieces)
    await Promise.all([sending, model.warnUnlessKept(keeping, sending)])
  }

  const addFile = ({ path, name, size }: PickedFile, piece: Pick<UploadedMediaItem, 'type' | 'source' | 'name'>) =>
    add({ ...piece, url: '', ext: endingOf(name || path), size: megabytes(size), duration: 0, tempPath: path })

  async function sendFilm([film]: PickedFile[]): Promise<void> {
    if (!film) return
    if (!films.includes(endingOf(film.name || film.path))) return tell('仅支持mp4/mov格式')
    if (film.size > LARGEST_VIDEO) return tell('视频超过200M限制')
    await takeIn([addFile(film, { type: 'video', source: 'video', name: nameOf('视频', 'video', endingOf(film.name || film.path)) })])
  }

  async function sendDocuments(files: PickedFile[]): Promise<void> {
    if (!files.length) return
    const room = roomForFiles()
    const fitting = files.filter(({ name }) => documents.includes(endingOf(name)))
    const taken = fitting.slice(0, room)
    for (const file of files) if (!taken.includes(file)) removeFile(file.path)
    if (!taken.length) return tell('仅支持doc/xls/pdf/mp3格式')
    const [tooMany, unfit] = [fitting.length - taken.length, files.length - fitting.length]
    runtime.tellLeftOut(tooMany && `只能再放${room}份，有${tooMany}份没有加入`, unfit && `有${unfit}份文件没有加入，仅支持doc/xls/pdf/mp3格式`)
    await takeIn(taken.map(file => addFile(file, { type: endingOf(file.name) === 'mp3' ? 'voice' : 'file', source: 'message', name: file.name })))
  }

  const roomForFiles = () => MOST_FILES - draft.media.filter(({ source }) => source === 'message').length

  const addVoice = (tempPath: string, duration: number) =>
    add({ type: 'voice', source: 'record', name: nameOf('录音', 'voice', 'mp3'), ext: 'mp3', url: '', size: '', duration, tempPath })

  /** Lists what the device has of a recording that never ended. */
  async function rescueVoice(): Promise<boolean> {
    const isCurrent = model.begin()
    const found = await voice?.found()
    if (!found || !isCurrent()) return false
    void keep(addVoice(found.tempPath, found.duration))
    return true
  }

  function keepRecording(tempPath: string): void {
    const duration = Math.min(LONGEST_RECORDING, draft.recordDuration)
    stopClocks()
    Object.assign(draft, { preparing: false, recording: false, popup: false })
    if (duration < 1) {
      removeFile(tempPath)
      return tell('录音时间太短')
    }
    void takeIn([addVoice(tempPath, duration)])
  }

  function startRecorder(isCurrent: () => boolean): void {
    const fail = (message: string) => {
      if (!isCurrent()) return
      stopRecording()
      tell(message)
    }
    startTimer = setTimeout(() => fail('录音启动失败，请重试'), LONGEST_START)
    recorder ??= runtime.recorder()
    recorder.start({
      start() {
        if (!isCurrent()) return
        clearTimeout(startTimer)
        Object.assign(draft, { preparing: false, recording: true, recordDuration: 0 })
        const began = performance.now()
        clock = setInterval(() => {
          draft.recordDuration = Math.floor((performance.now() - began) / 1000)
          if (draft.recordDuration >= LONGEST_RECORDING) actions.stopRecord()
        }, 1000)
      },
      stop({ tempFilePath }) {
        if (isCurrent()) keepRecording(tempFilePath)
        else removeFile(tempFilePath)
      },
      async error() {
        if (!isCurrent()) return
        stopRecording()
        tell(await rescueVoice() ? INTERRUPTED : '录音失败，请重试')
      },
      piece: sound => voice?.add(sound, draft.recordDuration),
    })
  }

  const actions = {
    model,
    state,
    draft,
    menu,
    sounds,

    load(query: Record<string, string>): void {
      model.load(query)
      draft.format = submitFormat(query.submit_format)
    },
    show: () => model.show(),
    /** A phone that locks ends a recording, and what was read until then is kept. */
    hide(): void {
      const wasRecording = draft.recording
      actions.stopRecord()
      if (!draft.preparing) draft.popup = false
      sounds.stop()
      model.hide()
      if (wasRecording) tell(INTERRUPTED)
    },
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
      if (kind === 'file' && roomForFiles() <= 0) return tell(`最多${MOST_FILES}份文件`)
      const isCurrent = model.begin()
      draft.picking = true
      try {
        const files = await model.selectFiles(async () => kind === 'video' ? [await runtime.video(isCurrent)] : runtime.files(roomForFiles(), isCurrent))
        if (isCurrent()) await (kind === 'video' ? sendFilm : sendDocuments)(files)
      }
      catch (error) {
        if (isCurrent() && !isCancellation(messageOf(error))) tell(nativeFileMessage((error as { code?: string }).code) ?? '上传失败')
      }
      finally {
        if (isCurrent()) draft.picking = false
      }
    },

    openRecord(): void {
      if (!isOffered('record')) return
      sounds.stop()
      Object.assign(draft, { popup: true, recordDuration: 0 })
    },
    closeRecord(): void {
      if (!draft.recording) actions.cancelRecord()
    },
    async cancelRecord(): Promise<void> {
      if (draft.recording && isLongReading(draft.recordDuration)) {
        question = new AbortController()
        if (!await runtime.confirm('discard', question.signal)) return
      }
      stopRecording()
      voice?.drop()
      draft.popup = false
    },
    async startRecord(): Promise<void> {
      if (!isOffered('record') || !draft.popup) return
      const isSameList = model.begin()
      const mine = ++attempt
      const isCurrent = () => isSameList() && mine === attempt
      draft.preparing = true
      try {
        // The system's own question may hide the app for a moment.
        await runtime.permission(() => isCurrent() && draft.popup)
        if (!isCurrent()) return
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
      if (!draft.recording) return
      stopClocks()
      recorder?.stop()
    },

    play({ id, url, tempPath, type }: UploadedMediaItem): void {
      if (!isReady() || type !== 'voice') return
      if (sounds.state.active === id && sounds.state.playing) sounds.stop()
      else sounds.play(id, tempPath || url)
    },

    /** Nothing is deleted from the storage. */
    async remove(kind: 'image' | 'media', index: number): Promise<void> {
      const entry = kind === 'image' ? state.images[index] : draft.media[index]
      if (!isReady() || !entry) return
      const isCurrent = model.begin()
      if (!await runtime.confirm('delete') || !isCurrent() || !state.visible) return
      if (kind === 'image') return model.remove(state.images.findIndex(photo => photo === entry))
      const piece = entry as UploadedMediaItem
      if (sounds.state.active === piece.id) sounds.stop()
      draft.media = draft.media.filter(other => other !== piece)
      kept?.remove(piece.id)
      removeFile(piece.tempPath ?? '')
    },

    async submit(): Promise<void> {
      if (!isReady() || model.disabled.value) return
      const isCurrent = model.begin()
      draft.asking = true
      const isSure = await runtime.confirm('submit')
      if (!isCurrent()) return
      draft.asking = false
      if (!isSure || !state.visible) return
      model.open()
      await model.confirm()
    },
  } satisfies PageModel & Record<string, unknown>
  return actions
}
