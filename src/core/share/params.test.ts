import { expect, test } from 'vitest'
import { ShareBuilder } from './builder'
import { toMiniProgramPath } from './card'
import { type Sharer, ShareParams } from './params'

const pupil: Sharer = { puid: 'union-7', outm: 'autumn', adfn: '', isPartnerChannel: false }
const page = { route: 'pkgReading/pages/list/index', query: { book_id: '7', puid: 'somebody', outm: 'spring', name: '%E6%98%A5' } }
const builderFor = (sharer: Partial<Sharer> = {}, open: typeof page | undefined = page) =>
  new ShareBuilder(new ShareParams(() => ({ ...pupil, ...sharer })), () => open)

test.each([
  ['the current page', {}, {}, '/pkgReading/pages/list/index?book_id=7&name=%E6%98%A5&puid=union-7&outm=autumn'],
  ['an own value in place of the page\'s', {}, { params: { book_id: 8, name: null } }, '/pkgReading/pages/list/index?book_id=8&puid=union-7&outm=autumn'],
  ['another page without an earlier sharer', {}, { path: 'pages/index/index?a=x+y&outm=old&isShowSplashAd=1', params: { puid: 'old' } }, '/pages/index/index?a=x%20y&puid=union-7&outm=autumn'],
  ['a path of an earlier version', { outm: '' }, { path: '/subpackageB/pages/newWord/index', params: { id: 0 } }, '/pkgLiteracy/pages/newWord/index?id=0&puid=union-7'],
  ['a partner\'s customer', { puid: '', outm: undefined, adfn: 'x', isPartnerChannel: true }, { path: '/pages/index/index' }, '/pages/index/index?puid=&adfn=x&isShowSplashAd=false'],
])('%s is shared in the sharer\'s own name', (_, sharer, spec, path) => {
  expect(builderFor(sharer).buildShare({ title: '一起读', ...spec }).path).toBe(path)
})

test('the timeline opens the current page in the sharer\'s own name', () => {
  expect(builderFor().buildTimeline({ title: '一起玩', params: { book_id: 8 } })).toEqual({ title: '一起玩', imageUrl: undefined, query: 'book_id=8&name=%E6%98%A5&puid=union-7&outm=autumn' })
})

test('without an open page there is nothing to share', () => {
  expect(() => new ShareBuilder(new ShareParams(() => pupil), () => undefined).buildShare({ title: '' })).toThrow('当前页面路由不可用')
})

test.each([
  ['/pages/index/index?puid=&fid=3&a=1', 'pages/index/index?a=1'],
  ['/pages/index/index?puid=', 'pages/index/index'],
  ['/pages/index/index?puid=u&&fidelity=1', 'pages/index/index?puid=u&fidelity=1'],
])('the card path of %s is %s', (path, expected) => {
  expect(toMiniProgramPath(path)).toBe(expected)
})
