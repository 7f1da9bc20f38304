import type { PolyphoneLevelGroup, PolyphoneLevelList, PolyphoneLevelRow, PolyphoneWordAnswer } from '../../src/games/arcade/polyphone/answers.ts'
import { type Call, defineFamily, Refusal } from '../family.ts'
import { finishedLevels } from './arcadeReports.ts'
import { polyphoneLevels } from './polyphoneLevels.ts'

/** One chapter for each number of readings. */
function levelList({ user, world }: Call): PolyphoneLevelList {
  const done = finishedLevels(world, user.userid, 'polyphonic_match')
  const counts = new Set(polyphoneLevels.map(({ readings }) => readings.length))
  return {
    list: [...counts].map((pinyin_count): PolyphoneLevelGroup => ({
      pinyin_count,
      levels: polyphoneLevels.filter(({ readings }) => readings.length === pinyin_count).map(({ id, number, wordId, character }): PolyphoneLevelRow =>
        ({ id, level_no: number, is_done: Number(done.has(id)), word: { id: wordId, word: character } })),
    })),
  }
}

/** In an order of its own for each call: a level isn't to be won by left, right, left, right. */
function shuffled<Item>(items: readonly Item[]): Item[] {
  return items.map(item => ({ item, place: Math.random() })).sort((one, other) => one.place - other.place).map(({ item }) => item)
}

function wordItem({ params }: Call): PolyphoneWordAnswer {
  const level = polyphoneLevels.find(({ wordId }) => wordId === Number(params.word_id))
  if (!level) throw new Refusal(404, '没有这一关')
  const { wordId, character, readings, words } = level
  return { id: wordId, word: character, pinyin_count: readings.length, pinyins: readings, words: shuffled(words) }
}

/** Characters with several readings, whose words are sorted by how they sound. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/game/polyphonic/level/list': levelList,
    '/api/product/yw/polyphonic/word/item': wordItem,
  },
})
