import type { ApiClient } from '@/core/api/client'
import type { TextbookCatalog } from '@/core/books/catalog'
import type { TextbookStage } from '@/core/books/answers'
import type { PlanInfo } from './answers'
import type { PlanKind, PlanTab } from './planKinds'

const BASIC = 1
const ADVANCED = 2

export class PlanApi {
  constructor(private client: Pick<ApiClient, 'request'>, private catalog: Pick<TextbookCatalog, 'query'>) {}

  books(): Promise<TextbookStage[]> {
    return this.catalog.query()
  }

  async query(kind: PlanKind, book_id: number | string, tab: PlanTab): Promise<PlanInfo> {
    const path = kind === 'final' ? '/api/product/yw/pre/study/plans/v2' : '/api/product/yw/pre/study/plans'
    const { data } = await this.client.request(path, { book_id, ...levelOf(kind, tab) })
    return data
  }
}

function levelOf(kind: PlanKind, tab: PlanTab): { level?: number } {
  if (kind === 'summer') return {}
  return { level: kind === 'final' || tab === 'preview_plan' ? BASIC : ADVANCED }
}
