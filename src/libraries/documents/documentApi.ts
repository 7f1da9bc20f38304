/*
 * Turns calls with plain arguments into requests to the document endpoints. Every method goes
 * through ask, which hands a copy of its parameters to the shared api client. Answers go back as
 * they come, except that the chapters are first checked for a book.
 */
import type { CallPath } from '@/core/api/client'
import type { ApiResponse } from '@/core/api/errors'
import { api } from '@/core/services'
import type { DocumentCatalogs, DocumentChapters, DocumentDetail, DocumentDownloadRecord, DocumentFile, DocumentPage } from './answers'

interface Listed { stage_id?: number, subject_id?: number, tag_id: number, page: number, count: number, is_contain_ear_audio: number }
type ChapterDocuments = Listed & { book_id: number, chapter_id: number }
type ZoneDocuments = Listed & { book_version_id?: number, column_id: number, grade_id?: number, term?: number }

/** Empty when neither a chapter nor a zone is known. */
export interface CatalogsQuery { chapter_id?: number | '', action?: 'chapter' | 'zone', book_id?: number, tag_id?: number | '' }

const ask = <Path extends CallPath>(path: Path, params: object) => api.request(path, { ...params })

/**
 * docRecords reads on until a page comes back empty, so its paging does not depend on this number.
 */
const RECORDS_A_PAGE = 10

/** The library of documents to print. */
export const documentApi = {
  async fetchDocChapters(book_id: number): Promise<ApiResponse<DocumentChapters>> {
    const answer = await ask('/api/rdx/chapters', { book_id })
    // Rejects an answer without a book, so that callers can read data.book without a check of
    // their own.
    if (!answer.data?.book) throw new TypeError('no book')
    return { ...answer, data: answer.data }
  },
  fetchDocCatalogs: (query: CatalogsQuery): Promise<ApiResponse<DocumentCatalogs>> => ask('/api/rdx/chapter/catalogs', query),
  // The flag and the shape of the query have to agree, column_id for a zone and chapter_id for a
  // chapter. The types accept either shape with either flag.
  fetchDocuments: (isZone: boolean, query: ChapterDocuments | ZoneDocuments): Promise<ApiResponse<DocumentPage>> =>
    ask(isZone ? '/api/rdx/zone/documents' : '/api/rdx/chapter/documents', query),
  fetchDocDetail: (document_id: string): Promise<ApiResponse<DocumentDetail>> => ask('/api/rdx/document/detail', { document_id }),
  createDownloadRecord: (document_id: number, document_title: string) => ask('/api/rdx/download/create', { document_id, document_title }),
  unzipDocument: (document_id: number) => ask('/api/rdx/document/unzip', { document_id }),
  listDocumentFiles: (document_id: number): Promise<ApiResponse<DocumentFile[] | null>> => ask('/api/rdx/document/file/list', { document_id }),
  // Takes the whole entry but sends only path and name, so fields added later, such as tempPath in
  // docDownload, stay behind.
  getDocumentDownloadUrl: (document_id: number, { filepath, filename }: DocumentFile): Promise<ApiResponse<{ download_url: string }>> =>
    ask('/api/rdx/document/download', { document_id, filepath, filename }),
  listDownloadRecords: (page: number): Promise<ApiResponse<DocumentDownloadRecord[] | null>> => ask('/api/rdx/download/records', { page, rows: RECORDS_A_PAGE }),
}

export type DocumentApi = typeof documentApi
