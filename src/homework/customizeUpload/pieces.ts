import { buildObjectKey } from '@/core/upload/uploader'
import type { HomeworkFile } from '@/study/outbox/homeworkFiles'

type Id = number | string

/** What is handed in beside the pictures. Recordings keep their file, so that they sound at once. */
export interface UploadedMediaItem extends HomeworkFile {
  id: string
  type: 'voice' | 'video' | 'file'
  name: string
  /** Lower case. */
  ext: string
  /** Such as "2.4M"; recordings have none. */
  size: string
  source: NonNullable<HomeworkFile['source']>
  /** Seconds, where they are known. */
  duration: number
}

const ENDING = /\.([a-z\d]+)$/i

/** Of a file's name, in which "#" and "?" mean nothing, or of an address. */
export const endingOf = (name: string): string => (ENDING.exec(name) ?? ENDING.exec(name.split(/[?#]/, 1)[0]!))?.[1]!.toLowerCase() ?? ''

/** The name's ending tells what a stored file is. An address of this device carries its name at the end. */
export function customizeObjectKey(userid: Id, path: string, stamp: number, index: number): string {
  const ending = /\.([a-z\d]+)(?=$|[?#])/i.exec(path)?.[1] ?? 'mp3'
  return buildObjectKey(userid, 'homework', `${stamp + index}.${ending}`, new Date(stamp))
}

const fileSections: Readonly<Record<string, string>> = { pdf: 'pdf', xls: 'excel', xlsx: 'excel' }

const sectionOf = ({ type, ext }: UploadedMediaItem): string => ({ voice: 'audio', video: 'video', file: fileSections[ext] ?? 'doc' })[type]

/** One section for each kind, in the order in which the kinds first occur. */
export function sectionsOf(pictures: readonly { url: string }[], pieces: readonly UploadedMediaItem[]): object[] {
  const sections = new Map<string, { name: string, url: string }[]>()
  const add = (type: string, name: string, url: string) => sections.set(type, [...sections.get(type) ?? [], { name, url }])
  pictures.forEach(({ url }, index) => add('image', url.split('?', 1)[0]!.split('/').at(-1) || `image_${index + 1}.png`, url))
  for (const piece of pieces) add(sectionOf(piece), piece.name, piece.url)
  return [...sections].map(([type, files]) => ({ type, files }))
}
