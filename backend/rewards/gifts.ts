export interface Gift {
  id: number
  name: string
  /** Address on the static host. */
  cover: string
  /** The price in points. */
  vip_point_num: number
}

export const COVERS = '/assets/vxbl/gifts/'

const gift = (id: number, name: string, picture: string, vip_point_num: number): Gift => ({ id, name, cover: `${COVERS}${picture}.svg`, vip_point_num })

/** What pupils save their points for. */
export const gifts: Gift[] = [
  gift(1, '三色铅笔套装', 'pencils', 3000),
  gift(2, '田字格练习本', 'notebook', 1500),
  gift(3, '成语故事书', 'stories', 8000),
  gift(4, '小铃铛玩偶', 'bell', 20000),
]
