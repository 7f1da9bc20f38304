import { decodeText } from '@/core/router/url'

const DocumentExtensions: readonly string[] = ['doc', 'docx', 'xls', 'xlsx', 'ppt', 'pptx', 'pdf']

const UNNAMED = '文件'
const LONGEST_NAME = 180

const afterLast = (text: string, mark: string | RegExp) => text.split(mark).at(-1)!
const known = (extension: string) => DocumentExtensions.includes(extension) ? extension : ''

/** Lower case; empty for what is no document. */
const documentExtension = (name: string): string => known(afterLast(name, '.').toLowerCase())

const attachmentFileType = (name: string, type: string): string => documentExtension(name) || known(type)

/** The last part of an address, as people read it. */
export function fileNameFromUrl(url: string, unnamed = UNNAMED): string {
  return decodeText(afterLast(url.split(/[?#]/, 1)[0]!, '/') || unnamed)
}

/** Any system can keep a file under this name and tell by its ending how to open it. */
export function safeAttachmentName(url: string, name = '', type = ''): string {
  const address = fileNameFromUrl(url)
  // eslint-disable-next-line no-control-regex
  const cleaned = (afterLast(name || address, /[/\\]/) || UNNAMED).replace(/[\0-\x1F<>:"|?*]/g, '_')
  const short = [...cleaned].slice(0, LONGEST_NAME).join('')
  const safe = ['', '.', '..'].includes(short) ? UNNAMED : short
  const extension = attachmentFileType(name || address, type) || documentExtension(address)
  return extension && !documentExtension(safe) ? `${safe}.${extension}` : safe
}
