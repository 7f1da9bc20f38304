/*
 * Checks which avatars give way to the default picture, and what the lookups make of answers
 * without the expected record. Requests are answered by a mock, and modules are imported inside
 * the tests, after their surroundings are set up.
 */
import { beforeEach, expect, test, vi } from 'vitest'

const request = vi.fn()
const client = { request }

beforeEach(() => {
  request.mockReset()
  // A module already loaded would keep the marker of the case before.
  vi.resetModules()
})

const shown = async (avatar: string | undefined, marker: string) => {
  // Unlike vi.mock, doMock isn't hoisted: it can use the marker, but affects only imports that
  // follow.
  vi.doMock('../config/settings', () => ({ avatarMarkers: { host: marker, defaultPicture: marker } }))
  const { defaultAvatar, normalizeAvatar } = await import('./avatar')
  return normalizeAvatar({ avatar }) === defaultAvatar ? 'default' : normalizeAvatar({ avatar })
}

test.each([
  [undefined, 'chatpics', 'default'],
  ['', '', 'default'],
  ['/images/default_user_logo.png', '', 'default'],
  ['../images/pupil.png', '', 'default'],
  ['https://chatpics.example/a.png', 'chatpics', 'default'],
  ['https://chatpics.example/a.png', '', 'https://chatpics.example/a.png'],
  ['https://faces.example/a.png', 'chatpics', 'https://faces.example/a.png'],
])('the avatar %s with the marker "%s" shows %s', async (avatar, marker, expected) => {
  expect(await shown(avatar, marker)).toBe(expected)
})

test('answers without the expected record', async () => {
  const { fetchProfile, fetchStudySummary, fetchUsersInfo } = await import('./lookups')
  // The answers are used up in this order, so the three calls below have to keep it.
  request.mockResolvedValueOnce({ data: { nickname: '小明' } }).mockResolvedValueOnce({ data: [] }).mockResolvedValueOnce({ data: null })
  await expect(fetchProfile(client)).rejects.toThrow('用户信息响应缺少 userid')
  expect(await fetchUsersInfo(client, 7)).toBeUndefined()
  expect(request).toHaveBeenLastCalledWith('/api/product/yw/users/info', { userids: '7' })
  expect(await fetchStudySummary(client, 7)).toEqual({})
})
