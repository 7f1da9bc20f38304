import { copyFileSync, existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { type Call, defineFamily } from '../family.ts'
import type { World } from '../world.ts'

interface Advert {
  id: number
  image_url: string
  /** For places wider than a phone: as high as the other, up to 1800 units wide, and cut off on the right. */
  wide_image_url?: string
  [field: string]: unknown
}

/** All adverts, and which of them each place in the app shows. */
interface Plan { adverts: Advert[], placements: Record<string, number[]> }

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))
const fileOf = ({ data }: World) => join(data, 'adverts.json')

/** The file may be edited at any time, so it is read for each call; the app asks only once in a while. */
function readPlan(world: World): Plan {
  try {
    return JSON.parse(readFileSync(fileOf(world), 'utf8')) as Plan
  }
  catch (error) {
    console.error(`${fileOf(world)} can't be read, so no adverts are shown:`, error)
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

/** Adverts by placement. What is shown stands in `adverts.json` in the data folder. */
export const family = defineFamily({
  signedIn: { '/api/product/advert/get': advertsFor },
  // For the study group of the region. The address of a pupil on this machine belongs to none.
  anyone: { '/api/product/user/ip/info': () => ({ province: '' }) },
  folders: { '/assets/vxbl/adverts/': here('../assets/adverts') },
  http(_, world) {
    if (!existsSync(fileOf(world))) copyFileSync(here('./adverts.json'), fileOf(world))
  },
})
