import { createHash } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { type Call, defineFamily } from '../family.ts'
import type { World } from '../world.ts'

interface Advert {
  id: number
  name?: string
  image_url: string
  /** For places wider than a phone: as high as the other, up to 1800 units wide, and cut off on the right. */
  wide_image_url?: string
  /** In design units. */
  width: number
  height: number
  /** "custom" is left to the page that shows the advert. */
  nav_type: 'navigate' | 'switchTab' | 'redirect' | 'miniapp' | 'follow_official' | 'group_chat' | 'custom'
  nav_path?: string
  nav_appid?: string
  /** Seconds until the advert may be shown again; without a number it always may. */
  frequency?: number | string
  /** Of the home page's popup: its place, whether it lacks a close button (2), and whether it is held instead of tapped (1). */
  pos?: 'top' | 'bottom' | 'center'
  show_close?: number
  can_longpress?: number
}

/** All adverts, and which of them each place in the app shows. */
interface Plan { adverts: Advert[], placements: Record<string, number[]> }

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))
const OURS = readFileSync(here('./adverts.json'), 'utf8')

/** Earlier servers laid a copy of their adverts into the data folder, which nobody edited. By the beginnings of their SHA-256. */
const EARLIER_COPIES = ['81be0e2f', 'b02af2e6', '2dbf7050', 'e5db6f4b']

const isEarlierCopy = (text: string) => EARLIER_COPIES.includes(createHash('sha256').update(text).digest('hex').slice(0, 8))

/** A file in the data folder takes the place of our adverts. It may be edited at any time, so it is read for each call; the app asks only once in a while. */
function readPlan({ data }: World): Plan {
  const file = join(data, 'adverts.json')
  try {
    const theirs = existsSync(file) ? readFileSync(file, 'utf8') : OURS
    return JSON.parse(isEarlierCopy(theirs) ? OURS : theirs) as Plan
  }
  catch (error) {
    console.error(`${file} can't be read, so no adverts are shown:`, error)
    return { adverts: [], placements: {} }
  }
}

function advertsFor({ params, user, world }: Call): Advert[] {
  if (user.channel_group === 'pmwq' && user.is_vip && !user.is_paid) return []
  const { adverts, placements } = readPlan(world)
  const address = (path: string) => new URL(path, world.origin).href
  const wanted = Object.hasOwn(placements, String(params.code)) ? placements[String(params.code)]! : []
  return wanted
    .flatMap(id => adverts.find(advert => advert.id === id) ?? [])
    .map(advert => ({ ...advert, image_url: address(advert.image_url), wide_image_url: advert.wide_image_url && address(advert.wide_image_url) }))
}

/** Adverts by placement. */
export const family = defineFamily({
  signedIn: { '/api/product/advert/get': advertsFor },
  // For the study group of the region. The address of a pupil on this machine belongs to none.
  anyone: { '/api/product/user/ip/info': () => ({ province: '' }) },
  folders: { '/assets/vxbl/adverts/': here('../assets/adverts') },
})
