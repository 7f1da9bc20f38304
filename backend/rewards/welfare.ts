import { fileURLToPath } from 'node:url'
import { defineFamily } from '../family.ts'
import { type WelfareTask, welfareTasks } from './welfareTasks.ts'
import type { World } from '../world.ts'

const PICTURES = '/assets/vxbl/welfare/'
const isPageOfApp = (address: string) => /^\/(?:pages|pkg\w*)\//.test(address)

const withAddresses = (task: WelfareTask, { origin }: World) => ({
  ...task,
  image: `${origin}${PICTURES}${task.image}.png`,
  target_url_yw: isPageOfApp(task.target_url_yw) ? task.target_url_yw : origin + task.target_url_yw,
})

/** What pupils and their parents get for free, and what for. */
export const family = defineFamily({
  signedIn: { '/api/product/tasks/list': ({ world }) => welfareTasks.map(task => withAddresses(task, world)) },
  folders: { [PICTURES]: fileURLToPath(new URL('../assets/welfare', import.meta.url)) },
})
