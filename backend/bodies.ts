import type { FastifyInstance } from 'fastify'
import { tokenIn } from './accounts.ts'
import type { World } from './world.ts'

/** The longest text with all that is known of its characters takes 400 kB; uploads are forms, which have a limit of their own. */
export const LARGEST_CALL = 4 * 1024 * 1024

/** A teacher's text has forty for each character, as it is handed in, and may have five thousand characters. */
const MOST_VALUES = 200_000

/** Characters. Only who is signed in hands in more: some dozens of larger calls would keep everybody waiting for seconds. */
const LARGEST_OF_GUESTS = 250_000

export const tooMuch = () => Object.assign(new Error('The body holds too much'), { statusCode: 413 })
const signedOut = () => Object.assign(new Error('Nobody is signed in'), { statusCode: 401 })

/** Millions of values keep everybody waiting while one body is read. So they are counted first, by the marks before them. */
export function limitBodies(app: FastifyInstance, { accounts }: World): void {
  const read = app.getDefaultJsonParser('error', 'error')
  // Nothing is refused before all of it is there: who is still sending wouldn't hear the answer.
  app.addContentTypeParser<string>('application/json', { parseAs: 'string' }, (request, body, done) => {
    // Not too much: that would be a refusal, and the app gives up what a pupil did. Without a session it waits for the next sign-in.
    if (body.length > LARGEST_OF_GUESTS && !accounts.ofToken(tokenIn(request.headers))) return done(signedOut())
    if (body.split(/[,[{]/, MOST_VALUES + 1).length > MOST_VALUES) return done(tooMuch())
    void read(request, body, done)
  })
}
