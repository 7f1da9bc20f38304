import { fileURLToPath } from 'node:url'
import { type Call, defineFamily, Refusal } from '../family.ts'
import { countFriends } from './invitations.ts'
import { type WelfareItem, welfareItems } from './welfareItems.ts'
import { type WelfareTask, welfareTasks } from './welfareTasks.ts'
import type { World } from '../world.ts'

const PICTURES = '/assets/vxbl/welfare/'
const isPageOfApp = (address: string) => /^\/(?:pages|pkg\w*)\//.test(address)

const withAddresses = (task: WelfareTask, { origin }: World) => ({
  ...task,
  image: `${origin}${PICTURES}${task.image}.png`,
  target_url_yw: isPageOfApp(task.target_url_yw) ? task.target_url_yw : origin + task.target_url_yw,
})

const pictureOf = ({ picture }: WelfareItem, { origin }: World) => `${origin}${PICTURES}${picture}.png`

const itemsFor = ({ params, world }: Call) => welfareItems
  .filter(({ grades }) => grades.includes(Number(params.grade_id)))
  .map(item => ({ id: item.id, title: item.title, thumbnail: pictureOf(item, world) }))

function itemDetails({ params, user, world }: Call) {
  const item = welfareItems.find(({ id }) => id === Number(params.id))
  if (!item) throw new Refusal(404, '这份资料已经下架了')
  const { id, title, about, inside, friends } = item
  const picture = pictureOf(item, world)
  return {
    id,
    content: `<h2>${title}</h2><p>${about}</p><p><img src="${picture}" alt="${title}"></p><h3>里面有什么</h3><ul>${inside.map(part => `<li>${part}</li>`).join('')}</ul>`,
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
