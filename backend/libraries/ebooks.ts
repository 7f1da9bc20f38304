/*
 * Answers the app's calls about a textbook and also plays the publisher's host that those answers
 * point to. The access call gives a signed-in pupil a rid, a host and a token; the publisher's
 * GETs compute the token again from the ids in the query and answer only when both agree. Both
 * ways to a page end in the same function, whose answer carries a picture address that leads back
 * to the picture route below. Drawing starts while that answer is being built, so the picture may
 * be ready when the browser asks.
 */
import { createHash, createHmac, randomBytes } from 'node:crypto'
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import type { EbookAccess, EbookPageAnswer } from '../../src/libraries/reader/answers.ts'
import type { Account } from '../accounts.ts'
import { withAddresses } from '../content/addresses.ts'
import { texts } from '../content/texts.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { type Envelope, sendAnswer } from '../steering.ts'
import { sendObject } from '../storage/objects.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'
import { pictureOf, type PrintedBook, printedBook } from './textbook/book.ts'
import { cutClip } from './textbook/clips.ts'
import { allKept, keep } from './textbook/kept.ts'
import { drawnPicture, PICTURE_WIDTH } from './textbook/pictures.ts'
import { scramble } from './textbook/scramble.ts'
import { HEIGHT, WIDTH } from './textbook/sheet.ts'

// The textbooks that speak. Most pages come from the publisher, who knows a pupil by the book's token;
// here this server plays both parts.

const PICTURES = '/yw-static/ebook/pages'
/**
 * Sheet units to picture pixels. Page height and regions must both go through it, or the regions
 * would miss their lines.
 */
const SCALE = PICTURE_WIDTH / WIDTH

const keys = defineCollection<string>('publisher-key')
/**
 * Made at the first use and then read from the store. Another key would turn down every token
 * handed out before.
 */
const keyOf = (world: World) => keys(world).get('key') ?? keys(world).put('key', randomBytes(32).toString('hex'))

const sign = (world: World, text: string) => createHmac('sha256', keyOf(world)).update(text).digest('hex')
const resourceOf = (bookId: number) => `R${bookId}`
const readerOf = ({ userid }: Account) => `yw${userid}`
/**
 * Binds one resource to one reader: book 154302 and userid 7 sign "R154302 yw7". Issuing and
 * checking both come through here, so the two texts can't drift apart.
 */
const tokenOf = (world: World, resource: string, reader: string) => sign(world, `${resource} ${reader}`)

/** Some books are different, as those of a real publisher are. */
const peculiar: Record<number, (world: World) => Partial<Record<keyof EbookAccess, unknown>>> = {
  // Our own pages.
  154302: () => ({ third_party: 1 }),
  // Not yet for every device.
  146576: () => ({ third_party: '3' }),
  139276: ({ origin }) => ({ method: 'h5', buy_link: `${origin}/web/textbook/139276` }),
  // The older edition took its place.
  3002628: () => ({ book_id: 133168 }),
}

function find(id: unknown): PrintedBook {
  const found = printedBook(Number(id))
  if (!found) throw new Refusal(404, '这本教材还没有电子课本')
  return found
}

function access({ params, user, world }: Call): Whole<Omit<EbookAccess, 'outUserId'>> {
  const { book } = find(params.book_id)
  const differences: object = peculiar[book.book_id]?.(world) ?? {}
  // A replaced id must be known before rid and token are made. For 3002628 the rid becomes R133168
  // and the token is signed for that, while title and stage_id stay those of the book that was
  // asked for.
  const { book_id } = { book_id: book.book_id, ...differences }
  const rid = resourceOf(book_id)
  return {
    status: 'success', third_party: 2, method: '', buy_link: '', rid, res_id: book_id, title: book.book_name, version: '人教版', stage_id: book.stage_id,
    host: world.origin, token: tokenOf(world, rid, readerOf(user)), ...differences, book_id,
  }
}

const digestOf = (drawing: string) => createHash('sha256').update(drawing).digest('hex').slice(0, 8)

/** A page's own key. Every other one is negative. */
const keyOfPage = (pageNo: number) => (pageNo * 7919 % 60_000 + 1) * (pageNo % 2 ? 1 : -1)

function pageOf(world: World, { book, sheets }: PrintedBook, pageNo: number): Whole<EbookPageAnswer, 'pc' | 'rs'> | undefined {
  // Pages count from 1. Zero, a fraction, NaN or a number past the end finds no sheet, and the
  // callers turn that into a 404.
  const sheet = sheets[pageNo - 1]
  if (!sheet) return
  // The picture route builds this same text from the same sheet and number, so the digest in the
  // address stands for what will be drawn there.
  const drawing = pictureOf(sheet, pageNo)
  // It will be asked for in a moment.
  drawnPicture(world.blobs, drawing).catch(() => {})
  // Page 1 gets 7920, page 2 gets -15839. The remainder has 1 added before the sign, so the key of
  // a real page is never zero. The reader receives it as rs_num.
  const key = keyOfPage(pageNo)
  // Scaled and rounded to whole pixels first, scrambled last; rounding afterwards would work on
  // the scrambled number.
  const send = (coordinate: number) => scramble(Math.round(coordinate * SCALE), key)
  const regions = sheet.regions.map(({ x1, x2, y1, y2, pcno }) => ({ pcno, x1: send(x1), x2: send(x2), y1: send(y1), y2: send(y2) }))
  return {
    // Browsers keep a picture for an hour. Where the book gets another page, its regions mustn't lie on the old one.
    pageImgUrl: `${world.origin}/cos${PICTURES}/${book.book_id}/${pageNo}-${digestOf(drawing)}.png`,
    pageWidth: PICTURE_WIDTH,
    pageHeight: HEIGHT * SCALE,
    rs_num: key,
    // A page without anything to hear has no lists at all.
    pc: sheet.clips.length ? withAddresses(sheet.clips, world.origin) : undefined,
    rs: sheet.clips.length ? regions : undefined,
  }
}

