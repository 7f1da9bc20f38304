/*
 * Holds the fixed choices for filtering the goods of the mall, by type and by price.
 */
import { GOODS } from '../shared/records'

const DECORATIONS = 3
export const GIFTS = 2

/** What the tabs of the mall show; none of the types means all. */
export const goodsTabs = [
  { type: 0, name: '兑换商城', types: [] },
  { type: DECORATIONS, name: '荣誉装扮', types: [GOODS.title, GOODS.frame] },
  { type: 1, name: '优惠权益', types: [GOODS.coupon] },
  { type: GIFTS, name: '实物奖励', types: [GOODS.gift] },
]

/**
 * A max_point of 0 sets no upper limit. The tag merely identifies a band: 50_001 differs from the
 * tag before it, though its band starts at 50_000.
 */
export const priceBands = [
  { tag: 0, name: '全部', min_point: 0, max_point: 0 },
  { tag: 10_000, name: '1万以内', min_point: 0, max_point: 10_000 },
  { tag: 30_000, name: '3万以内', min_point: 0, max_point: 30_000 },
  { tag: 50_000, name: '5万以内', min_point: 0, max_point: 50_000 },
  { tag: 50_001, name: '5万以上', min_point: 50_000, max_point: 0 },
]
