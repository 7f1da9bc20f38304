export interface DocumentBook {
  /** The book's id at the document service. */
  book_id: number
  /** 1 primary, 2 junior, 3 senior school. */
  stage_id?: number
  subject_id?: number
  book_version_id?: number
  pv_grade_id?: number
  pv_term?: number
  book_name?: string
  subject_name?: string
  version_name?: string
  /** Of the opened chapter or zone. */
  chapter_name?: string
  tag_name?: string
}

export interface DocumentTag { tag_id: number, name: string }

export interface DocumentChapter {
  id: number
  name: string
  /** "disable" where there are no documents. */
  state?: string
  /** "unit" for the test of a unit. */
  catalog?: string
}

export interface DocumentChapterGroup { id: number, name: string, children?: DocumentChapter[] }

export interface DocumentItem {
  id: number
  title: string
  file_type?: string
  previews?: string[]
  /** Above 1 for a featured document. */
  rank?: number | string
  preview_count?: number
}

export interface DocumentPreview { title: string, file_type: string, preview_files?: { url: string }[] }

export interface DocumentDetail {
  id: number
  title: string
  /** Spelled so by the server. Not empty once the files can be fetched. */
  fifles?: unknown[]
  previews?: DocumentPreview[]
}

export interface DocumentFile {
  filename: string
  filepath: string
  /** Bytes. */
  size: number | string
}

export interface DocumentDownloadRecord { document_id: number, document_title: string, created_at: string }

/** What there is for a book. */
export interface DocumentChapters { book: DocumentBook, chapter?: DocumentChapterGroup[] }

/** The opened chapter or zone, and the kinds of its documents. */
export interface DocumentCatalogs { book?: Partial<DocumentBook>, tagList?: DocumentTag[] }

export interface DocumentPage { documents?: DocumentItem[], total: number }
