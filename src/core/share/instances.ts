import { topPage } from '@/platform/pages'
import { useAppStore } from '../appStore'
import { shareCardTarget, shareLinkPage } from '../config/settings'
import { isPartnerChannel, useDistributionStore } from '../entry/distribution'
import { decodeQuery } from '../router/url'
import { api, storage } from '../services'
import { useSessionStore, useUserStatusStore } from '../session/stores'
import { ShareBuilder } from './builder'
import { MiniProgramLinks, ReportLinkCopier } from './links'
import { type Sharer, ShareParams } from './params'
import { shareRuntime } from './runtime'
import { ShareService } from './service'

function currentSharer(): Sharer {
  const { outm, adfn } = decodeQuery(useAppStore().lastShowOptions?.query)
  // Insiders may share in the name of somebody else.
  const chosen = useUserStatusStore().isInsider && storage.getCache<string>('diy_share_puid')
  return {
    puid: chosen || useSessionStore().userInfo?.unionid || '',
    outm,
    adfn,
    isPartnerChannel: isPartnerChannel(useDistributionStore().assocDistributor),
  }
}

export const shareParams = new ShareParams(currentSharer)
export const shareBuilder = new ShareBuilder(shareParams, topPage)
export const shareService = new ShareService(shareRuntime, shareCardTarget)
export const miniProgramLinks = new MiniProgramLinks(api, shareParams, shareLinkPage)
export const reportLinkCopier = new ReportLinkCopier(miniProgramLinks)

/** For the root of the app, which knows when it is shown and hidden. */
export const setShareAppVisible = (visible: boolean): void => shareService.setAppVisible(visible)
