import type { MessagingApp } from './types'

const missing = () => Promise.reject({ errMsg: '消息应用尚未就绪' })

export const browserMessagingApp: MessagingApp = {
  loginProviders: async () => [{ id: 'weixin' }],
  shareProviders: async () => [{ id: 'weixin', installed: true }],
  authorize: missing,
  share: missing,
  offersMiniPrograms: () => true,
  launchMiniProgram: missing,
  openServiceChat: missing,
}
