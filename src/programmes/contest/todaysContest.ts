import { navigate, type PageMove } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import { showToast } from '@/platform/dialogs'

/** No ranking would show who reads for a past day. */
export function openTodaysContest(move: PageMove, params: QueryValues): void {
  showToast({ title: '那天的挑战已经结束，来看看今天的吧' })
  void navigate(move, { url: '/pkgActivity/pages/dailyReadScore/index', params })
}
