/*
 * Wraps the server calls of the idiom contest and turns unusable answers into errors with a
 * message for the pupil. Reading goes through ask, which unpacks the data and may give null; a
 * finished contest goes through the outbox instead. Both can be replaced in the constructor, as
 * the tests do.
 */
import type { AnswerOf, ApiClient, CallPath } from '@/core/api/client'
import { DeadEnd } from '@/core/api/errors'
import { api } from '@/core/services'
import { outbox as sharedOutbox } from '@/study/outbox'
import type { Delivery, Outbox } from '@/study/outbox/outbox'
import type { Id, IdiomAnalysis, IdiomPkMatchData, IdiomPkQuestion, IdiomPkRecord, IdiomPkReport } from './answers'

/**
 * An option without a value gets its place, so the third becomes 2. A value of 0 is kept, as ??
 * replaces only null and undefined.
 */
const named = (question: IdiomPkQuestion): IdiomPkQuestion =>
  ({ ...question, options: question.options.map((option, place) => ({ ...option, option: option.option ?? place })) })

/** What the contest with idioms asks and tells the server. */
export class IdiomPkClient {
  constructor(private client: Pick<ApiClient, 'request'> = api, private outbox: Pick<Outbox, 'send'> = sharedOutbox) {}

  /** Questions, and a rival who has answered them. */
  async match(grade_id: number): Promise<IdiomPkMatchData> {
    const data = await this.ask('/api/product/yw/idiom/pk/loading', { grade_id })
    if (!data?.questions?.length) throw new Error('暂无可练习题目')
    // Has to precede named, which maps over the options of each question. One question without
    // options spoils the whole match.
    if (!data.share_record || data.questions.some(({ options }) => !options?.length)) throw new Error('对战题目异常，请重新匹配')
    return { ...data, questions: data.questions.map(named) }
  }

  async detail(id: string): Promise<IdiomPkReport> {
    const report = await this.ask('/api/product/yw/idiom/pk/record/detail', { id })
    if (!report) throw new DeadEnd('报告不存在')
    // Readers can go through the details without a check for null.
    return { ...report, pk_detail: report.pk_detail ?? [] }
  }

  async analysis(ids: Id[]): Promise<IdiomAnalysis[]> {
    const found = await this.ask('/api/product/yw/idiom/query', { ids })
    if (!found?.idioms?.length) throw new Error('错词解析暂不可用')
    return found.idioms
  }

  /** Tells the record's id. */
  async create(record: IdiomPkRecord, delivery?: Delivery): Promise<Id> {
    // An answer without an id counts as a failure, since the report is opened by it.
    const stored = await this.outbox.send('/api/product/yw/idiom/pk/record/create', record, delivery)
    if (!stored?.id) throw new Error('报告生成失败，请重试')
    return stored.id
  }

  private async ask<Path extends CallPath>(path: Path, params: Record<string, unknown>): Promise<AnswerOf<Path> | null> {
    return (await this.client.request(path, params)).data
  }
}

export const idiomPkClient = new IdiomPkClient()
