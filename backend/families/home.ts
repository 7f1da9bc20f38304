/*
 * Remembers who invited a pupil, and serves the reference book's description and the home
 * pictures. Invitations are stored under the invited pupil's userid, and the control lists them.
 */
import { fileURLToPath } from 'node:url'
import type { Account } from '../accounts.ts'
import { type Call, defineFamily } from '../family.ts'
import type { World } from '../world.ts'

interface Invitation { inviter: string, invited: number, from: string, at: number }

const invitations = ({ store }: World) => store.collection<Invitation>('invitations')

/** A pupil came by somebody's invitation. The first one counts. */
function invite({ params, user, world }: Call<Account | null>): void {
  const inviter = String(params.invite_user_id ?? '')
  // Guests, a missing inviter and pupils naming themselves are passed over without an error. The
  // userid is a number and the inviter text, so it is converted before comparing. A second
  // invitation finds the first one's row and changes nothing.
  if (!user || !inviter || inviter === String(user.userid) || invitations(world).get(user.userid)) return
  invitations(world).put(user.userid, { inviter, invited: user.userid, from: String(params.pv_uid ?? ''), at: Date.now() })
}

/** The reading book beside the first textbook. */
const referenceBook = (world: World) => ({
  book_cover: `${world.origin}/assets/orvl/images/rhymes.png`,
  book_title: '拼音儿歌',
  book_desc: '一天一首，唱着就把拼音学会了',
})

export const family = defineFamily({
  anyone: { '/api/product/user/invitations/store': invite },
  files: { '/qz-config/vxbl/reference-book/1.json': referenceBook },
  folders: { '/assets/orvl/images/': fileURLToPath(new URL('../assets/home', import.meta.url)) },
  controls: { invitations: (_, world) => invitations(world).list() },
})
