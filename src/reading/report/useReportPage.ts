/*
 * Joins the model of a pupil's report with its sounds, its sharing and the handles of the view.
 * The model changes `state`, and the computed values and dialogs here read or change that same
 * object. Model and sounds need each other, so the model is created first and reaches the sounds
 * through a callback.
 */
import { computed, useTemplateRef } from 'vue'
import type { SourceRect } from '@/components/pointsFlight'
import { type BannerTarget, openBookBanner } from '@/core/adverts/targets'
import { useIsPartner } from '@/core/entry/useIsPartner'
import { usePage } from '@/core/page/usePage'
import { currentUser } from '@/core/session/currentUser'
import { useMembershipStore } from '@/core/session/stores'
import { usePageShare } from '@/core/share/usePageShare'
import { createReportModel } from './model/reportModel'
import type { ReportState } from './model/state'
import type { ReportKind } from './records'
import { useReportSounds } from './sounds'
import { reportTools } from './tools'

interface NavBarHandle { mirelAdd(base: number, add: number, source: SourceRect): void }

/** The parts of the score, in the order in which the report names them. */
const metricsOf = {
  // The two kinds differ in labels and in order, so the view can show either list as it comes.
  read: ({ completion, fluency, accuracy }: ReportState) => [{ label: '正确率', value: completion }, { label: '流利度', value: fluency }, { label: '发音', value: accuracy }],
  recite: ({ completion, accuracy, fluency }: ReportState) => [{ label: '完整度', value: completion }, { label: '准确率', value: accuracy }, { label: '流利度', value: fluency }],
}

/** A pupil's own report on its page. The view has the play bars `player` and `tips` and the navigation bar `nav`. */
export function useReportPage(kind: ReportKind) {
  const membership = useMembershipStore()
  const isPartner = useIsPartner()
  const nav = useTemplateRef<NavBarHandle>('nav')
  const model = usePage(() => createReportModel(kind, {
    user: currentUser,
    // `sounds` is declared further down and needs the model, so it is looked up when called. The
    // model must not call this while it is being created.
    stopAudio: () => sounds.stopAudio(),
    isPartner: () => isPartner.value,
  }, reportTools))
  const { state } = model
  const sounds = useReportSounds(model)

  usePageShare((event) => {
    // `sharing` is called just when an event came along, and before the card is built.
    if (event) model.sharing()
    // Without an event the spread of undefined gives an empty object, so `share` gets an object
    // either way.
    return model.share({ ...event?.target?.dataset })
  }, { answered: model.shared })

  return {
    model,
    state,
    membership,
    isPartner,
    stopAudio: sounds.stopAudio,
    tipMoved: sounds.tipMoved,
    isTipDue: sounds.isTipDue,
    metrics: computed(() => metricsOf[kind](state)),
    giftData: computed(() => state.reward?.data ?? {}),
    banner(target: BannerTarget): void {
      sounds.stopAudio()
      void openBookBanner(state.bookId, target)
    },
    // Closing `welfare` resets two flags, `shared` and `sharing`; the other names clear one flag
    // each.
    dialogClose(name: 'flower' | 'welfare' | 'low'): void {
      if (name === 'flower') state.flowerModal = false
      else if (name === 'welfare') state.shared = state.sharing = false
      else state[name] = false
    },
    /** Lets claimed points fly into the balance. */
    gain: (base: number, add: number, source: SourceRect) => nav.value?.mirelAdd(base, add, source),
  }
}
