/*
 * Puts three operations of one attachment-files instance and the clipboard behind a single object,
 * which createDocDownload uses unless it is given another.
 */
import { writeClipboard } from '@/platform/clipboard'
import { createAttachmentFiles } from '@/study/attachments/attachmentFiles'

const files = createAttachmentFiles()

/** What the download page does with files. */
export const docFileActions = {
  download: (url: string, filename: string) => files.download(url, filename),
  send: files.share,
  release: files.release,
  copy: (text: string) => writeClipboard(text),
}

export type DocFileActions = typeof docFileActions
