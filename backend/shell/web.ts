import { readdirSync, readFileSync } from 'node:fs'
import { basename } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { FastifyInstance, FastifyReply } from 'fastify'
import { defineFamily, Refusal } from '../family.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'

interface WebText { title: string, content: string }
interface Message { topic: string, text: string, contact: string, at: number }

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))
export const messages = defineCollection<Message>('messages')

const MORE = '<p><a href="/web/help.html">更多帮助</a></p>'
/** These pages have no code, and what they show may come from elsewhere. */
const RULES = "script-src 'none'; object-src 'none'; base-uri 'none'"
const layout = readFileSync(here('./pages/web/layout.html'), 'utf8')
const readingCard = readFileSync(here('./pages/web/reading-card.svg'))

function readTexts(folder: string, names: string[]): Map<string, WebText> {
  return new Map(names.map((name) => {
    const content = readFileSync(here(`${folder}/${name}`), 'utf8')
    return [basename(name, '.html'), { title: /<h1>(.+?)<\/h1>/.exec(content)![1]!, content }]
  }))
}

const pages = readTexts('./pages/web', ['about', 'agreement', 'cooperation', 'feedback', 'help', 'official-account', 'privacy', 'received'].map(name => `${name}.html`))
const articles = readTexts('./pages/web/articles', readdirSync(here('./pages/web/articles')))

function send(reply: FastifyReply, { title, content }: WebText) {
  const parts: Record<string, string> = { title, content }
  return reply.type('text/html; charset=utf-8').headers({ 'cache-control': 'no-cache', 'content-security-policy': RULES }).send(layout.replace(/\{(title|content)\}/g, (_, part) => parts[part]!))
}

/** Bytes, of which a Chinese character takes nine here. The page lets nobody write more than half of it. */
const LARGEST_MESSAGE = 20_000

function keepMessage(form: URLSearchParams, world: World): boolean {
  // Browsers send a line break as two characters, and the page counts it as one.
  const read = (name: string, most: number) => (form.get(name) ?? '').replaceAll('\r\n', '\n').trim().slice(0, most)
  const text = read('text', 1000)
  if (!text) return false
  messages(world).put(messages(world).nextId(), { topic: read('topic', 20), text, contact: read('contact', 100), at: Date.now() })
  return true
}

function servePages(app: FastifyInstance, world: World): void {
  for (const [name, page] of pages) app.get(`/web/${name}.html`, (_, reply) => send(reply, page))
  app.get('/web/reading-card.svg', (_, reply) => reply.type('image/svg+xml').send(readingCard))
  app.get('/inside-page/article/:id', (request, reply) => {
    const article = articles.get((request.params as { id: string }).id)
    return article ? send(reply, { ...article, content: article.content + MORE }) : reply.callNotFound()
  })
  // In a scope of its own: nobody else takes such forms.
  void app.register(async (scope) => {
    scope.addContentTypeParser('application/x-www-form-urlencoded', { parseAs: 'string' }, (_, body, done) => done(null, new URLSearchParams(String(body))))
    scope.post('/web/feedback.html', { bodyLimit: LARGEST_MESSAGE }, (request, reply) => {
      const isKept = request.body instanceof URLSearchParams && keepMessage(request.body, world)
      return reply.redirect(isKept ? '/web/received.html' : '/web/feedback.html', 303)
    })
  })
}

/** The pages around the app: its rules, help, articles, and what people write to us. */
export const family = defineFamily({
  anyone: {
    '/api/product/inside/page/get': ({ params }) => {
      const article = articles.get(String(params.id))
      if (!article) throw new Refusal(404, '没有找到这篇文章')
      return { id: params.id, ...article }
    },
  },
  folders: { '/web/pictures/': here('../../src/artwork/mascot') },
  http: servePages,
  controls: {
    messages: (_, world) => messages(world).list(),
  },
})
