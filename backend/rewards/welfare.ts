/*
 * Turns the fixed tables of tasks and study materials into answers for signed-in callers. The
 * tables name pictures without folder or host, so the answers build full addresses from the
 * world's origin, and the family serves the same path as a folder. The list holds the items of one
 * grade, and an item's details add how many friends the caller has brought.
 */
import { fileURLToPath } from 'node:url'
import type { WelfareTask } from '../../src/components/rewards/answers.ts'
import type { WelfareItem as ShownItem, WelfareListItem } from '../../src/rewards/welfare/answers.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { countFriends } from './invitations.ts'
import { type WelfareItem, welfareItems } from './welfareItems.ts'
import { welfareTasks } from './welfareTasks.ts'
import type { World } from '../world.ts'

const PICTURES = '/assets/vxbl/welfare/'
/**
 * /pkgReading/pages/list/index is a page of the app and stays as it is, while
 * /web/official-account.html gets this server's origin in front.
 */
const isPageOfApp = (address: string) => /^\/(?:pages|pkg\w*)\//.test(address)

const withAddresses = ({ image, target_url_yw, ...task }: Whole<WelfareTask>, { origin }: World): Whole<WelfareTask> => ({
  ...task,
  image: `${origin}${PICTURES}${image}.png`,
  target_url_yw: isPageOfApp(target_url_yw) ? target_url_yw : origin + target_url_yw,
})

const pictureOf = ({ picture }: WelfareItem, { origin }: World) => `${origin}${PICTURES}${picture}.png`

/**
 * A missing or unreadable grade becomes NaN, which is in no item's grades, so the list is empty.
 * Grade 1 gets three items, the other primary grades four.
 */
const itemsFor = ({ params, world }: Call) => welfareItems
  .filter(({ grades }) => grades.includes(Number(params.grade_id)))
  .map((item): Whole<WelfareListItem> => ({ id: item.id, title: item.title, thumbnail: pictureOf(item, world) }))

function itemDetails({ params, user, world }: Call): Whole<ShownItem> {
  // The grade plays no part here: an item opens by its id alone.
  const item = welfareItems.find(({ id }) => id === Number(params.id))
  if (!item) throw new Refusal(404, '这份资料已经下架了')
  const { id, title, about, inside, sheet, friends } = item
  const picture = pictureOf(item, world)
  return {
    id,
    // The picture comes last: on a small phone it would push the words below the buttons.
    content: `<h2>${title}</h2><p>${about}</p><ul><li>${inside}</li><li>就在首页的“精品资料”里，叫“${sheet}”，人人可以打印</li></ul><p><img src="${picture}" alt="${title}"></p>`,
    invite_count: countFriends(world, user.userid),
    user_amount: friends,
    share_title: `帮我点一下，一起免费领《${title}》`,
    share_image: picture,
    share_path: '/pkgMember/pages/welfareDetail/index',
  }
}

/** What pupils and their parents get for free, and what for. */
export const family = defineFamily({
  signedIn: {
    '/api/product/tasks/list': ({ world }) => welfareTasks.map(task => withAddresses(task, world)),
    '/api/product/welfare/list': itemsFor,
    '/api/product/welfare/item': itemDetails,
  },
  folders: { [PICTURES]: fileURLToPath(new URL('../assets/welfare', import.meta.url)) },
})
