import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import { defineFamily } from '../family.ts'
import { createCredentials } from './credentials.ts'
import { isObjectKey, sendObject, typeOf } from './objects.ts'
import type { World } from '../world.ts'

const credentials = createCredentials()

const refuse = (reply: FastifyReply, code: number, reason: string) => reply.code(code).type('text/plain; charset=utf-8').send(reason)

/** Node reads multipart forms itself. */
const readForm = ({ headers, body }: FastifyRequest) =>
  new Response(body as Buffer<ArrayBuffer>, { headers: { 'content-type': headers['content-type']! } }).formData().catch(() => new FormData())

async function takeObject(request: FastifyRequest, reply: FastifyReply, { blobs }: World) {
  const form = await readForm(request)
  const text = (name: string) => String(form.get(name) ?? '')
  const reason = credentials.refusal(text('Signature'), text('x-cos-security-token'))
  if (reason) return refuse(reply, 403, reason)

  const [key, file] = [text('key'), form.get('file')]
  if (!isObjectKey(key) || !(file instanceof Blob)) return refuse(reply, 400, 'A key and a file are needed')
  blobs.put(key, Buffer.from(await file.arrayBuffer()), typeOf(key))
  return reply.code(text('success_action_status') === '200' ? 200 : 204).send()
}

function serveObjects(app: FastifyInstance, world: World): void {
  app.get('/cos/*', (request, reply) => {
    const key = (request.params as Record<string, string>)['*']!
    const object = isObjectKey(key) ? world.blobs.get(key) : null
    return object ? sendObject(request, reply, object) : reply.callNotFound()
  })
  // In a scope of its own: nobody else takes forms.
  void app.register(async (scope) => {
    scope.addContentTypeParser('multipart/form-data', { parseAs: 'buffer' }, (_, body, done) => done(null, body))
    scope.post('/cos/', (request, reply) => takeObject(request, reply, world))
  })
}

/** The object storage, and the temporary right to upload to it. */
export const family = defineFamily({
  signedIn: {
    '/api/tool/sts': () => ({ bucketName: 'voxbell', region: 'local', ...credentials.issue() }),
  },
  http: serveObjects,
})
