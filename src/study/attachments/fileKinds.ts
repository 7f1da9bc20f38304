export type FileKind = 'audio' | 'video' | 'word' | 'excel' | 'pdf' | 'other'

const kinds: Readonly<Record<string, FileKind>> = {
  audio: 'audio', voice: 'audio', mp3: 'audio', video: 'video', mp4: 'video', mov: 'video',
  doc: 'word', docx: 'word', excel: 'excel', xls: 'excel', xlsx: 'excel', pdf: 'pdf',
}

/** What a file is, by its ending or by the word the server has for it. */
export const fileKind = (type: string): FileKind => kinds[type] ?? 'other'
