import type { FastifyInstance } from 'fastify'

/** The longest text with all that is known of its characters takes 400 kB; uploads are forms, which have a limit of their own. */
export const LARGEST_CALL = 4 * 1024 * 1024

/** A teacher's text has forty for each character, as it is handed in, and may have five thousand characters. */
const MOST_VALUES = 200_000

export const tooMuch = () => Object.assign(new Error('The body holds too much'), { statusCode: 413 })

/** Millions of values keep everybody waiting while one body is read. So they are counted first, by the marks before them. */
export function limitBodies(app: FastifyInstance): void {
  const read = app.getDefaultJsonParser('error', 'error')
  app.addContentTypeParser<string>('application/json', { parseAs: 'string' }, (request, body, done) => {
    if (body.split(/[,[{]/, MOST_VALUES + 1).length > MOST_VALUES) return done(tooMuch())
    void read(request, body, done)
  })
}
