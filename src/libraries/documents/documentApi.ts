import type { CallPath } from '@/core/api/client'
import type { ApiResponse } from '@/core/api/errors'
import { api } from '@/core/services'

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

interface Listed { stage_id?: number, subject_id?: number, tag_id: number, page: number, count: number, is_contain_ear_audio: number }
type ChapterDocuments = Listed & { book_id: number, chapter_id: number }
type ZoneDocuments = Listed & { book_version_id?: number, column_id: number, grade_id?: number, term?: number }

/** Empty when neither a chapter nor a zone is known. */
export interface CatalogsQuery { chapter_id?: number | '', action?: 'chapter' | 'zone', book_id?: number, tag_id?: number | '' }

const ask = <Path extends CallPath>(path: Path, params: object) => api.request(path, { ...params })

const RECORDS_A_PAGE = 10

/** The library of documents to print. */
export const documentApi = {
  async fetchDocChapters(book_id: number): Promise<ApiResponse<{ book: DocumentBook, chapter?: DocumentChapterGroup[] }>> {
    const answer = await ask('/api/rdx/chapters', { book_id })
    if (!answer.data?.book) throw new TypeError('no book')
    return { ...answer, data: answer.data }
  },
  fetchDocCatalogs: (query: CatalogsQuery): Promise<ApiResponse<{ book?: Partial<DocumentBook>, tagList?: DocumentTag[] }>> => ask('/api/rdx/chapter/catalogs', query),
  fetchDocuments: (isZone: boolean, query: ChapterDocuments | ZoneDocuments): Promise<ApiResponse<{ documents?: DocumentItem[], total: number }>> =>
    ask(isZone ? '/api/rdx/zone/documents' : '/api/rdx/chapter/documents', query),
  fetchDocDetail: (document_id: string): Promise<ApiResponse<DocumentDetail>> => ask('/api/rdx/document/detail', { document_id }),
  createDownloadRecord: (document_id: number, document_title: string) => ask('/api/rdx/download/create', { document_id, document_title }),
  unzipDocument: (document_id: number) => ask('/api/rdx/document/unzip', { document_id }),
  listDocumentFiles: (document_id: number): Promise<ApiResponse<DocumentFile[] | null>> => ask('/api/rdx/document/file/list', { document_id }),
  getDocumentDownloadUrl: (document_id: number, { filepath, filename }: DocumentFile): Promise<ApiResponse<{ download_url: string }>> =>
    ask('/api/rdx/document/download', { document_id, filepath, filename }),
  listDownloadRecords: (page: number): Promise<ApiResponse<DocumentDownloadRecord[] | null>> => ask('/api/rdx/download/records', { page, rows: RECORDS_A_PAGE }),
}

export type DocumentApi = typeof documentApi
