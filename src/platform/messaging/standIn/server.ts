import { httpRequest } from '../../http'

export interface Account { id: string, name: string, note: string }

async function ask<T>(path: string, data?: unknown): Promise<T> {
  const { statusCode, data: answer } = await httpRequest({
    url: `/phone/messaging/${path}`,
    ...(data !== undefined && { method: 'POST', data, header: { 'content-type': 'application/json' } }),
    timeout: 8000,
  }).catch(() => { throw new Error('网络不太好，请稍后再试') })
  if (statusCode >= 500) throw new Error(`消息应用的服务没有回应（${statusCode}）`)
  if (statusCode !== 200) throw new Error((answer as { error: string }).error)
  return answer as T
}

/** The people who are signed in to the other app on this device. */
export const fetchAccounts = () => ask<Account[]>('accounts')

/** The id of a new account. */
export const createAccount = async (name: string) => (await ask<Pick<Account, 'id'>>('accounts', { name })).id

/** A code that counts once and only for a short time. */
export const issueCode = async (provider: string, account: string) => (await ask<{ code: string }>('code', { provider, account })).code
