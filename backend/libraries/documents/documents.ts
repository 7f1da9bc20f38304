/*
 * Serves printable documents: lists by chapter or zone, previews as pictures, and the files
 * themselves. The calls only hand out addresses under ADDRESS; the routes in serveFiles take these
 * apart again and draw or make what they name. Files are listed once a document has been prepared,
 * so unzip comes before file/list, and the filepath from that list goes into the download call.
 * Looking is open to anyone, while preparing, fetching addresses and keeping records need a
 * signed-in user.
 */
import type { FastifyInstance, FastifyReply } from 'fastify'
import type { DocumentBook, DocumentCatalogs, DocumentChapters, DocumentDetail, DocumentFile, DocumentItem, DocumentPage, DocumentPreview } from '../../../src/libraries/documents/answers.ts'
import type { Book } from '../../content/books.ts'
import { count } from '../../core/statistics.ts'
import { type Call, defineFamily, type Params, Refusal, type Whole } from '../../family.ts'
import { amount, onePage } from '../../params.ts'
import { sendObject } from '../../storage/objects.ts'
import type { World } from '../../world.ts'
import { downloadsOf, noteDownload } from './downloads.ts'
import { shareCard } from './lessonSlides.ts'
import { isPrepared, keptDrawing, keptFile, prepare } from './prepared.ts'
import { chapter, chaptersOf, findDocument, findTextbook, hasTag, type StudyDocument, tagsOf, zone, zoneNames } from './shelf.ts'

/**
 * Both the addresses handed out and the routes are built on this, so the two can't drift apart.
 */
const ADDRESS = '/cos/yw-static/papers'

/**
 * The address holds positions, not names: preview-0-2.png is the third page of the first preview.
 * Another order of previews or pages changes what an address shows.
 */
const previewsOf = ({ origin }: World, document: StudyDocument) => document.previews().map(({ title, file_type, pages }, place): Whole<DocumentPreview> => ({
  title, file_type, preview_files: pages.map((_, page) => ({ url: `${origin}${ADDRESS}/${document.id}/preview-${place}-${page}.png` })),
}))

/**
 * Some files bring their size along. The others have to be made to learn it, and so listing them
 * can take as long as making them.
 */
async function filesOf(world: World, document: StudyDocument): Promise<DocumentFile[]> {
  return await Promise.all(document.files().map(async file => ({
    filename: file.filename,
    filepath: file.filename,
    size: 'size' in file ? file.size : (await keptFile(world, document, file)).size,
  })))
}

const bookRecord = ({ book_id, book_name, stage_id, grade_id, term }: Book): Whole<Omit<DocumentBook, 'chapter_name' | 'tag_name'>> => ({
  book_id, book_name, stage_id, subject_id: 1, subject_name: '语文', book_version_id: 1, version_name: '通用版', pv_grade_id: grade_id, pv_term: term,
})

/** Of a book, of which a chapter or a zone is open. */
const opened = (book: Book, place: Pick<DocumentBook, 'chapter_name' | 'tag_name'>) => ({ ...bookRecord(book), ...place })

/**
 * Refuses what isn't found, so callers can go on without a check of their own.
 */
function textbook({ book_id }: Params): Book {
  const book = findTextbook(Number(book_id))
  if (!book) throw new Refusal(404, '没有找到这本教材的资料')
  return book
}

function wantedDocument({ document_id }: Params): StudyDocument {
  const document = findDocument(Number(document_id))
  if (!document) throw new Refusal(404, '没有找到这份资料')
  return document
}

function catalogs({ params }: Call<unknown>): Whole<DocumentCatalogs> {
  // Without a chapter and a zone there is nothing to list.
  if (!params.chapter_id && !params.tag_id) return { book: {}, tagList: [] }
  const book = textbook(params)
  if (params.action === 'chapter') {
    // An unknown chapter isn't refused, unlike an unknown book: it has an empty name and no tags.
    const { name, documents } = chapter(Number(params.chapter_id)) ?? { name: '', documents: [] }
    return { book: opened(book, { chapter_name: name }), tagList: tagsOf(documents) }
  }
  // The zone is narrowed to the grade and term of the open book, so one tag_id can lead to other
  // documents in another book.
  const documents = zone(Number(params.tag_id), book.grade_id, book.term)
  return { book: opened(book, { tag_name: zoneNames[params.tag_id] ?? '' }), tagList: tagsOf(documents) }
}

/** As wide as the app shows a first page in its lists. */
const THUMBNAIL = 600

/** No call gets more than the app asks for: each document's first page is drawn. */
const PAGE = 10

function listed({ params, world }: Call<unknown>, all: StudyDocument[]): Whole<DocumentPage> {
  // Filtered before paging, so total counts what fits the tag: with 7 documents and 3 a page, the
  // third page lists one and still says 7.
  const documents = all.filter(document => hasTag(document, Number(params.tag_id)))
  return {
    total: documents.length,
    documents: onePage(documents, params.page, amount(params.count, PAGE) || PAGE).map((document): Whole<DocumentItem> => {
      // Drawn while the answer is on its way.
      const [first] = document.previews().flatMap(({ pages }) => pages)
      // Not awaited, so the list needn't wait for the drawing. The empty catch is needed, as an
      // unhandled rejection ends a Node process by default; the picture route asks for the drawing
      // again and meets a lasting error itself.
      if (first) keptDrawing(world, first, THUMBNAIL).catch(() => {})
      // All previews are counted in preview_count, though only the address of the very first page
      // is sent.
      const pages = previewsOf(world, document).flatMap(({ preview_files }) => preview_files)
      const { id, title, file_type, rank } = document
      return { id, title, file_type, rank, previews: pages.slice(0, 1).map(({ url }) => url), preview_count: pages.length }
    }),
  }
}

