import type { FastifyRequest } from 'fastify'
import { isPass, passUntil, sealOf } from '../secret.ts'
import type { World } from '../world.ts'

const PRIVATE = 'private/'
const HOUR = 60 * 60
const now = () => Date.now() / 1000

const folderOf = (userid: number) => `${PRIVATE}vxbl/${userid}/`

/** Recordings of texts and words lie in the pupil's folder below what was read; under any other key somebody's could be replaced. */
export const isOwnRecordingKey = (userid: number, key: string) => new RegExp(`^(?:read|recite)/.+/${userid}/\\d+/\\d+\\.mp3$`).test(key)

export const isOwnKey = (userid: number, key: string) => key.startsWith(folderOf(userid)) || isOwnRecordingKey(userid, key)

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

/** Who has uploaded sees the own files at their plain addresses, too: pages show them before they are handed in. */
export function ownerCookie(world: World, userid: number): string {
  const expires = Math.floor(now()) + 24 * HOUR
  return `voxbell-files=${passUntil(world, folderOf(userid), expires)}; Path=/cos/${folderOf(userid)}; Max-Age=${24 * HOUR}; HttpOnly; SameSite=Lax`
}

export function mayRead(world: World, key: string, { query, headers }: FastifyRequest): boolean {
  if (!key.startsWith(PRIVATE)) return true
  const { expires, signature } = query as Record<string, string>
  const [, pass] = /(?:^|; )voxbell-files=([\w.]+)/.exec(headers.cookie ?? '') ?? []
  const [folder = ''] = /^private\/vxbl\/\d+\//.exec(key) ?? []
  return isPass(world, key, `${expires}.${signature}`) || !!folder && isPass(world, folder, pass)
}
