import type { AnswerOf, ApiClient, CallPath } from '@/core/api/client'
import { DeadEnd } from '@/core/api/errors'
import { api } from '@/core/services'
import { outbox as sharedOutbox } from '@/study/outbox'
import type { Delivery, Outbox } from '@/study/outbox/outbox'

type Id = number | string

/** What an option is called when it is chosen. */
export type OptionValue = number | string

interface IdiomPkOption { option: OptionValue, is_correct?: number | boolean, word?: string, idiom?: string }

export interface IdiomPkQuestion {
  id: Id
  idiom: string
  question: string
  /** 2 for a few characters that are shown large. */
  type: number
  options: IdiomPkOption[]
}

/** How a player answered a question. */
export interface IdiomPkAnswer {
  /** -1 for none. */
  option: OptionValue
  is_correct: number | boolean
  /** Milliseconds since the question appeared. */
  duration: number
}

export interface IdiomPkMatchData {
  questions: IdiomPkQuestion[]
  /** The contest of another pupil, who is the rival. */
  share_record: { id: Id, score: number, duration: number, rb_record?: Partial<IdiomPkAnswer>[] }
  share_avatar?: string
  share_nickname?: string
  user_avatar?: string
  user_nickname?: string
}

interface IdiomPkDetail {
  id: Id
  idiom: string
  question: string
  options: IdiomPkOption[]
  question_type: number
  is_correct: number | boolean
  duration: number
  select_option: OptionValue
  share_is_correct: number | boolean
  share_duration: number
  share_select_option: OptionValue
}

/** A contest as it is handed in. */
export interface IdiomPkRecord {
  grade_id: number
  total: number
  score: number
  /** Milliseconds. */
  duration: number
  share_avatar?: string
  share_nickname: string
  share_record_id: Id
  share_score: number
  share_duration: number
  pk_detail: IdiomPkDetail[]
}

/** A contest as it is reported. */
export interface IdiomPkReport extends Omit<IdiomPkRecord, 'pk_detail' | 'share_record_id'> {
  /** 1 when its owner won, 2 when the rival did, 3 for a draw. */
  pk_result?: number
  user_avatar?: string
  user_nickname?: string
  pk_detail: Pick<IdiomPkDetail, 'id' | 'idiom' | 'is_correct' | 'share_is_correct'>[]
}

export interface IdiomAnalysis { id?: Id, idiom: string, desc: string }

const named = (question: IdiomPkQuestion): IdiomPkQuestion =>
  ({ ...question, options: question.options.map((option, place) => ({ ...option, option: option.option ?? place })) })

/** What the contest with idioms asks and tells the server. */
export class IdiomPkClient {
  constructor(private client: Pick<ApiClient, 'request'> = api, private outbox: Pick<Outbox, 'send'> = sharedOutbox) {}

  /** Questions, and a rival who has answered them. */
  async match(grade_id: number): Promise<IdiomPkMatchData> {
    const data = await this.ask('/api/product/yw/idiom/pk/loading', { grade_id })
    if (!data?.questions?.length) throw new Error('暂无可练习题目')
    if (!data.share_record || data.questions.some(({ options }) => !options?.length)) throw new Error('对战题目异常，请重新匹配')
    return { ...data, questions: data.questions.map(named) }
  }

  async detail(id: string): Promise<IdiomPkReport> {
    const report = await this.ask('/api/product/yw/idiom/pk/record/detail', { id })
    if (!report) throw new DeadEnd('报告不存在')
    return { ...report, pk_detail: report.pk_detail ?? [] }
  }

  async analysis(ids: Id[]): Promise<IdiomAnalysis[]> {
    const found = await this.ask('/api/product/yw/idiom/query', { ids })
    if (!found?.idioms?.length) throw new Error('错词解析暂不可用')
    return found.idioms
  }

  /** Tells the record's id. */
  async create(record: IdiomPkRecord, delivery?: Delivery): Promise<Id> {
    const stored = await this.outbox.send('/api/product/yw/idiom/pk/record/create', record, delivery)
    if (!stored?.id) throw new Error('报告生成失败，请重试')
    return stored.id
  }

  private async ask<Path extends CallPath>(path: Path, params: Record<string, unknown>): Promise<AnswerOf<Path> | null> {
    return (await this.client.request(path, params)).data
  }
}

export const idiomPkClient = new IdiomPkClient()
