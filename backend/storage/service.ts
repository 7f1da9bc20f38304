import multipart, { type MultipartFile } from '@fastify/multipart'
import type { FastifyError, FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import { defineFamily } from '../family.ts'
import { createCredentials } from './credentials.ts'
import { isObjectKey, sendObject, typeOf } from './objects.ts'
import { isOwnKey, mayRead, ownerCookie } from './rights.ts'
import type { World } from '../world.ts'

const credentials = createCredentials()

const refuse = (reply: FastifyReply, code: number, reason: string) => reply.code(code).type('text/plain; charset=utf-8').send(reason)

/** Videos may have 200 MB. */
const LARGEST = 200 * 1024 * 1024

/** The app sends five fields, a key of 1024 characters at most among them. They stand in the memory before anybody knows whose they are. */
const FORM = { fileSize: LARGEST, files: 1, fields: 10, fieldSize: 4096 }

/** The form's reader cuts off what is too much, and only says so afterwards. What can't be stored is read to its end: who is still sending wouldn't hear the answer. */
async function* whole(file: MultipartFile['file']) {
  try {
    yield* file.iterator({ destroyOnReturn: false })
  }
  finally {
    file.resume()
  }
  if (file.truncated) throw Object.assign(new Error('The file is too large'), { statusCode: 413 })
}

/** What is no whole form is the sender's fault; the form's reader takes it for an accident of ours. */
async function* partsOf(request: FastifyRequest) {
  try {
    yield* request.parts()
  }
  catch (error) {
    throw Object.assign(error as Error, { statusCode: (error as FastifyError).statusCode ?? 400 })
  }
}

/** A form names the key and the right to use it before the file comes. */
async function takeObject(request: FastifyRequest, reply: FastifyReply, world: World) {
  const fields = new Map<string, string>()
  for await (const part of partsOf(request)) {
    if (part.type === 'field') {
      fields.set(part.fieldname, String(part.value))
      continue
    }
    const text = (name: string) => fields.get(name) ?? ''
    const owner = credentials.check(text('Signature'), text('x-cos-security-token'))
    const reason = typeof owner === 'string' ? owner : isOwnKey(owner, text('key')) ? '' : 'The credentials hold for the own folder only'
    if (reason || typeof owner === 'string') {
      // Who is still sending wouldn't hear the answer.
      part.file.resume()
      return refuse(reply, 403, reason)
    }
    if (part.fieldname !== 'file' || !isObjectKey(text('key'))) break
    await world.blobs.receive(text('key'), whole(part.file), typeOf(text('key')))
    // Whoever deletes an account finds only the files that are there by then.
    if (!world.accounts.find(owner)) {
      await world.blobs.delete(text('key'))
      return refuse(reply, 403, 'The account was deleted')
    }
    void reply.header('set-cookie', ownerCookie(world, text('key')))
    return reply.code(text('success_action_status') === '200' ? 200 : 204).send()
  }
  return refuse(reply, 400, 'A key and a file are needed')
}

function serveObjects(app: FastifyInstance, world: World): void {
  app.get('/cos/*', (request, reply) => {
    const key = (request.params as Record<string, string>)['*']!
    if (!mayRead(world, key, request)) return refuse(reply, 403, 'The address is not signed, or no longer holds')
    const object = isObjectKey(key) ? world.blobs.find(key) : null
    return object ? sendObject(request, reply, object) : reply.callNotFound()
  })
  // In a scope of its own: nobody else takes forms.
  void app.register(async (scope) => {
    await scope.register(multipart, { limits: FORM })
    scope.post('/cos/', (request, reply) => takeObject(request, reply, world))
  })
}

/** The object storage, and the temporary right to upload to it. */
export const family = defineFamily({
  signedIn: {
    '/api/tool/sts': ({ user }) => ({ bucketName: 'voxbell', region: 'local', ...credentials.issue(user.userid) }),
  },
  http: serveObjects,
})
