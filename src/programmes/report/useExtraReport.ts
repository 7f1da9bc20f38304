/*
 * Joins the report's model to the app's services, its play bars and the page's sharing, and hands
 * all of it to the component that draws the page. A programme may bring its own `readReport`,
 * while likes go through `readingApi` in either case.
 */
import { shallowRef } from 'vue'
import { useIsPartner } from '@/core/entry/useIsPartner'
import { usePage } from '@/core/page/usePage'
import { analytics, storage } from '@/core/services'
import { useMembershipStore } from '@/core/session/stores'
import { usePageShare } from '@/core/share/usePageShare'
import type { ReadReport } from '@/reading/report/records'
import { type PlayBarHandle, useReportSounds } from '@/reading/report/sounds'
import { readingApi } from '@/reading/report/tools'
import { workPoints } from '@/study/outbox/earnings'
import { createExtraReport, type ExtraReportOptions } from './extraReport'

/** A programme's report on its page, which is drawn by `ExtraReport`. */
export function useExtraReport<Report extends ReadReport>(
  options: ExtraReportOptions<Report>,
  readReport = readingApi.readReport.bind(readingApi) as (params: { record_id: string, from_user_id: number | string }) => Promise<Report | null>,
) {
  const membership = useMembershipStore()
  const model = usePage(() => createExtraReport<Report>(options, {
    // `sounds` needs the model and is assigned only further down, so nothing may call this while
    // the model is still being made.
    stopAudio: () => sounds?.stopAudio(),
    api: { readReport, like: params => readingApi.like(params) },
    points: workPoints,
    storage,
    track: (event, data) => void analytics.report(event, data),
  }))
  const player = shallowRef<PlayBarHandle | null>(null)
  const tips = shallowRef<PlayBarHandle | null>(null)
  const sounds: ReturnType<typeof useReportSounds> | undefined = useReportSounds(model, player, tips)
  usePageShare((event) => {
    // The follow-up begins before the share is handed over. A report that others look at, or a
    // call without an event, gets the share alone.
    if (event && !options.shared) model.beginSharing()
    return model.share()
  }, { answered: model.endSharing })
  return { model, state: model.state, membership, isPartner: useIsPartner(), sounds, player, tips }
}

export type ExtraReportPage<Report extends ReadReport = ReadReport> = ReturnType<typeof useExtraReport<Report>>
