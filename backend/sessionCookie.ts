import type { FastifyReply, FastifyRequest } from 'fastify'
import { SESSION_LIFETIME } from './accounts.ts'

const NAME = 'voxbell_session'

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
  reply.header('set-cookie', `${cookie}; Path=/; Max-Age=${SESSION_LIFETIME / 1000}; SameSite=Lax${secure ? '; Secure' : ''}`)
}