/**
 * The previews can be seen at once; fifles stays empty until the document is prepared.
 */
function detail({ params, world }: Call<unknown>): Whole<DocumentDetail> {
  const document = wantedDocument(params)
  return {
    id: document.id,
    title: document.title,
    previews: previewsOf(world, document),
    fifles: isPrepared(world, document) ? document.files().map(({ filename }) => ({ filename })) : [],
  }
}

function fileAddress({ params, world }: Call) {
  const document = wantedDocument(params)
  // The filepath is only compared with the document's own file names and never opened as a path.
  // filesOf gives the filename as filepath, so entries of its list are found here.
  const file = document.files().find(({ filename }) => filename === params.filepath)
  if (!file) throw new Refusal(404, '没有找到这个文件')
  return { download_url: `${world.origin}${ADDRESS}/${document.id}/files/${encodeURIComponent(file.filename)}` }
}

function noteForUser({ params, user, world }: Call): void {
  // An unknown document is refused while the arguments are worked out, so it is neither noted nor
  // counted.
  noteDownload(world, user.userid, wantedDocument(params))
  count(world, user.userid, { download_count: 1 })
}

const records = ({ params, user, world }: Call) => onePage(downloadsOf(world, user.userid), params.page, amount(params.rows, 100) || 10)

/**
 * Widths are rounded up to a multiple of STEP and end at WIDEST: 601 becomes 800 and 3000 becomes
 * 1600. Without a width, 794 leads to 800. THUMBNAIL is such a multiple too, so the page drawn
 * ahead for a list is one that a request can ask for.
 */
const [STEP, WIDEST] = [200, 1600]

/** The object storage makes pictures smaller on request; the width is all that matters here. Each size is drawn and kept, so there are only a few. */
const widthAsked = (process = '') => Math.min(WIDEST, STEP * Math.ceil((Number(/\bw_(\d{2,4})\b/.exec(process)?.[1]) || 794) / STEP))

function serveFiles(app: FastifyInstance, world: World): void {
  interface Asked { Params: { id: string, name: string }, Querystring: { 'x-oss-process'?: string } }
  const missing = (reply: FastifyReply) => reply.callNotFound()

  app.get('/cos/common/images/yw_share.png', async (request, reply) =>
    sendObject(request, reply, await keptDrawing(world, shareCard, 500)))

  app.get<Asked>(`${ADDRESS}/:id/:name`, async (request, reply) => {
    const document = findDocument(Number(request.params.id))
    // A name of another form gives no positions; Number then makes NaN of them, no drawing is
    // found and the answer is 404.
    const [, place, page] = /^preview-(\d+)-(\d+)\.png$/.exec(request.params.name) ?? []
    const drawing = document?.previews()[Number(place)]?.pages[Number(page)]
    if (!document || !drawing) return missing(reply)
    return sendObject(request, reply, await keptDrawing(world, drawing, widthAsked(request.query['x-oss-process'])))
  })

  app.get<Asked>(`${ADDRESS}/:id/files/:name`, async (request, reply) => {
    const { id, name } = request.params
    const document = findDocument(Number(id))
    // Fastify has already decoded the name from the address, so it is compared with the plain
    // filename.
    const file = document?.files().find(({ filename }) => filename === name)
    if (!document || !file) return missing(reply)
    // Header values can't hold Chinese characters, so the name goes into filename* as
    // percent-encoded UTF-8.
    reply.header('content-disposition', `attachment; filename*=UTF-8''${encodeURIComponent(name)}`)
    // A file with madeIn brings its own way of being made in the blobs; any other is made and kept
    // by keptFile.
    return sendObject(request, reply, 'madeIn' in file ? file.madeIn(world.blobs) : await keptFile(world, document, file))
  })
}

/** Worksheets and other documents to print, which parents and teachers find by textbook. */
export const family = defineFamily({
  anyone: {
    '/api/rdx/chapters': ({ params }): Whole<DocumentChapters> => {
      const book = textbook(params)
      return { book: bookRecord(book), chapter: chaptersOf(book) }
    },
    '/api/rdx/chapter/catalogs': catalogs,
    '/api/rdx/chapter/documents': call => listed(call, chapter(Number(call.params.chapter_id))?.documents ?? []),
    '/api/rdx/zone/documents': call => listed(call, zone(Number(call.params.column_id), Number(call.params.grade_id), Number(call.params.term))),
    '/api/rdx/document/detail': detail,
  },
  signedIn: {
    '/api/rdx/download/create': noteForUser,
    '/api/rdx/document/unzip': ({ params, world }) => prepare(world, wantedDocument(params)),
    '/api/rdx/document/file/list': async ({ params, world }) => {
      // An unknown document is refused with 404, while one that isn't ready yet gives an empty
      // list, so the app can tell the two apart.
      const document = wantedDocument(params)
      return isPrepared(world, document) ? await filesOf(world, document) : []
    },
    '/api/rdx/document/download': fileAddress,
    '/api/rdx/download/records': records,
  },
  http: serveFiles,
})
