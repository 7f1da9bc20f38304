/** Study material that is free for who has brought enough friends. All of it lies in the library, too, where everybody finds it. */
export interface WelfareItem {
  id: number
  title: string
  /** Name of a picture in assets/welfare. */
  picture: string
  grades: number[]
  /** So many friends are needed. */
  friends: number
  about: string
  inside: string
  /** What the library calls it, behind the name of each text. */
  sheet: string
}

const PRIMARY = [1, 2, 3, 4, 5, 6]

export const welfareItems: WelfareItem[] = [
  {
    id: 1, title: '生字描红本', picture: 'copybook', grades: PRIMARY, friends: 3, sheet: '生字描红',
    about: '课文里的生字，先描三遍，再自己写。', inside: '一篇课文一份，每个字都注了拼音',
  },
  {
    id: 2, title: '古诗卡片', picture: 'poems', grades: PRIMARY, friends: 4, sheet: '课文朗读卡',
    about: '一张纸，一首诗，贴在墙上就能读。', inside: '课本里的古诗，一张一首',
  },
  {
    id: 3, title: '看拼音写词语', picture: 'spelling', grades: PRIMARY, friends: 5, sheet: '看拼音写词语',
    about: '看着拼音，写出课文里的词语。', inside: '一篇课文一份，后面有答案',
  },
  {
    id: 4, title: '课文填空', picture: 'gaps', grades: PRIMARY.slice(1), friends: 6, sheet: '课文填空',
    about: '读熟了课文，再来填一填。', inside: '一篇课文一份，后面有答案',
  },
]
