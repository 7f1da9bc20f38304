/*
 * Answers the character-splitting game with its list of levels and with the puzzle behind each
 * character. The list marks levels as done from the pupil's stored arcade games. A puzzle joins
 * the stroke names of a character with its hidden characters and tells the app where spoken
 * syllables are found, a path that this family redirects itself.
 */
import type { ChaiziLevelGroup, ChaiziLevelList, ChaiziLevelRow, ChaiziWordItem, Stroke } from '../../src/games/arcade/chaizi/answers.ts'
import { toneDigits } from '../content/pinyin.ts'
import { shapeOf } from '../content/vocabulary.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { finishedLevels } from './arcadeReports.ts'
import { chaiziChapters, chaiziLevels, chaiziTutorial } from './chaiziLevels.ts'

/**
 * Used for the prefix sent to the app and for the route below, which must match.
 */
const VOICES = '/cos/yw-static/mp3/spelled/'

function levelList({ user, world }: Call): Whole<ChaiziLevelList> {
  const done = finishedLevels(world, user.userid, 'chaizi')
  return {
    list: chaiziChapters.map(({ id, name, levels }): ChaiziLevelGroup => ({
      id,
      chapter_name: name,
      levels: levels.map(({ id, wordId, character }): ChaiziLevelRow => ({ id, is_done: Number(done.has(id)), word: { id: wordId, word: character } })),
    })),
    tutorial: { id: chaiziTutorial.wordId },
  }
}

function wordItem({ params, world }: Call): Whole<ChaiziWordItem> {
  // Searches by the character's id, not by the level's, which is 200000 higher: word 26126 belongs
  // to level 226126. The tutorial is included here although it is no level.
  const puzzle = [chaiziTutorial, ...chaiziLevels].find(({ wordId }) => wordId === Number(params.word_id))
  if (!puzzle) throw new Refusal(404, '没有这一关')
  const { wordId, character, answers } = puzzle
  return {
    id: wordId,
    word: character,
    strokes: shapeOf(character).stroke_order.map((name, i): Stroke => ({ code: i + 1, name })),
    answers,
    pinyin_spell_audio_prefix: `${world.origin}${VOICES}`,
  }
}

/** Characters in whose strokes smaller ones hide. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/game/chaizi/level/list': levelList,
    '/api/product/yw/chaizi/word/item': wordItem,
  },
  // The header lets pages from other origins use the redirect.
  http(app) {
    // The game asks for a syllable as it is written, "yī.mp3"; the files are named with digits.
    app.get<{ Params: { syllable: string } }>(`${VOICES}:syllable.mp3`, async ({ params }, reply) =>
      reply.header('access-control-allow-origin', '*').redirect(`/cos/yw-static/mp3/syllables/${toneDigits(params.syllable)}.mp3`))
  },
})
