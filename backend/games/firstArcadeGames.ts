import type { GameType } from '../../src/games/arcade/reports/gameReport.ts'
import { PUPIL } from '../accounts.ts'
import { wordLesson } from '../content/articles.ts'
import { phrasesFor, wordsOf } from '../content/vocabulary.ts'
import { findClassmate } from '../reading/classmates.ts'
import type { ArcadeReport } from './arcadeReports.ts'
import { chaiziChapters } from './chaiziLevels.ts'
import { polyphoneLevels } from './polyphoneLevels.ts'

// Games that were played before anybody came.

type Game = Omit<ArcadeReport, 'id'>

const withPhrases: GameType[] = ['ninja', 'whack_a_mole']

function lessonGame(game_type: GameType, article_id: number, more: Partial<Game> = {}): Game {
  const { book_id, tables } = wordLesson(article_id)!
  const words = withPhrases.includes(game_type) ? phrasesFor(tables) : wordsOf({ ...tables, level_three: [] })
  const list = words.map(({ id }, i) => ({ id, error_count: Number(i % 5 === 3) }))
  return { userid: PUPIL, game_type, book_id, article_id, entity_id: 0, duration: 5 * words.length, stars: 3, list, at: 0, ...more }
}

const levelGame = (game_type: GameType, { id, wordId }: { id: number, wordId: number }): Game =>
  ({ userid: PUPIL, game_type, book_id: 0, article_id: 0, entity_id: id, duration: 45, stars: 3, list: [{ id: wordId, error_count: 0 }], at: 0 })

const nightThoughts = 500101
/** The first lessons of this term's book, and those that last term's had when the app began. */
const thisTerm = [nightThoughts, 500104, 500109, 500103]
const lastTerm = [500117, 500118]

/** A battle that ended early: the first word was asked four times, the second never. */
function battle(article: number): Game {
  const game = lessonGame('defense', article)
  return { ...game, list: game.list.map((word, i) => ({ ...word, error_count: Number(i === 0), total_count: [4, 0][i] ?? 1 })) }
}

const FIRST_ID = 930_000_001

/** 班级学生 is on the way through this term's book with one game, and has finished those lessons of last term with all of them. */
export const firstGames: ArcadeReport[] = [
  lessonGame('balloon', nightThoughts, { stars: 0 }),
  battle(lastTerm[0]!),
  ...thisTerm.map(article => lessonGame('ninja', article)),
  ...lastTerm.flatMap(article => (['ninja', 'whack_a_mole', 'balloon', 'defense'] as const).map(type => lessonGame(type, article))),
  ...polyphoneLevels.filter(({ readings }) => readings.length === 2).map(level => levelGame('polyphonic_match', level)),
  ...chaiziChapters[0]!.levels.slice(0, 6).map(level => levelGame('chaizi', level)),
].map((game, i) => ({ id: FIRST_ID + i, ...game }))

// Classmates have played the games of their homework. These are made up when somebody asks; the id says which game, what and by whom.
const FIRST_MADE_UP = 940_000_000
const FIRST_ARTICLE = 500_000
/** New ones go to the end: ids follow from the place. */
const homeworkGames = ['balloon', 'whack_a_mole', 'ninja'] as const satisfies GameType[]
export type HomeworkGame = typeof homeworkGames[number]
const FIRST_CLASSMATE = 200_000

/** So many words of a lesson are homework. */
export const GAME_WORDS = 8

export const classmatesGameId = (game: HomeworkGame, article: number, place: number) =>
  FIRST_MADE_UP + (article - FIRST_ARTICLE) * 100 + homeworkGames.indexOf(game) * 10 + place

export function classmatesGame(id: number): ArcadeReport | undefined {
  const [code, place] = [Math.floor((id - FIRST_MADE_UP) / 10), id % 10]
  const [article_id, game_type] = [FIRST_ARTICLE + Math.floor(code / 10), homeworkGames[code % 10]]
  const [lesson, userid] = [wordLesson(article_id), FIRST_CLASSMATE + place]
  if (!lesson || !game_type || !findClassmate(userid)) return
  const list = wordsOf(lesson.tables).slice(0, GAME_WORDS).map((word, i) => ({ id: word.id, error_count: Number((i + place) % 5 === 4) }))
  return { id, userid, game_type, book_id: lesson.book_id, article_id, entity_id: 0, duration: 40 + 7 * place, stars: 3, list, at: 0 }
}
