import { remembered } from '../remembered.ts'
import { article } from './articles.ts'
import { cells, texts } from './texts.ts'
import { twisters } from './twisters.ts'

/** What is read aloud outside the textbooks. Its ids have a range of their own, 4xxxxx: the grade, then the place among its texts. */
export type MaterialKind = 'MorningReading' | 'TongueTwister'

/** For each grade three kinds of writing, three texts of each: poems, songs, prose. */
const shelves: [poems: string, songs: string, prose: string][] = [
  ['yong-e jing-ye-si chun-xiao', 'xiao-lao-shu yue-liang-gen-wo-zou jiang-nan', 'zao-shang-hao zhong-zi-de-meng xing-xing-de-bei-zi'],
  ['jing-ye-si cun-ju deng-guan-que-lou', 'yong-liu wang-lu-shan-pu-bu min-nong', 'ye-wan-de-sheng-yin xiao-he-li-de-yue-liang feng-de-li-wu'],
  ['wang-tian-men-shan shan-xing jue-ju', 'yi-jiang-nan hui-chong-chun-jiang-wan-jing ti-xi-lin-bi', 'xing-xing-de-bei-zi feng-de-li-wu ye-wan-de-sheng-yin'],
  ['mu-jiang-yin feng-qiao-ye-bo wang-hu-lou-zui-shu', 'si-shi-tian-yuan-za-xing su-jian-de-jiang shi-er', 'hui-chang-ge-de-xin-xiang xing-xing-de-bei-zi xiao-he-li-de-yue-liang'],
  ['bo-chuan-gua-zhou cong-jun-xing shi-hui-yin', 'fu-rong-lou-song-xin-jian su-xin-shi-xu-gong-dian zhu-li-guan', 'hui-chang-ge-de-xin-xiang zhong-zi-de-meng feng-de-li-wu'],
  ['shi-zhi-sai-shang song-du-shao-fu guan-cang-hai', 'shi-hui-yin bo-chuan-gua-zhou you-zi-yin', 'hui-chang-ge-de-xin-xiang shou-ta-ren-de-xin shi-nian-hou'],
]

const FIRST = 400_000
const GRADE = 1000

function twisterArticle({ id, title, lines }: typeof twisters[number]) {
  const { reading_level } = article(texts[0]!)
  return {
    id, title, title_py: [], author: '', author_py: [], author_age: '', author_age_py: [], category: '绕口令', style: 'center',
    is_short_article: 1, full_text: lines.map(([words]) => words), text_py: lines.flatMap(cells).map(({ py }) => py), pinyin_text: [], reading_level, audio: '', krc: [], readers: [], catalogs: [],
  }
}

/** Nobody has noted yet when its characters are read. */
const UNTIMED = 'zao-shang-hao'

const textNames = shelves.map(shelf => shelf.join(' ').split(' '))

/** The texts of a grade, 1 to 6, kind by kind. */
export const morningTexts = (grade: number) => (textNames[grade - 1] ?? []).map((_, index) => FIRST + GRADE * grade + index)

export type Material = NonNullable<ReturnType<typeof findMaterial>>

export const findMaterial = remembered((id: number) => {
  const twister = twisters.find(one => one.id === id)
  if (twister) return { kind: 'TongueTwister' as MaterialKind, grade: 0, article: { ...twisterArticle(twister), from: 'TongueTwister' } }
  const grade = Math.floor((id - FIRST) / GRADE)
  const text = texts.find(({ name }) => name === textNames[grade - 1]?.[id % GRADE])
  if (!text) return undefined
  const whole = article(text)
  return { kind: 'MorningReading' as MaterialKind, grade, article: { ...whole, krc: text.name === UNTIMED ? [] : whole.krc, id, grade_id: grade, from: 'MorningReading' } }
})
