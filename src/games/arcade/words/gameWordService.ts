/*
 * Collects the words for one round of an arcade game and hands the finished report to the outbox.
 * The launch query picks one source: homework, summer plan, word group or lesson, and where none
 * of these fits, the words left in storage. Lists from the server have each record's text copied
 * to `value`, stored ones to `word`, because normalizeGameWords reads a different field for each
 * kind. Either way the caller gets the same shape: words, title and book id.
 */
import type { ApiClient } from '@/core/api/client'
import { decodeResponsePayload } from '@/core/api/payload'
import { type BookHistoryRecord, readBookHistory } from '@/core/books/history'
import { api, storage } from '@/core/services'
import { WordsApi } from '@/literacy/words/wordsApi'
import { fetchHomeworkSections } from '@/study/classes/homeworkSections'
import { outbox as sharedOutbox } from '@/study/outbox'
import type { Delivery, Outbox } from '@/study/outbox/outbox'
import { STORE_GAME } from '@/study/outbox/paths'
import { isSummerPlan } from '@/study/plans/summerPlan'
import { gameByKey, type LessonGameKey } from '../lessonGames'
import type { GameReport, StoredGameReport } from '../reports/gameReport'
import { type GameWord, normalizeGameWords, type RawGameWord } from './gameWords'
import { type GameLaunchQuery, isHomework, memberOf } from './launchQuery'

/** Here another page may leave the words of one game. */
export const HANDED_OVER_WORDS = 'TWK_GAME_WORDS'

interface GameQuestions {
  words: GameWord[]
  /** Where the words come from. */
  title: string
  bookId: string
}

type Id = number | string

/**
 * Anything but an array counts as no words, so an unexpected answer ends in an empty list instead
 * of an exception.
 */
const listIn = (value: unknown): RawGameWord[] => Array.isArray(value) ? value : []

function handedOverWords(): RawGameWord[] {
  // Storage may give the list itself or its JSON text. Text that can't be parsed counts as no
  // words.
  const stored = storage.getRaw(HANDED_OVER_WORDS)
  if (typeof stored !== 'string') return listIn(stored)
  try {
    return listIn(JSON.parse(stored))
  }
  catch {
    return []
  }
}

/** A task may name its words by their ids alone. */
const idOf = (section: RawGameWord | Id): Id => typeof section === 'object' ? section.id! : section

/**
 * The first truthy field wins, in the order given: with ['value', 'word'], { value: '', word: '山'
 * } gives '山'. Without any the result is undefined, and normalizeGameWords drops the record.
 */
const textIn = (record: RawGameWord, fields: readonly ('value' | 'word')[]) => fields.map(field => record[field]).find(Boolean)

/** Finds the words of an arcade game, and takes the finished game to the server. */
export class GameWordService {
  constructor(private client: Pick<ApiClient, 'request'> = api, private outbox: Pick<Outbox, 'send'> = sharedOutbox) {}

  async questions(game: LessonGameKey, query: GameLaunchQuery): Promise<GameQuestions> {
    // An article id alone isn't enough: `from` must name this same game, or the query falls
    // through to the other sources.
    const isFromLesson = !!query.article_id && query.from === `${game}_chapterSelect`
    const isTask = (query.from === 'homework' || query.from_teacher) && !!query.homework_id
    const isPlan = isSummerPlan(query.from) && query.summer_plan_sections.length > 0
    if (!isTask && !isPlan && !query.word_group_id && !isFromLesson) return this.handedOver(game)

    // The order is the precedence: a homework query that also has a word group plays the
    // homework's words. The check above leaves only the lesson for the last branch.
    const { title, records } = await (isTask ? this.ofHomework(query)
      : isPlan ? this.ofPlan(query.summer_plan_sections)
        : query.word_group_id ? this.ofGroup(query.word_group_id) : this.ofLesson(game, query.article_id))
    const { listed } = gameByKey(game)!
    const named = records.map(record => ({ ...record, value: textIn(record, listed) }))
    return { words: normalizeGameWords(named), title, bookId: query.book_id }
  }

  /** Resolves when the game has arrived, however long that takes. */
  create(report: GameReport, delivery?: Delivery): Promise<StoredGameReport | null> {
    return this.outbox.send(STORE_GAME, report, delivery)
  }

  /**
   * Needs no request. Without a book history the title and the book id are empty texts.
   */
  private handedOver(game: LessonGameKey): GameQuestions {
    const book: ({ version_name?: string, id?: number | string } & Partial<BookHistoryRecord>) | null = readBookHistory()
    const { handedOver } = gameByKey(game)!
    const records = handedOverWords().map(record => ({ ...record, word: textIn(record, handedOver) }))
    return {
      words: normalizeGameWords(records, true),
      title: [book?.version_name, book?.book_name].filter(Boolean).join(' · '),
      bookId: String(book?.book_id || book?.id || ''),
    }
  }

  private async ofHomework(query: GameLaunchQuery) {
    // Only a pupil's own homework names a child; a teacher who tries the task asks without one.
    const child = isHomework(query) ? memberOf(query) : undefined
    const sections = listIn((await fetchHomeworkSections(this.client, query.homework_id, child)).sections)
    const [first] = sections
    // The first entry decides for the whole list. With [5, 6] it has no text, so both ids are
    // looked up; an empty list counts as words and spares that request.
    const areWords = !first || first.value || first.word
    return { title: '班级练习', records: areWords ? sections : await this.byIds(sections.map(idOf)) }
  }

  private async ofPlan(ids: Id[]) {
    return { title: '暑假生字', records: await this.byIds(ids) }
  }

  private async ofGroup(word_group_id: string) {
    const { data } = await this.client.request('/api/product/yw/words/get', { word_group_id })
    // An empty payload still gives the fallback title and no words.
    const { title, words } = decodeResponsePayload(data) ?? {}
    return { title: title || '暑假生字', records: listIn(words) }
  }

  private async ofLesson(game: LessonGameKey, article_id: string) {
    const { data } = await this.client.request('/api/product/yw/article/words/get', { article_id })
    // The game's `leastPhrases` decides which of the lesson's two lists is played.
    return { title: data?.title || '生字练习', records: listIn(gameByKey(game)!.leastPhrases ? data?.phrases : data?.words) }
  }

  private async byIds(ids: Id[]): Promise<RawGameWord[]> {
    const found = await new WordsApi(this.client).byIds(ids)
    // The words may come as a bare list or under `words`.
    return listIn(Array.isArray(found) ? found : found?.words)
  }
}

export const gameWordService = new GameWordService()
