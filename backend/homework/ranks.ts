/*
 * Builds the ranking of one homework for a viewer who belongs to its class. The standings arrive
 * sorted and numbered, and each becomes a row that joins the pupil's card with its best record.
 * The viewer's own child is looked up apart and its row repeated beside the list. The level ranks
 * share the card and the choice of child, but count finished levels instead.
 */
import type { RankAnswer, RankRow } from '../../src/study/classes/teachRecords.ts'
import { findText } from '../content/articles.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { pointsOf } from '../reading/rank.ts'
import { publicCard } from '../reading/report.ts'
import type { World } from '../world.ts'
import { belongsTo, isKeptFrom, type Pupil, pupilsOf } from './classes.ts'
import { reportId } from './homework.ts'
import { kindOf } from './kinds.ts'
import { type Standing, standings } from './records.ts'
import { findHomework, type Homework } from './tasks.ts'

/** What classmates see of a child: its name in the class, and what the account wears. */
export function pupilCard(world: World, { name, accounts: [userid = 0], memberId, isPrivate }: Pupil): RankRow {
  // The account's nickname is dropped in favour of the name in the class. A pupil without an
  // account is looked up as userid 0.
  const { nickname: _, ...worn } = publicCard(userid, world)
  return { ...worn, nickname: name, memberid: memberId, point_num: pointsOf(world, userid), is_privacy: isPrivate ? 1 : 0 }
}

/** The card of a shared rank names the child of whoever shared it, so only the viewer's own children count. */
export function viewersChild(world: World, user: Call['user'], classId: number, isNamed: (pupil: Pupil) => boolean): Pupil | undefined {
  const own = pupilsOf(world, user).filter(({ classes }) => classes.includes(classId))
  // A name that fits none of the viewer's children falls back to the first one in this class, or
  // to undefined.
  return own.find(isNamed) ?? own[0]
}

/**
 * A private child keeps its place and score here; only the id of its report is withheld. Homework
 * without words gets empty sections.
 */
function row({ user, world }: Call, { words = [] }: Homework, { pupil, record, rank }: Standing): Whole<Omit<RankRow, 'completed_levels'>, 'record_id' | 'duration'> {
  return {
    ...pupilCard(world, pupil),
    rank,
    record_id: isKeptFrom(user, pupil) ? undefined : reportId(record) || undefined,
    score: record.score ?? 0,
    level: record.level ?? 1,
    duration: record.duration,
    // The page counts these and takes off the wrong ones.
    sections: words.slice(0, record.total).map(({ id, value }) => ({ id, value })),
    error_words_count: record.errorCount,
  }
}

function homeworkRank(call: Call): Whole<Omit<RankAnswer, 'my_rank'>, 'chapter_id'> & Pick<RankAnswer, 'my_rank'> {
  const { params, user, world } = call
  const homework = findHomework(params.homework_id)
  if (!homework || !belongsTo(world, user, homework.classId)) throw new Refusal(404, '没有找到这份作业')
  // Every homework passed in gets an entry, even an empty one, so this lookup finds a list.
  const rows = standings(world, [homework]).get(homework.id)!

  const child = viewersChild(world, user, homework.classId, ({ memberId }) => memberId === Number(params.memberid))
  // Whoever handed in nothing has no standing: such a child is shown by its bare card with score
  // 0, and a viewer without a child here gets null.
  const standing = rows.find(({ pupil }) => pupil.id === child?.id)
  const { behavior, notice, title, article } = homework
  return {
    list: rows.map(standing => row(call, homework, standing)),
    oneself_record: standing ? row(call, homework, standing) : child ? { ...pupilCard(world, child), score: 0 } : null,
    chapter_title: article ? findText(article)!.text.title[0] : title,
    title,
    chapter_id: article,
    notice,
    behavior,
    behavior_cn: kindOf(homework).label,
    group: article ? 'textbook' : '',
  }
}

/** How the pupils of a class did one task. */
export const family = defineFamily({
  signedIn: { '/api/teach/homework/rank': homeworkRank },
})
