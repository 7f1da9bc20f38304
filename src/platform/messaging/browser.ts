/*
 * Plays the messaging app in a browser, steered by device controls that are read anew on every
 * call. Both provider lists come from one function; signing in, sharing and the launches go
 * through `visit`, which fails, hangs or opens the screens and passes their answer on.
 */
import { renewOpenPage } from '../fetchedLater'
import { readControls } from './controls'
import type { MessagingApp, MessagingProvider } from './types'
import type { Visit } from './visit'

const never = () => new Promise<never>(() => {})

async function listProviders(): Promise<MessagingProvider[]> {
  const { listing, providers = ['weixin'], installed = true } = readControls()
  if (listing === 'stuck') return never()
  if (listing === 'fail') throw { errMsg: '无法读取服务列表' }
  return providers.map(id => ({ id, installed }))
}

/** Shows the other app for one request. It is fetched only now, so it costs nothing to those who never go there. */
async function visit(request: Visit): Promise<unknown> {
  // A missing app is checked first, so it wins over any `answer` that is set.
  const { answer, installed } = readControls()
  if (installed === false) throw { errMsg: '未安装微信' }
  if (answer === 'refuse') throw { errMsg: '请求被拒绝' }
  if (answer === 'cancel') throw { errMsg: '用户已取消' }
  if (answer === 'stuck') return never()
  // The catch covers only the loading of the module; what the screens refuse reaches the caller
  // unchanged.
  const { openStandIn } = await import('./standIn/open').catch(async () => {
    await renewOpenPage()
    throw { errMsg: '无法打开微信，请检查网络后重试' }
  })
  const reply = openStandIn(request)
  if (answer !== 'silent') return reply
  // Nobody else listens to this reply, so a refusal would otherwise count as an unhandled
  // rejection.
  reply.catch(() => {})
  return never()
}

export const browserMessagingApp: MessagingApp = {
  loginProviders: listProviders,
  shareProviders: listProviders,
  authorize: request => visit({ kind: 'authorize', request }) as Promise<{ code?: string }>,
  share: async (message) => { await visit({ kind: 'share', message }) },
  offersMiniPrograms: () => true,
  launchMiniProgram: async (launch) => { await visit({ kind: 'miniProgram', launch }) },
  openServiceChat: async (chat) => { await visit({ kind: 'service', chat }) },
}
