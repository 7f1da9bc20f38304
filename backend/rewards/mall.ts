/*
 * Lets pupils browse goods, wish for one, exchange points for them and put on the decorations they
 * own. Who is meant comes from the signed-in user, and the points account is read with accountOf,
 * changed in memory and written back whole with keepAccount. A Refusal thrown on the way skips
 * that final write, so checks and payment come before it. Pictures are stored as paths and get the
 * server's origin when goods are listed.
 */
import { fileURLToPath } from 'node:url'
import { type ExchangeAdRow, GOODS, type PointsGoods } from '../../src/rewards/points/shared/records.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { amount, onePage } from '../params.ts'
import type { World } from '../world.ts'
import { COVERS, findGoods, type Goods, goods, isDecoration } from './goods.ts'
import { typoHint } from './hints.ts'
import { type PointsAccount, spend } from './ledger.ts'
import { latestNews, tell } from './news.ts'
import { accountOf, keepAccount } from './pointsAccounts.ts'

const PAGE = 20
const LARGEST_PAGE = 100
const GONE = '这件商品已经下架了'

/**
 * An empty show_img stays as it is, since the origin alone would look like a picture's address.
 */
const withAddresses = ({ cover, show_img, ...item }: Goods, { origin }: World): Whole<Omit<PointsGoods, 'is_exchange' | 'is_wish'>, 'show_img'> & { id: number } =>
  ({ ...item, cover: origin + cover, show_img: show_img && origin + show_img })

/** The wished-for thing as the pages show it. */
export const wishOf = ({ wish }: PointsAccount, world: World) => {
  const wished = findGoods(wish)
  return wished && withAddresses(wished, world)
}

function catalogue({ params, user, world }: Call): { list: Whole<Omit<PointsGoods, 'is_wish'>, 'show_img'>[] } {
  const { owned = [] } = accountOf(world, user.userid)
  // Numbers sent as strings would not match in includes, hence the conversion. An empty list lets
  // all types through.
  const types: unknown[] = Array.isArray(params.types) ? params.types.map(Number) : []
  const [least, most] = [amount(params.min_point), amount(params.max_point)]
  // The first filter makes a new array, so the sort leaves the shared goods in their order. A
  // max_point of 0 sets no upper limit.
  const offered = goods
    .filter(({ type, channel }) => (!types.length || types.includes(type)) && (!channel || channel === params.channel))
    .filter(({ vip_point_num: price }) => price >= least && (!most || price <= most))
    .sort((a, b) => a.vip_point_num - b.vip_point_num)
  const shown = onePage(offered, params.page, amount(params.per_page, LARGEST_PAGE) || PAGE)
  // Owned lists decorations, so a gift or coupon stays false here even after an exchange.
  return { list: shown.map(item => ({ ...withAddresses(item, world), is_exchange: owned.includes(item.id) })) }
}

function detail({ params, user, world }: Call): Whole<PointsGoods, 'show_img'> {
  const found = findGoods(params.goods_id)
  if (!found) throw new Refusal(404, GONE)
  const { owned = [], wish } = accountOf(world, user.userid)
  return { ...withAddresses(found, world), is_exchange: owned.includes(found.id), is_wish: wish === found.id }
}

function setWish({ params, user, world }: Call): void {
  const found = findGoods(params.goods_id)
  if (!found) throw new Refusal(404, GONE)
  keepAccount(world, user.userid, { ...accountOf(world, user.userid), wish: found.id })
}

/** What the pupil wears now. */
function putOn({ type, show_img }: Goods, userid: number, { accounts }: World) {
  // All but frames count as titles. That holds because hand returns early for other goods and wear
  // demands an owned item.
  const place = type === GOODS.frame ? 'avatar_frame_img' : 'honor_title_img'
  return { [place]: accounts.update(userid, { [place]: show_img })![place] }
}

function pay(account: PointsAccount, { vip_point_num, name }: { vip_point_num: number, name: string }, kind: 'use' | 'exchange'): void {
  if (!spend(account, vip_point_num, name, Date.now(), kind)) throw new Refusal(400, 'mirel不足')
}

/**
 * The hint is no item of the goods, so it is paid for directly and leaves neither news nor
 * ownership.
 */
function exchange({ params, user, world }: Call): void {
  const account = accountOf(world, user.userid)
  if (Number(params.goods_id) === typoHint.id) pay(account, typoHint, 'use')
  else hand(findGoods(params.goods_id), account, user.userid, world)
  keepAccount(world, user.userid, account)
}

function hand(item: Goods | undefined, account: PointsAccount, userid: number, world: World): void {
  if (!item) throw new Refusal(404, GONE)
  const { owned = [], received = [] } = account
  if (owned.includes(item.id)) throw new Refusal(400, '你已经有这件装扮了')
  if (received.includes(item.id)) throw new Refusal(400, '每位同学只能免费领一次')
  pay(account, item, 'exchange')
  // Told after pay, so a refused exchange makes no news.
  tell(world, 'exchanges', userid, item.name)
  // A free item is remembered and refused the next time; a gift that costs points can be exchanged
  // again.
  if (!item.vip_point_num) account.received = [...received, item.id]
  if (account.wish === item.id) delete account.wish
  if (!isDecoration(item)) return
  account.owned = [...owned, item.id]
  putOn(item, userid, world)
}

function wear({ params, user, world }: Call) {
  const wanted = findGoods(params.goods_id)
  // An unknown item and one not owned get the same refusal.
  if (!wanted || !accountOf(world, user.userid).owned?.includes(wanted.id)) throw new Refusal(400, '还没有兑换这件装扮')
  return putOn(wanted, user.userid, world)
}

const latestExchanges = ({ world }: Call): { list: ExchangeAdRow[] } =>
  ({ list: latestNews(world, 'exchanges').map(({ nickname, avatar, thing }) => ({ user: nickname, avatar, goods: thing })) })

/** What points are exchanged for: gifts, coupons, and what pupils wear around their avatars. */
export const family = defineFamily({
  signedIn: {
    '/api/product/user/point/goods/list': catalogue,
    '/api/product/user/point/goods/detail': detail,
    '/api/product/user/point/goods/recomend': ({ world }) => ({ goods_recommend_list: goods.slice(0, 3).map(item => withAddresses(item, world)) }),
    '/api/product/user/point/exchange/goods': exchange,
    '/api/product/user/point/exchange/record/ads': latestExchanges,
    '/api/product/user/point/set/wish': setWish,
    '/api/product/user/costume/set': wear,
  },
  folders: { [COVERS]: fileURLToPath(new URL('../assets/gifts', import.meta.url)) },
})
