/*
 * Refuses empty addresses and appIds, then leads web pages through the router to the app's own
 * webview page and everything else through WeChatBridge.
 */
import { customerService } from '../config/settings'
import { navigate, type NavigationResult } from '../router/router'
import { type MiniProgramRequest, WeChatBridge } from './bridge'

/** The ways out of the app: web pages, the customer service and mini programs. */
export const ExternalOpener = {
  async openWebview(address: string, redirect = false): Promise<NavigationResult> {
    if (!address?.trim()) throw new Error('网页地址不能为空')
    return navigate(redirect ? 'redirectTo' : 'navigateTo', { url: '/pkgCommon/pages/webview/index', params: { pageUrl: address } })
  },

  openCustomerService: (url = customerService.url): Promise<void> => WeChatBridge.openCustomerService(url, customerService.corpId),

  async openMiniProgram(request: MiniProgramRequest): Promise<void> {
    // This rejection comes before any operation starts, so no dialog appears unless the caller
    // shows one.
    if (!request.appId) throw new Error('小程序 appId 不能为空')
    await WeChatBridge.openMiniProgram(request)
  },
}