function ownPage({ params, world }: Call) {
  // Dropping the first letter turns R154302 back into the book's number. A missing rid ends as NaN
  // and is refused by find.
  const page = pageOf(world, find(String(params.rid).slice(1)), Number(params.page))
  if (!page) throw new Refusal(404, '没有找到这一页')
  return page
}

type Query = Record<string, string | undefined>
const success = (data: unknown): Envelope => ({ code: 0, msg: 'ok', data })
const refusal = (code: number, msg: string): Envelope => ({ code, msg, data: null })

/** The publisher's calls: plain GETs with the book's token. */
const publisher: Record<string, (query: Query, world: World) => Envelope> = {
  '/api/reader/getPageInfo'({ resId = '', pageNo }, world) {
    const page = pageOf(world, find(resId.slice(1)), Number(pageNo))
    return page ? success(page) : refusal(404, '没有找到这一页')
  },
  '/api/reader/book-auth'({ bookId = '', userId = '' }, world) {
    const { book } = find(bookId.slice(1))
    // The word "rights" in front keeps this signature different from the reader's token for the
    // same two ids.
    return success(`《语文》${book.book_name} 正版授权 ${sign(world, `rights ${bookId} ${userId}`).slice(0, 16)}`)
  },
}

/** The publisher is another host than the app's, if only by its name. */
const allowTheApp = (reply: FastifyReply) => reply.headers({ 'access-control-allow-origin': '*', 'access-control-allow-headers': 'token', 'access-control-max-age': 7200 })

function serve(app: FastifyInstance, world: World): void {
  // Pages that are still being drawn need their folder.
  app.addHook('onClose', async () => void await allKept())
  for (const [path, answer] of Object.entries(publisher)) {
    // A GET with a token header from another origin makes the browser ask by OPTIONS first;
    // without this answer it would never send the GET.
    app.options(path, (_, reply) => allowTheApp(reply).code(204).send())
    app.get(path, (request, reply) => {
      allowTheApp(reply)
      const query = request.query as Query
      // The reader's name loses its two letters, so yw12 gives 12. A missing or unreadable one
      // gives null rather than NaN.
      const call = { path, params: query, headers: request.headers, userid: Number(query.userId?.slice(2)) || null }
      return sendAnswer(reply, world, call, () => {
        // A page call names its book as resId, book-auth as bookId. Changing either id or the
        // reader changes the expected token, and the answer is 401 before any book is looked up.
        const isKnown = request.headers.token === tokenOf(world, query.resId ?? query.bookId ?? '', query.userId ?? '')
        return isKnown ? answer(query, world) : refusal(401, '阅读凭证已失效，请重新打开课本')
      })
    })
  }

  app.get(`/cos${PICTURES}/:book/:page.png`, async (request: FastifyRequest<{ Params: { book: string, page: string } }>, reply) => {
    // Reading stops at the hyphen, so "12-0a1b2c3d" and the web edition's plain "12" both mean
    // page 12.
    const page = Number.parseInt(request.params.page, 10)
    const sheet = printedBook(Number(request.params.book))?.sheets[page - 1]
    return sheet ? sendKept(request, reply, await drawnPicture(world.blobs, pictureOf(sheet, page))) : reply.callNotFound()
  })
  app.get('/cos/yw-static/ebook/clips/:text/:part.mp3', async (request: FastifyRequest<{ Params: { text: string, part: string } }>, reply) => {
    const text = texts.find(({ name }) => name === request.params.text)
    const clip = text && await cutClip(text, request.params.part)
    // The cut sound is its own source for the key, so equal clips share one stored file. The
    // cutting itself happens at each request.
    return clip ? sendKept(request, reply, await keep(world.blobs, clip, 'audio/mpeg', () => clip)) : reply.callNotFound()
  })

  app.get('/web/textbook/:book', (request: FastifyRequest<{ Params: { book: string } }>, reply) => {
    const found = printedBook(Number(request.params.book))
    return found ? reply.type('text/html; charset=utf-8').send(webEdition(found)) : reply.callNotFound()
  })
}

/**
 * Within this hour a browser may not ask again; a changed drawing shows at once only because its
 * digest gives it a new address.
 */
const sendKept = (request: FastifyRequest, reply: FastifyReply, file: Parameters<typeof sendObject>[2]) => sendObject(request, reply, file, 'max-age=3600')

/** A book whose publisher has a reader of its own. */
const webEdition = ({ book, sheets }: PrintedBook) => `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${book.book_name}</title><style>body { margin: 0 } img { display: block; width: 100%; aspect-ratio: ${WIDTH} / ${HEIGHT} }</style>
${sheets.map((_, index) => `<img loading="lazy" alt="第${index + 1}页" src="/cos${PICTURES}/${book.book_id}/${index + 1}.png">`).join('\n')}</html>`

export const family = defineFamily({
  signedIn: {
    '/api/product/ebook/query': access,
    '/api/product/ebook/catalogs': ({ params }) => ({ list: find(params.id).chapters }),
    '/api/product/ebook/page/query': ownPage,
  },
  http: serve,
})
