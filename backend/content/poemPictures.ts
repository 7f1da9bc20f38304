import { poemThemes } from './poems.ts'
import type { Text } from './texts.ts'

interface Picture {
  /** A picture of this theme. */
  name: string
  /** What the text speaks of when the picture shows it. */
  shows: RegExp
  /** What the text must not speak of. */
  not?: RegExp
}

// The second month isn't the moon, and rain that came in the night may be over.
const NIGHT = /(?<![一二三四五六七八九十])月|星|夜(?!来)/
const RAIN_OR_NIGHT = new RegExp(`雨(?!声)|${NIGHT.source}`)

const pictures: Picture[] = [
  { name: 'village', shows: /[牛牸]/ },
  { name: 'things', shows: /竹|蜂/ },
  { name: 'festivals', shows: /爆竹/ },
  { name: 'wisdom', shows: /[书读]/ },
  { name: 'frontier', shows: /[沙关塞]/, not: NIGHT },
  { name: 'country', shows: /城(?![外市])|关/, not: NIGHT },
  { name: 'summer', shows: /[莲荷]|池/, not: RAIN_OR_NIGHT },
  // A house among plum blossoms.
  { name: 'winter', shows: /[雪梅]/, not: new RegExp(`舟|${NIGHT.source}`) },
  { name: 'autumn', shows: /[枫叶]/, not: NIGHT },
  { name: 'farewell', shows: /[舟船帆]/, not: RAIN_OR_NIGHT },
  { name: 'spring', shows: /[花桃柳莺鹂红]/, not: RAIN_OR_NIGHT },
  // With a lake at their foot, and no plain.
  { name: 'mountains', shows: /[山岭峰]/, not: new RegExp(`野|${RAIN_OR_NIGHT.source}`) },
  // Under a full moon.
  { name: 'home', shows: NIGHT, not: /[雨雪]|月落|半轮|残夜/ },
]

/** The picture of a theme that shows what a text speaks of. Many texts have none, which is better than a wrong one. */
export function sceneOf(text: Text): string | undefined {
  const words = [text.title, ...text.paragraphs].map(([words]) => words).join('')
  const themes = poemThemes.filter(({ poems }) => poems.includes(text)).map(({ picture }) => picture)
  return pictures.find(({ name, shows, not }) => themes.includes(name) && shows.test(words) && !not?.test(words))?.name
}
