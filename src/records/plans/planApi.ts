/*
 * Asks the catalog for textbooks and the server for a plan, picking path and level from the plan's
 * kind and tab.
 */
import type { ApiClient } from '@/core/api/client'
import type { TextbookCatalog } from '@/core/books/catalog'
import type { TextbookStage } from '@/core/books/answers'
import { storage } from '@/core/services'
import { askUnlessAway } from '@/core/storage/remember'
import type { PlanInfo } from './answers'
import type { PlanKind, PlanTab } from './planKinds'

const BASIC = 1
const ADVANCED = 2

export class PlanApi {
  constructor(private client: Pick<ApiClient, 'request'>, private catalog: Pick<TextbookCatalog, 'query'>, private userid: () => unknown) {}

  books(): Promise<TextbookStage[]> {
    return this.catalog.query()
  }

  query(kind: PlanKind, book_id: number | string, tab: PlanTab): Promise<PlanInfo> {
    const path = kind === 'final' ? '/api/product/yw/pre/study/plans/v2' : '/api/product/yw/pre/study/plans'
    const wanted = { book_id, ...levelOf(kind, tab) }
    // The key is built from the values sent, not from the tab: both final tabs send level 1 and
    // share one kept answer, while another user id gives another key.
    return askUnlessAway(storage, `plan:${this.userid()}:${kind}:${JSON.stringify(wanted)}`, async () => (await this.client.request(path, wanted)).data)
  }
}

function levelOf(kind: PlanKind, tab: PlanTab): { level?: number } {
  // Summer plans send no level at all; winter's overview tab gets level 2, like preview_adv.
  if (kind === 'summer') return {}
  return { level: kind === 'final' || tab === 'preview_plan' ? BASIC : ADVANCED }
}
