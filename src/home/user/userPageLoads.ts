/*
 * Fills the reactive `state` and `status` of the "mine" tab. `refresh` waits for the bootstrap and
 * an idle moment, then starts one `loadAll` for the signed-in pupil, whose requests run side by
 * side and write their part of the state as they arrive. Before writing, they check through
 * `wanted` that the page is still in the showing that asked. `run` holds the load in progress;
 * `forgetRun` and `forgetUser` let go of it, so that the next `refresh` starts afresh.
 */
import { reactive } from 'vue'
import type { WelfareTask } from '@/components/rewards/answers'
import { ensureBootstrap } from '@/core/app/bootstrap'
import type { PageSession } from '@/core/page/pageSession'
import { pointsService } from '@/core/points'
import type { StudySummary } from '@/core/profile/answers'
import { auth, storage } from '@/core/services'
import { useMembershipStore, useSessionStore, useUserStatusStore } from '@/core/session/stores'
import type { UserRecord } from '@/core/session/user'
import type { ShareDetail } from '@/core/share/answers'
import { idle } from '@/platform/idle'
import { settle } from '../shared/settle'
import { insiderConfigLoader, isInsider } from './insiderConfig'
import { UserPageApi } from './userPageApi'

export interface UserPageState {
  report: StudySummary | null
  tasks: WelfareTask[]
  /** The family follows the official account. */
  subscribed: boolean
  share: ShareDetail | null
}

/** Under this name an insider's links are shared. */
export const sharerKey = 'diy_share_puid'

/**
 * `share` is left out because it doesn't depend on the pupil: it outlives `forgetUser` and is
 * asked for only while it is null.
 */
const ofNobody = () => ({ report: null, tasks: [], subscribed: true })

function keepProfile(profile: UserRecord): void {
  useSessionStore().ready(auth.getToken(), profile)
  useMembershipStore().syncUser(profile)
  storage.setRaw('userInfo', profile)
}

/**
 * Loads what the "mine" tab shows, anew on every showing, and drops what arrives for another showing or pupil.
 * `user` is the record that the page shows.
 */
export function createUserPageLoads(page: PageSession, user: () => UserRecord | null, data = new UserPageApi()) {
  const state = reactive<UserPageState>({ ...ofNobody(), share: null })
  /** `isAwaited`: nobody knows yet what there is to show of this pupil. */
  const status = reactive({ error: false, isAwaited: true, customPuid: '' })
  // Callers that come while this is set get the same promise, bound to the showing that began it.
  // A new showing therefore needs `forgetRun` first to get a load of its own.
  let run: Promise<void> | null = null

  async function loadProfile({ userid }: UserRecord, wanted: () => boolean): Promise<void> {
    const profile = await data.profile().catch(() => null)
    // The answer may come after the page has moved on or the session has been replaced; writing it
    // then would put an old record into the stores.
    if (!wanted() || auth.isSuperseded) return
    // Compared as text, so that 7 and "7" are the same pupil. Another pupil's profile counts as an
    // error, as does a failed request.
    if (profile && String(profile.userid) === String(userid)) keepProfile(profile)
    else status.error = true
  }

  async function loadPoints(wanted: () => boolean): Promise<void> {
    // Read only now, after `loadProfile`, so that the points are asked for with the record as it
    // stands after the profile was stored.
    const pupil = user()
    if (!pupil || !wanted()) return
    const take = pointsService.ask()
    await settle(data.points(pupil), wanted, balance => take(balance?.info?.total_usable_point))
  }

  // Points wait for the profile; the rest doesn't. A failed question about following counts as not
  // following, whereas `ofNobody` assumes true until an answer is there.
  async function loadAll(pupil: UserRecord, wanted: () => boolean): Promise<void> {
    status.error = false
    await Promise.all([
      loadProfile(pupil, wanted).then(() => loadPoints(wanted)),
      settle(data.summary(pupil.userid), wanted, (report) => { state.report = report }),
      settle(data.tasks(pupil.unionid), wanted, (tasks) => { state.tasks = tasks }),
      settle(data.subscribed(pupil.unionid).catch(() => false), wanted, (subscribed) => { state.subscribed = subscribed }),
      settle(insiderConfigLoader.load(), wanted, (config) => {
        useUserStatusStore().setInsider(isInsider(config, pupil.unionid))
        status.customPuid = storage.getCache<string>(sharerKey) ?? ''
      }),
      !state.share && settle(data.share(), wanted, (share) => { state.share = share }),
    ])
    if (wanted()) status.isAwaited = false
  }

  return {
    state,
    status,

    async refresh(): Promise<void> {
      if (!page.visible) return
      const view = page.capture()
      const wanted = () => page.valid(view)
      try {
        await ensureBootstrap()
        // Each call costs a cheap phone 3 ms, which the page itself needs first.
        await idle()
      }
      catch {
        // Without the bootstrap there is no pupil to load for, so the waiting ends here with an
        // error, but only for the showing that asked.
        if (wanted()) Object.assign(status, { error: true, isAwaited: false })
        return
      }
      const pupil = useSessionStore().userInfo
      if (!pupil || !wanted()) return
      if (!run) {
        const mine = run = loadAll(pupil, wanted).finally(() => {
          // `forgetRun` may have made room for a newer load meanwhile; an old one that ends late
          // must not clear that.
          if (run === mine) run = null
        })
      }
      return run
    },

    /** What is on its way is no longer wanted. */
    forgetRun() {
      run = null
    },

    forgetUser() {
      run = null
      // Assigned into the same object, since the page holds on to `state`.
      Object.assign(state, ofNobody())
      Object.assign(status, { isAwaited: true, customPuid: '' })
      useUserStatusStore().setInsider(false)
    },
  }
}
