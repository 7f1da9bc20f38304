import { DeadEnd } from '@/core/api/errors'
import type { PageMove } from '@/core/router/router'
import { decodeQuery, resolveRoute } from '@/core/router/url'
import { api } from '@/core/services'

/** What a short id in a code or link stands for. */
export interface SceneResolution {
  url: string
  query: Record<string, string>
  navigationType: Extract<PageMove, 'redirectTo' | 'reLaunch'>
}

interface StoredScene { path: string, query: string }

const STORED_ID_LENGTH = 32

const decodeQueryText = (value: unknown): string => decodeQuery({ value: String(value ?? '') }).value!

export function parseQueryString(url: string): Record<string, string> {
  const at = url.indexOf('?')
  const pieces = at < 0 ? [] : url.slice(at + 1).split('&').filter(Boolean)
  return Object.fromEntries(pieces.map((piece) => {
    const [name, ...value] = piece.split('=')
    return [decodeQueryText(name), decodeQueryText(value.join('=').replaceAll('+', ' '))]
  }))
}

export function toPageUrl(path: string, query = ''): string {
  const page = path.trim()
  if (!page || /^[a-z][a-z\d+.-]*:\/\//i.test(page)) throw new DeadEnd('中转地址不是小程序页面路径')
  const rest = query.trim().replace(/^[?&]+/, '')
  return resolveRoute(rest ? page + (page.includes('?') ? '&' : '?') + rest : page)
}

const SceneApi = {
  async resolveStoredScene(id: string): Promise<StoredScene> {
    const { data } = await api.request('/api/product/scheme/url/item', { id })
    if (!data?.path) throw new DeadEnd('中转地址缺少 path')
    return { path: data.path, query: data.query ?? '' }
  },
}

export class SceneResolver {
  constructor(private scenes: typeof SceneApi) {}

  async resolve(scene: unknown): Promise<SceneResolution> {
    const id = decodeQueryText(String(scene ?? '').trim())
    if (!id) throw new DeadEnd('缺少 scene')
    const { path, query } = await this.scenes.resolveStoredScene(id)
    const url = toPageUrl(path, query)
    return { url, query: parseQueryString(url), navigationType: id.length === STORED_ID_LENGTH ? 'redirectTo' : 'reLaunch' }
  }
}

export const sceneResolver = new SceneResolver(SceneApi)
