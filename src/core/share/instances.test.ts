import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { storage } from '../services'
import { useSessionStore, useUserStatusStore } from '../session/stores'
import { shareParams } from './instances'

test.each([
  [true, 'friend', 'friend'],
  [true, '', 'own'],
  [false, 'friend', 'own'],
])('insider: %s, chosen name: "%s", shares as %s', (isInsider, chosen, puid) => {
  setActivePinia(createPinia())
  useSessionStore().ready('token', { userid: 7, unionid: 'own' })
  useUserStatusStore().setInsider(isInsider)
  storage.setCache('diy_share_puid', chosen, 1000)
  expect(shareParams.buildCommonQuery()).toBe(`puid=${puid}`)
})
