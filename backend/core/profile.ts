/*
 * Tells the app how much a pupil has practised, how others see the pupil, and whether the official
 * account is followed. The figures are put together anew for each request from the daily counters,
 * the learning records and the modules that own likes, flowers and downloads. Only the mark for
 * following is stored here: the pages below /phone/official-account set it, and the app's
 * subscription query reads it back.
 */
import { readFileSync } from 'node:fs'
import type { StudySummary } from '../../src/core/profile/answers.ts'
import type { UserRecord } from '../../src/core/session/user.ts'
import type { InsiderConfig } from '../../src/home/user/answers.ts'
import { INSIDER } from '../accounts.ts'
import { type Call, defineFamily, type Whole } from '../family.ts'
import { ids } from '../params.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'
import { formerDownloadCount } from '../libraries/documents/downloads.ts'
import { countersOn, recordsOn, today } from '../records/practices.ts'
import { sharedRecords } from '../records/readers.ts'
import { findClassmate } from '../reading/classmates.ts'
import { likesReceived } from '../reading/likes.ts'
import { publicCard } from '../reading/report.ts'
import { flowersOf, studyDays } from '../study/practice-log.ts'
import { statisticsOf } from './statistics.ts'

/**
 * Read once when the module loads, so a changed page shows only after a restart, and a missing one
 * keeps the server from starting.
 */
const followPage = readFileSync(new URL('./follow.html', import.meta.url))

const followers = defineCollection<boolean>('followers')
/**
 * A pupil for whom nothing was ever stored counts as not following.
 */
const follows = (userid: number, world: World) => !!followers(world).get(userid)

function people(world: World) {
  return world.accounts.list().map(({ userid, nickname }) => ({ id: userid, name: nickname, following: follows(userid, world) }))
}

function publicCards({ params, world }: Call) {
  // Ids whose card has no nickname are dropped, so the answer can be shorter than the request.
  // Match the cards by userid, not by position.
  return ids(params.userids).map(userid => publicCard(userid, world)).filter(({ nickname }) => nickname)
}

const HALF_AN_HOUR = 30 * 60_000

/** What classmates never did isn't counted. */
type Summary = Whole<Omit<StudySummary, Uncounted>> & Pick<StudySummary, Uncounted>
/**
 * These fields stay as the app's type declares them, so the summary of a classmate may lack them.
 */
type Uncounted = 'listen_count' | 'morning_read_days' | 'download_count'

function summary(call: Call): Summary {
  const { world } = call
  // Settles whose records the call is about. Everything below must use this userid, which may be
  // another than that of the signed-in pupil.
  const { userid, share_key } = sharedRecords(call)
  const classmate = findClassmate(userid)
  const ofToday = { today: today(), today_online_duration: countersOn(world, userid, today()).online_duration ?? 0, today_record_count: recordsOn(world, userid, today()).length }
  // A classmate's time is derived from the days of study: 12 days give 12 × 30 minutes, so 6 hours
  // in milliseconds. `ofToday` comes last, so its figures win over any of the same name in the
  // stored summary.
  if (classmate) return { share_key, ...classmate.summary, online_duration: HALF_AN_HOUR * classmate.summary.study_days, ...ofToday }
  const days = statisticsOf(world, userid)
  // Adds up one counter over all days. A day without it counts as 0, so 2, nothing and 3 make 5.
  const total = (name: string) => Object.values(days).reduce((sum, day) => sum + (day[name] ?? 0), 0)
  return {
    share_key,
    study_days: studyDays(world, userid),
    listen_count: total('listen_count'),
    read_count: total('read_count'),
    recite_count: total('recite_count'),
    morning_read_days: Object.values(days).filter(day => day.morning_read_count).length,
    download_count: total('download_count') + formerDownloadCount(userid),
    online_duration: total('online_duration'),
    ...ofToday,
  }
}

/** Our own people, who may choose the name under which they share. */
const insiders = ({ accounts }: World): InsiderConfig => ({ insider_unionid_list: [{ value: accounts.find(INSIDER)!.unionid }] })

/** What is known of a pupil beyond the account: counters, the card that others see, and whether the family follows our official account. */
export const family = defineFamily({
  signedIn: {
    '/api/product/user/info/get': ({ user, world }): typeof user & Whole<Pick<UserRecord, 'like_count' | 'user_flower'>> => ({ ...user, like_count: likesReceived(world, user.userid), user_flower: flowersOf(world, user.userid) }),
    '/api/product/subscribe/query': ({ user, world }) => ({ is_subscribe: follows(user.userid, world) }),
    '/api/product/user/statistic/summary': summary,
    '/api/product/yw/users/info': publicCards,
  },
  files: { '/qz-config/common/user-config.json': insiders },
  http(app, world) {
    // The other company's side: there people follow the official account.
    app.get('/phone/official-account', (_, reply) => reply.type('text/html; charset=utf-8').send(followPage))
    app.get('/phone/official-account/followers', () => people(world))
    // The account is named in the body, as the phone's page has no session of the app. An unknown
    // one changes nothing, and a missing `following` is stored as false. The answer is the whole
    // list after the change, in the same form as the GET route gives it.
    app.post('/phone/official-account/followers', (request) => {
      const { account, following } = (request.body ?? {}) as { account?: number, following?: boolean }
      const user = world.accounts.find(Number(account))
      if (user) followers(world).put(user.userid, !!following)
      return people(world)
    })
  },
})
