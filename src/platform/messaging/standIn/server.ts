import { httpRequest } from '../../http'

export interface Account { id: string, name: string, note: string }

async function ask<T>(path: string, data?: unknown): Promise<T> {
  const { statusCode, data: answer } = await httpRequest({
    url: `/phone/messaging/${path}`,
    ...(data !== undefined && { method: 'POST', data, header: { 'content-type': 'application/json' } }),
    timeout: 8000,
  })
  if (statusCode !== 200) throw { errMsg: `消息应用的服务没有回应（${statusCode}）` }
  return answer as T
}

/** The people who are signed in to the other app on this device. */
export const fetchAccounts = () => ask<Account[]>('accounts')

/** A code that counts once and only for a short time. */
export const issueCode = async (provider: string, account: string) => (await ask<{ code: string }>('code', { provider, account })).code
