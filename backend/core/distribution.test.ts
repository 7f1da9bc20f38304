// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer, type TestServer } from '../testing.ts'

let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

const ASSOCIATE = '/api/product/user/assoc/distributor'

test('a distributor\'s link binds the pupil, and the pupils who are brought along', async () => {
  const [first, friend] = [await server.signIn('班级学生'), await server.signIn('两天新生')]
  const associate = async (who: { token: string }, params = {}) => (await server.call(ASSOCIATE, params, who.token)).data
  // Without a binding, a code or an inviter there is no distributor to name.
  expect(await associate(first)).toBeNull()
  expect(await associate(first, { fid: 'chenguang' })).toMatchObject({ channel: '晨光书店', channel_config: { need_about_entry: 1 } })
  // The code of another distributor changes nothing once the pupil is bound.
  expect(await associate(first, { fid: 'partner' })).toMatchObject({ channel: '晨光书店' })
  // The friend sends no code. The distributor comes from the binding that the first pupil got
  // above.
  expect(await associate(friend, { puid: first.unionid })).toMatchObject({ channel: '晨光书店' })
  // This member was never bound here; the channel group of the account alone leads to the
  // distributor.
  expect(await associate(await server.signIn('渠道会员'))).toMatchObject({ channel_group: 'pmwq' })
})

test('an invitation counts once, for the signed-in pupil, and nobody invites himself', async () => {
  const [inviter, invited] = [await server.signIn('班级学生'), await server.signIn('五天新生')]
  // The server doesn't read `be_invited_unionid`; the invited pupil is the one whose token comes
  // with the call.
  const report = (who: { token: string }) => server.call('/api/product/invite/report', { inviter_unionid: inviter.unionid, be_invited_unionid: 'union-100002', invite_activity: 6 }, who.token)
  expect([(await report(invited)).code, (await report(invited)).code, (await report(inviter)).code]).toEqual([200, 200, 400])
  // Two accepted reports leave one entry, and the activity sent as the number 6 is kept as text.
  expect(await server.control('invitations')).toMatchObject([{ inviter: inviter.userid, userid: invited.userid, activity: '6' }])
})
