import type { FastifyRequest } from 'fastify'
import { isPass, passUntil, sealOf } from '../secret.ts'
import type { World } from '../world.ts'

const PRIVATE = 'private/'
const HOUR = 60 * 60
const now = () => Date.now() / 1000

const folderOf = (userid: number) => `${PRIVATE}vxbl/${userid}/`

/** Recordings of texts and words lie in the pupil's folder below what was read: "read/soe/extra/100001/500101/1798675200000.mp3". */
const recording = /^((?:read|recite)\/.+\/(\d+)\/)\d+\/\d+\.mp3$/

/** The folder that only its pupil fills and may look into. Without one, everybody may read the object. */
const ownersFolder = (key: string): string | undefined => /^private\/vxbl\/\d+\//.exec(key)?.[0] ?? recording.exec(key)?.[1]

export const isOwnKey = (userid: number, key: string) => key.startsWith(folderOf(userid)) || recording.exec(key)?.[2] === String(userid)

/** The key of a pupil's private file, from its address or the key itself. Anything else has none. */
export function ownFile(userid: number, address: unknown): string | undefined {
  const path = /^(?:https?:\/\/[^/?#]+\/(?:[^?#]*\/)?)?(private(?:\/[\w-][\w.-]*)+)(?:[?#].*)?$/.exec(String(address))?.[1]
  return path?.startsWith(folderOf(userid)) ? path : undefined
}

/** An address that opens the pupil's private file for some hours, whoever has it. Whole hours, so that browsers keep what they have. */
export function fileAddress(world: World, userid: number, address: unknown): string {
  const key = ownFile(userid, address)
  if (!key) return ''
  const expires = (Math.floor(now() / HOUR) + 6) * HOUR
  return `${world.origin}/cos/${key}?expires=${expires}&signature=${sealOf(world, `${key} ${expires}`)}`
}

/** Who has uploaded something hears and sees it at its plain address, too: pages show files before they are handed in. */
export function ownerCookie(world: World, key: string): string {
  const folder = ownersFolder(key)!
  const expires = Math.floor(now()) + 24 * HOUR
  const path = folder.split('/').map(encodeURIComponent).join('/')
  return `voxbell-files=${passUntil(world, folder, expires)}; Path=/cos/${path}; Max-Age=${24 * HOUR}; HttpOnly; SameSite=Lax`
}

export function mayRead(world: World, key: string, { query, headers }: FastifyRequest): boolean {
  const folder = ownersFolder(key)
  if (!folder) return !key.startsWith(PRIVATE)
  const { expires, signature } = query as Record<string, string>
  const [, pass] = /(?:^|; )voxbell-files=([\w.]+)/.exec(headers.cookie ?? '') ?? []
  return isPass(world, key, `${expires}.${signature}`) || isPass(world, folder, pass)
}
