/*
 * Keeps the state of the error report form and leads it from the first picture to the accepted
 * record. Choosing, uploading and sending exclude one another through `begin`, which also hands
 * out a check that each operation repeats after its awaits, so late results don't touch a form
 * that was emptied or left. Text, type and pictures are saved as a draft for each pupil and text
 * when the page is hidden, and brought back when it is shown again. A successful submission
 * removes the draft and closes the form to further changes by `begin`.
 */
import { reactive } from 'vue'
import { ApiError } from '@/core/api/errors'
import { plainMessageOf } from '@/core/messageOf'
import { PageSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { useSessionStore } from '@/core/session/stores'
import type { UserRecord } from '@/core/session/user'
import { storageUploader } from '@/core/upload'
import { buildObjectKey } from '@/core/upload/uploader'
import { showToast } from '@/platform/dialogs'
import { Draft } from '@/study/drafts/draft'
import { FeedbackApi, FeedbackTypes } from './feedbackApi'
import { isCancelled, pickOneImage } from './pickOneImage'
import { MOST_IMAGES } from './rules'

const FORM = 'form'

const emptyForm = () => ({
  type: FeedbackTypes[0].value as number,
  description: '',
  /** Addresses of the uploaded screenshots. */
  images: [] as string[],
  selecting: false,
  uploading: false,
  submitting: false,
  /** The record was accepted, which happens once. */
  success: false,
  successVisible: false,
})

/**
 * Only what the pupil entered goes into the draft; a saved busy flag would lock the form when it
 * is brought back.
 */
type Written = Pick<ReturnType<typeof emptyForm>, 'type' | 'description' | 'images'>

/** The form in which a pupil reports an error in a text. */
export class FeedbackModel implements PageModel {
  readonly state = reactive({ book: '', article: '', visible: false, ...emptyForm() })
  private session: PageSession
  private draft?: Draft<Written>

  constructor(
    private user: () => Pick<UserRecord, 'userid'> | null = () => useSessionStore().userInfo,
    private api: Pick<FeedbackApi, 'submit'> = new FeedbackApi(),
    private uploader: Pick<typeof storageUploader, 'upload'> = storageUploader,
    private pick: () => Promise<string> = pickOneImage,
  ) {
    this.session = new PageSession(user)
  }

  load({ book_name = '', article_title = '' }: Record<string, string>): void {
    Object.assign(this.state, { book: book_name, article: article_title })
    // The form can be used while the app still starts.
    this.show()
  }

  show(): void {
    this.session.show()
    this.state.visible = this.session.visible
    void this.restore()
  }

  hide(): void {
    this.session.hide()
    this.state.visible = false
    // An empty form may only be waiting for what was written earlier.
    if (this.state.description || this.state.images.length) this.keep()
  }

  dispose(): void {
    this.session.dispose()
    // The running operations no longer count as current and won't clear their own flags, so it's
    // done here. What was written stays in the state.
    Object.assign(this.state, { visible: false, selecting: false, uploading: false, submitting: false, successVisible: false })
  }

  forget(): void {
    this.session.reset()
    // The draft object is bound to the previous pupil's key. Dropping it lets `restore` open one
    // for the next pupil.
    this.draft = undefined
    // `emptyForm` has no book or article, so the form stays with the same text.
    Object.assign(this.state, emptyForm())
  }

  /** Also while somebody writes: a reload leaves no time for it. */
  keep(): void {
    const { type, description, images, success } = this.state
    // Otherwise hiding the page after a success would save the sent text again.
    if (success) return
    if (description || images.length) void this.draft?.keep(FORM, { type, description, images: [...images] })
    else this.draft?.remove(FORM)
  }

  async addImage(): Promise<void> {
    const { state } = this
    const user = this.user()
    // There is no await between this check and `selecting = true`, so two quick taps can't both
    // get through.
    const isCurrent = this.begin()
    if (!user || !isCurrent || state.images.length >= MOST_IMAGES) return

    state.selecting = true
    const path = await this.pick().catch((error: unknown) => {
      if (isCurrent() && !isCancelled(error)) showToast({ title: '选取图片失败，请稍后重试' })
      return ''
    })
    // When the form has changed hands, `selecting` already belongs to its successor and is left
    // alone.
    if (!isCurrent()) return
    state.selecting = false
    if (!path) return

    state.uploading = true
    try {
      const { url } = await this.uploader.upload(buildObjectKey(user.userid, 'feedback', `${Date.now()}.png`), path)
      if (isCurrent()) state.images.push(url)
    }
    catch (error) {
      if (isCurrent()) showToast({ title: plainMessageOf(error, '上传失败，请稍后重试') })
    }
    // Reached after success and failure alike, so a failed upload doesn't block the form.
    if (isCurrent()) state.uploading = false
  }

  removeImage(index: number): void {
    if (this.state.submitting) return
    // An index that matches nothing leaves the pictures as they are.
    this.state.images = this.state.images.filter((_, place) => place !== index)
    this.keep()
  }

  async submit(): Promise<void> {
    const { state } = this
    const isCurrent = this.begin()
    if (!isCurrent) return
    if (!state.description.trim()) return showToast({ title: '请填写描述' })

    state.submitting = true
    // Taken before the await, since `forget` may clear the field meanwhile. The sent record's
    // draft is then still removed, even if another pupil has signed in.
    const { draft } = this
    try {
      const { book: book_name, article: article_title, type, images, description } = state
      await this.api.submit({ book_name, article_title, type, image_urls: [...images], description })
      draft?.remove(FORM)
      if (isCurrent()) state.success = state.successVisible = true
    }
    catch (error) {
      // A refusal by the server carries a message meant for the pupil; other errors pass through
      // `plainMessageOf` with a fallback.
      if (isCurrent()) showToast({ title: error instanceof ApiError ? error.message : plainMessageOf(error, '提交失败，请稍后重试') })
    }
    if (isCurrent()) state.submitting = false
  }

  /** Whether there was a success to dismiss. */
  dismissSuccess(): boolean {
    const wasOpen = this.state.successVisible
    this.state.successVisible = false
    return wasOpen
  }

  /** Brings back what the pupil wrote about this text and didn't send. */
  private async restore(): Promise<void> {
    const { state } = this
    const user = this.user()
    // One reading for each draft object: later showings must not bring back text over what the
    // pupil has since deleted.
    if (!user || this.draft) return
    const token = this.session.captureOperation()
    // Pupil, book and article are all part of the key, so nobody finds another's words or those
    // about another text.
    this.draft = new Draft(`${user.userid}/feedback/${state.book}/${state.article}/`)
    const written = await this.draft.first()
    // The pupil may have begun to write during the reading; what is in the form then wins over the
    // draft.
    if (written && this.session.validOperation(token) && !state.description && !state.images.length) Object.assign(state, written)
  }

  /** The answer tells later whether the same pupil's form is still open; there is none while the form is busy, or once it was sent or left. */
  private begin(): (() => boolean) | null {
    const { selecting, uploading, submitting, success } = this.state
    const token = this.session.captureOperation()
    const isCurrent = () => this.session.validOperation(token)
    return this.user() && !selecting && !uploading && !submitting && !success && isCurrent() ? isCurrent : null
  }
}
