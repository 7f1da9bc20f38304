/** Study material that is free for who has brought enough friends. */
export interface WelfareItem {
  id: number
  title: string
  /** Name of a picture in assets/welfare. */
  picture: string
  grades: number[]
  /** So many friends are needed. */
  friends: number
  about: string
  inside: string[]
}

export const welfareItems: WelfareItem[] = [
  {
    id: 1, title: '生字描红本', picture: 'copybook', grades: [1, 2], friends: 3,
    about: '课文里的生字，一天描一页，笔顺也写在旁边。',
    inside: ['48 页，每页 6 个字', '每个字先描三遍，再自己写两遍', '打印出来就能用'],
  },
  {
    id: 2, title: '古诗卡片', picture: 'poems', grades: [1, 2, 3, 4, 5], friends: 4,
    about: '正面是诗，背面是注释。剪下来，路上也能背。',
    inside: ['40 张卡片，从《咏鹅》到《登鹳雀楼》', '每首诗都注了拼音', '背会一首，就在角上画一颗星'],
  },
  {
    id: 3, title: '拼音挂图', picture: 'pinyin', grades: [1], friends: 5,
    about: '声母、韵母和整体认读音节，贴在书桌前，抬头就看见。',
    inside: ['3 张大图，A3 和 A4 两种尺寸', '每个音都配一个常见的字'],
  },
  {
    id: 4, title: '成语接龙纸牌', picture: 'idioms', grades: [2, 3, 4, 5], friends: 6,
    about: '一家人一起玩的纸牌：上一张的末字，就是下一张的首字。',
    inside: ['54 张纸牌和一页玩法', '每个成语都有一句解释'],
  },
]
