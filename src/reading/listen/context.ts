import type { BookChapters } from '@/core/learning/chapterItem'
import type { PageSession } from '@/core/page/pageSession'
import type { TaskCompletionResult } from '@/core/points/service'
import type { navigate } from '@/core/router/router'
import type { UserRecord } from '@/core/session/user'
import type { StorageService } from '@/core/storage/service'
import type { showToast } from '@/platform/dialogs'
import type { BackgroundAudioOwner } from '@/study/audio/owner'
import type { TextbookArticle } from '@/study/lessons/article'
import type { ArticleService } from '@/study/lessons/articleService'
import type { ListeningState } from './state'
import type { ListeningText } from './text'

/** What the page brings to its controller. */
export interface ListeningOptions {
  service: Pick<ArticleService, 'article' | 'ranks' | 'video' | 'record' | 'statistic'>
  book(id: number): Promise<BookChapters>
  player: Pick<BackgroundAudioOwner, 'claim' | 'snapshot' | 'pause' | 'speed' | 'seek' | 'release'>
  /** Null while nobody is signed in or the page isn't ready. */
  user(): UserRecord | null
  /** Completes the points task for listening. */
  completeTask(): Promise<TaskCompletionResult>
  /** Completes the task of a study plan. */
  vacation(task: string): Promise<unknown>
  now(): number
  pauseVideo(): void
  report(error: unknown, article: TextbookArticle): void
}

export interface ListeningDevice {
  storage: Pick<StorageService, 'getRaw' | 'setRaw'>
  navigate: typeof navigate
  showToast: typeof showToast
}

/** What the parts of one controller share. */
export interface ListeningContext {
  options: ListeningOptions
  device: ListeningDevice
  state: ListeningState
  text: ListeningText
  session: PageSession
  /** False once the page is gone. Until then playback goes on, seen or not. */
  isAlive(): boolean
}

/** A page that nobody sees says nothing. */
export function tell({ session, device }: ListeningContext, title: string): void {
  if (session.visible) device.showToast({ title })
}
