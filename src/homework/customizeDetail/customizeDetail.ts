/*
 * Builds the model of a page that shows a task: query values go into `state`, `show` fetches and
 * parses the content, and taps on its items play, open, share or preview them. Slow work captures
 * the session's view first and checks it afterwards, so that a result arriving after the page was
 * left shows no toast and touches no counter. Hiding ends downloads and operations but keeps the
 * finished files in `paths`; `forget` releases those. `load` has to run before `show`, since the
 * request needs the id it sets.
 */
import { shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { plainMessageOf } from '@/core/messageOf'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import type { AudioPlayer } from '@/platform/audio/player'
import { showToast } from '@/platform/dialogs'
import type { AttachmentDownload, AttachmentFiles } from '@/study/attachments/attachmentFiles'
import type { HomeworkSections } from '@/study/classes/teachRecords'
import { createSounds } from '../attachments/sounds'
import { type CustomHomeworkContent, type MediaItem, readContent } from './content'

export interface CustomizeDetailParts {
  /** What the task holds. */
  get(homeworkId: string): Promise<HomeworkSections | null>
  runtime: AttachmentFiles & {
    audio(): AudioPlayer
    images(urls: string[], index: number): unknown
    /** Resolves when the film plays. */
    video(url: string): Promise<void>
  }
}

/** A teacher's free task: what is to be done, and what the teacher added to look at, to hear and to read. */
export function createCustomizeDetailModel({ get, runtime }: CustomizeDetailParts) {
  const session = new PageSession()
  const state = shallowReactive({
    loading: false,
    failure: '',
    /** How many files are on their way to a viewer. */
    busy: 0,
    homeworkId: '',
    memberId: '',
    /** A teacher tries the task out: nothing can be handed in. */
    experience: false,
    content: null as CustomHomeworkContent | null,
  })
  const sounds = createSounds({ isHeard: () => session.visible, failed: () => showToast({ title: '音频播放失败，请重试' }), createPlayer: runtime.audio })
  /** Where the files lie that were downloaded. */
  const paths = new Map<string, string>()
  const downloads = new Map<string, AttachmentDownload>()
  const operations = new Set<string>()

  const fetch = () => loadPage(state, session, async (isWanted) => {
    // The id is still empty when the query had none, and then no request is made.
    if (!state.homeworkId) throw new DeadEnd('参数缺失')
    const answer = await get(state.homeworkId)
    // An answer for a page that was left is dropped before it can fail or overwrite the content.
    if (!isWanted()) return
    if (!answer) throw new TypeError('no task')
    state.content = readContent(answer)
  }, '加载失败，请重试')

  /** Each document is fetched once, whoever wants it. */
  function fileOf({ url, name, type }: MediaItem): Promise<string> {
    // A finished file comes first, then a running download, then a new one. Opening and sharing
    // the same document at once thus wait for one promise.
    const known = paths.get(url)
    if (known) return Promise.resolve(known)
    const running = downloads.get(url)
    if (running) return running.promise
    const { promise, abort } = runtime.download(url, name, type)
    const download: AttachmentDownload = {
      abort,
      promise: promise.then((path) => {
        paths.set(url, path)
        return path
      }).finally(() => {
        // After `stopWork` the same url may be downloading again. Without the comparison, the end
        // of the old download would delete the entry of the new one.
        if (downloads.get(url) === download) downloads.delete(url)
      }),
    }
    downloads.set(url, download)
    return download.promise
  }

  async function handOver(item: MediaItem, forward: boolean): Promise<void> {
    // Opening and sharing one file may run side by side, while a second tap for the same action is
    // ignored until the first has ended.
    const operation = `${forward ? 'share' : 'open'} ${item.url}`
    if (operations.has(operation)) return
    const view = session.capture()
    const tell = (title: string) => session.valid(view) && showToast({ title })
    operations.add(operation)
    state.busy++
    // A failed download leaves `path` undefined, which skips the viewer below but still reaches
    // the counting down.
    const path = await fileOf(item).catch((error) => { tell(plainMessageOf(error, '下载失败')) })
    if (path && session.valid(view)) {
      await (forward ? runtime.share(path) : runtime.open(path, item.name)).catch(() => tell(forward ? '转发失败' : '无法打开此文件'))
    }
    // `stopWork` has by then emptied `operations` and set `busy` to 0. Going on would take it to
    // -1 and might delete the mark of a newer operation.
    if (!session.valid(view)) return
    operations.delete(operation)
    state.busy--
  }

  /** What was under way for a page that is left counts for nothing. */
  function stopWork(): void {
    downloads.forEach(({ abort }) => abort())
    downloads.clear()
    operations.clear()
    state.busy = 0
    sounds.pause()
  }

  const model = withSession(session, {
    state,
    sounds,

    load({ homework_id = '', memberid = '', is_experience, from_teacher }: Record<string, string>): void {
      Object.assign(state, { homeworkId: homework_id, memberId: memberid, experience: is_experience === '1' || from_teacher === '1' })
    },
    async show(): Promise<void> {
      // Content outlives hiding, so coming back does not fetch again; after a failed load it is
      // still null and the next showing retries.
      if (!state.content) await fetch()
    },
    hide(): void {
      stopWork()
    },
    forget(): void {
      sounds.destroy()
      // Once released, a path must not be handed out again, so the map is emptied right after.
      paths.forEach(path => runtime.release(path))
      paths.clear()
      Object.assign(state, { content: null, failure: '' })
    },
    dispose(): void {
      model.forget()
    },

    play({ url }: MediaItem): void {
      if (!session.visible) return
      if (sounds.state.active === url && sounds.state.playing) sounds.pause()
      else sounds.play(url)
    },
    speed({ url }: MediaItem): void {
      if (session.visible) sounds.faster(url)
    },
    async media(item: MediaItem, forward = false): Promise<void> {
      if (!session.visible) return
      if (item.isFile) return handOver(item, forward)
      if (item.type !== 'video') return
      const view = session.capture()
      // The sound is paused before the film opens, so that the two are not heard together.
      sounds.pause()
      await runtime.video(item.url).catch(() => session.valid(view) && showToast({ title: '视频打开失败，请重试' }))
    },
    preview(index: number): void {
      if (session.visible && state.content?.images[index]) runtime.images(state.content.images, index)
    },

    upload(): void {
      const { experience, content, loading, homeworkId: homework_id, memberId: memberid } = state
      if (!session.visible) return
      // This comes before the check of the content, so a trial gets its message even while the
      // task is loading.
      if (experience) return showToast({ title: '体验模式无法提交' })
      if (!content || loading) return
      void navigate('navigateTo', { url: '/pkgHomework/pages/customizeUpload/index', params: { homework_id, memberid, submit_format: content.format } })
    },
  }) satisfies PageModel & Record<string, unknown>
  return model
}
