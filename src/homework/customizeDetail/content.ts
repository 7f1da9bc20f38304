import type { HomeworkSections } from '@/study/classes/teachRecords'
import { fileNameFromUrl } from '@/study/attachments/attachmentNames'
import { type FileKind, fileKind } from '@/study/attachments/fileKinds'

export interface MediaItem {
  type: string
  url: string
  name: string
  kind: FileKind
  /** A document, which is downloaded before it is opened. */
  isFile: boolean
  tip: string
}

/** A free task as its teacher wrote it. */
export interface CustomHomeworkContent {
  title: string
  desc: string
  endAt: string
  /** In which forms it may be handed in. */
  format: number
  hasSections: boolean
  images: string[]
  media: MediaItem[]
}

const documents: readonly FileKind[] = ['word', 'excel', 'pdf']

/** With what a free task may be answered: pictures, a recording, a film or files. */
export type Entry = 'image' | 'record' | 'video' | 'file'

/** By the numbers under which teachers' apps know them. */
const formats: Readonly<Record<string, readonly Entry[]>> = {
  0: ['image', 'record', 'video', 'file'],
  1: ['record'],
  2: ['image'],
  3: ['record'],
  4: ['video'],
  5: ['file'],
}

/** Anything else allows all forms. */
export const submitFormat = (value: unknown): number => Object.hasOwn(formats, String(value)) ? Number(value) : 0

export const entriesOf = (format: unknown): readonly Entry[] => formats[submitFormat(format)]!

function describeMediaItem(type: string, url: string, name = ''): MediaItem {
  const kind = fileKind(type)
  const isFile = documents.includes(kind)
  return {
    type, url, kind, isFile,
    name: name || fileNameFromUrl(url, '未命名文件'),
    tip: type === 'video' ? '点击查看视频' : isFile ? '点击预览文件' : '点击查看',
  }
}

export function readContent(answer: HomeworkSections): CustomHomeworkContent {
  const { title, desc = '', full_text = [], end_at = '', submit_format, sections } = answer
  const parts = (Array.isArray(sections) ? sections : []) as { type?: string, files?: { url?: string, name?: string }[] }[]
  const filesOf = ({ type = '', files = [] }: typeof parts[number]) => files.filter(file => file.url).map(({ url = '', name }) => describeMediaItem(type, url, name))
  return {
    title: title || '自定义练习',
    desc: full_text.length ? String(full_text[0]) : desc,
    endAt: end_at,
    format: submitFormat(submit_format),
    hasSections: parts.length > 0,
    images: parts.filter(({ type }) => type === 'image').flatMap(filesOf).map(({ url }) => url),
    media: parts.filter(({ type }) => type !== 'image').flatMap(filesOf),
  }
}
