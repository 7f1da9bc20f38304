/*
 * Puts together what the "mine" tab shows and does, as one reactive model. Who the pupil is comes
 * from the session, membership and distribution stores; the loads fill `state` and `status`; the
 * page's show and hide events start and end the work. A `PageSession` ties running operations to
 * the visible page and the signed-in pupil, so late results can be told from current ones. A
 * change of pupil clears the old data before anything new is asked.
 */
import { computed, onScopeDispose, reactive, toRefs, watch } from 'vue'
import { miniPrograms, webPages } from '@/core/config/settings'
import { isPartnerChannelMember, useDistributionStore } from '@/core/entry/distribution'
import { ExternalOpener } from '@/core/external/opener'
import { PageSession } from '@/core/page/pageSession'
import { normalizeAvatar } from '@/core/profile/avatar'
import { storage } from '@/core/services'
import { useMembershipStore, useSessionStore, useUserStatusStore } from '@/core/session/stores'
import { writeClipboard } from '@/platform/clipboard'
import { showToast } from '@/platform/dialogs'
import { usePageEvents } from '@/platform/usePage'
import { useHomeAudience } from '../shared/homeAudience'
import { openPage } from '../shared/openPage'
import { TeacherAppOpener } from './teacherApp'
import { createUserPageLoads, sharerKey } from './userPageLoads'
import { yesterdayText } from './yesterdayText'

const WEEK = 7 * 24 * 60 * 60 * 1000

/** The "mine" tab: who the pupil is, what was learned and earned, and the ways to everything around it. */
export function useUserPage() {
  const session = useSessionStore()
  const membership = useMembershipStore()
  const entry = useDistributionStore()
  const audience = useHomeAudience()

  const userid = () => String(session.userInfo?.userid ?? '')
  // The stored profile counts only if it belongs to the pupil of the session. Right after a change
  // it may still be the previous one's, and then the session's own record is shown.
  const user = computed(() => String(membership.serverUser?.userid ?? '') === userid() ? membership.effectiveUser : session.userInfo)
  const ready = computed(() => !!user.value && audience.ready.value)
  /** Hides what isn't for those for whom a partner pays, also while nobody knows who that is. */
  const isPartner = computed(() => !ready.value || isPartnerChannelMember(entry.assocDistributor, user.value))
  // True while `isPartner` hides things although the audience already says that this pupil has no
  // partner.
  const isReserved = computed(() => isPartner.value && !audience.isPartner.value)
  // The setting may be missing; `Number(undefined)` is NaN and so leaves the entry off.
  const teacherEnabled = computed(() => !isPartner.value && Number(entry.assocDistributor?.channel_config?.need_homework_entry) === 1)

  const page = new PageSession(() => ({ userid: userid() }))
  const ui = reactive({ visible: false, teacherPopup: false })
  const loads = createUserPageLoads(page, () => user.value)
  // Shared by both kinds of external app, so a tap on one is ignored while the other is opening.
  let isOpening = false

  usePageEvents({
    show() {
      page.show()
      ui.visible = true
      void loads.refresh()
    },
    // The popup is closed as well, so it doesn't greet the pupil on return.
    hide() {
      page.hide()
      loads.forgetRun()
      Object.assign(ui, { visible: false, teacherPopup: false })
    },
  })
  onScopeDispose(() => page.dispose())

  // Sync, so that no reader sees the new pupil beside the old one's data. The refresh comes last:
  // started earlier, its run would be wiped by the reset before it.
  watch(userid, () => {
    page.reset()
    loads.forgetUser()
    ui.teacherPopup = false
    void loads.refresh()
  }, { flush: 'sync' })
  // The popup may be open when the answer about the partner changes, and would otherwise outlast
  // its entry.
  watch(isPartner, (hidden) => {
    if (hidden) ui.teacherPopup = false
  })

  const web = (address: string) => void ExternalOpener.openWebview(address)

  // `reactive` unwraps the refs, so readers need no `.value`. `toRefs` keeps the fields tied to
  // their source: setting `teacherPopup` on the model sets it in `ui`.
  return reactive({
    user,
    ready,
    isPartner,
    /** The place of what `isPartner` hides is kept free: this pupil will surely see it. */
    isReserved,
    hasOffers: computed(() => !isPartner.value || isReserved.value),
    avatar: computed(() => normalizeAvatar(user.value)),
    teacherEnabled,
    state: loads.state,
    ...toRefs(loads.status),
    ...toRefs(ui),
    refresh: loads.refresh,
    go: openPage,
    web,
    task(target?: string) {
      if (!target) return
      if (/^https?:\/\//i.test(target)) web(target)
      else openPage(target)
    },
    customer: () => web(webPages.help),
    report: () => openPage('/pkgStudy/pages/studyReport/index', { date: yesterdayText() }),

    async external(kind: 'teacher' | 'family'): Promise<void> {
      if (isOpening || !page.visible) return
      isOpening = true
      try {
        // The `await` matters: without it a rejection would escape the `catch`, and `isOpening`
        // would be false again before the app had opened.
        if (kind === 'family') return await ExternalOpener.openMiniProgram({ appId: miniPrograms.family.appId, path: '/pages/index/index', allowFullScreen: true })
        await TeacherAppOpener.open()
        ui.teacherPopup = false
      }
      catch {
        // The pupil has been told why.
      }
      finally {
        isOpening = false
      }
    },

    async copyId(): Promise<void> {
      if (!user.value) return
      // Taken before the clipboard is written. If the page was left or the pupil changed in the
      // meantime, the toast is dropped.
      const view = page.captureOperation()
      const isCopied = await writeClipboard(String(user.value.userid)).then(() => true, () => false)
      if (page.validOperation(view)) showToast(isCopied ? { title: '复制成功', icon: 'success' } : { title: '复制失败，请重试' })
    },

    savePuid(): void {
      if (!useUserStatusStore().isInsider) return
      // The trimmed name goes back into the field, so the pupil sees what is stored. An empty one
      // is stored too and replaces an earlier name.
      const puid = loads.status.customPuid = loads.status.customPuid.trim()
      try {
        storage.setCache(sharerKey, puid, WEEK)
        showToast({ title: '保存成功' })
      }
      catch {
        showToast({ title: '保存失败，请重试' })
      }
    },
  })
}

export type UserPageModel = ReturnType<typeof useUserPage>
