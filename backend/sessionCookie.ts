import type { FastifyReply, FastifyRequest } from 'fastify'

const NAME = 'voxbell_session'

/** As long as browsers keep any: only the server knows when a session ends. */
const MOST_SECONDS = 400 * 24 * 60 * 60

/** With the answer to this call the app learns who it is for. */
export const ASKS_FOR_ITSELF = '/api/product/user/info/get'

/**
 * Browsers that forget what a site has stored keep this cookie. Only the app reads it: no call is let in by it.
 * One that the browser has already isn't sent again, or an answer on its way could undo a sign-out.
 */
export function keepSession({ headers, protocol }: FastifyRequest, reply: FastifyReply, token: string): void {
  const cookie = `${NAME}=${token}`
  if (headers.cookie?.split('; ').includes(cookie)) return
  const secure = protocol === 'https' || headers['x-forwarded-proto'] === 'https'
  reply.header('set-cookie', `${cookie}; Path=/; Max-Age=${MOST_SECONDS}; SameSite=Lax${secure ? '; Secure' : ''}`)
}
