/*
 * Paints a 594 by 972 poster from a pupil's counters, a random quote and a random background. The
 * quote and the background's number are drawn first, then the three pictures load side by side,
 * and only when they are all there is the sheet made and painted from the background upwards. What
 * is painted later lies over what came before, so the order of the calls matters. The token goes
 * to each load and to the final step that writes the file, whose path is the result.
 */
import { posterCodePicture, urlBases } from '@/core/config/settings'
import { formatDate } from '@/core/page/calendar'
import { loadAvatar, loadPicture } from '@/core/poster/media'
import { awaitPosterStep } from '@/core/poster/steps'
import type { StudySummary } from '@/core/profile/answers'
import type { Cancellable } from '@/core/step/awaitStep'
import { createPosterSheet } from './sheet'

export interface PosterUser { userid?: number | string, nickname?: string, name?: string, avatar?: string }

/** Counters of the morning readings. */
export interface MorningStatistic { done_day?: number, read_count?: number, today_read_count?: number }

export interface LearningPosterContent {
  user: PosterUser
  summary: StudySummary
  /** The poster then tells of the morning readings. */
  morning?: MorningStatistic
}

const PosterQuotes = [
  { cn: '读书破万卷，下笔如有神。', author: '—— 《赠韦右丞》唐・杜甫' },
  { cn: '博观而约取，厚积而薄发。', author: '—— 《稼说送张琥》宋・苏轼' },
  { cn: '学如逆水行舟，不进则退。', author: '—— 《增广贤文》明・佚名' },
  { cn: '博学之，审问之，慎思之，明辨之，笃行之。', author: '——《礼记・中庸》，西汉・戴圣' },
  { cn: '读万卷书，行万里路。', author: '—— 《画禅室随笔》明・董其昌' },
  { cn: '旧书不厌百回读，熟读深思子自知。', author: '—— 《送安惇秀才失解西归》宋・苏轼' },
]

const WIDTH = 594
const HEIGHT = 972
const LEFT = 32
const QUOTE_TOP = 144
const QUOTE_LINE = 28
const QUOTE_ROOM = 534.6
const CODE_SIDE = 100

/**
 * Any `morning` object, even an empty one, chooses the two morning counters; without it the four
 * study counters are taken. Missing days become 0 here, while missing counts are passed on and
 * become 0 when painted.
 */
function wordsOf({ summary, morning }: LearningPosterContent) {
  if (morning) {
    return {
      days: `已坚持337晨读打卡${morning.done_day ?? 0}天`,
      counters: [['累计晨读(篇)', morning.read_count], ['今日晨读(次)', morning.today_read_count]] as const,
    }
  }
  return {
    days: `已学习打卡${summary.study_days ?? 0}天`,
    counters: [
      ['337晨读(天)', summary.morning_read_days],
      ['听课文(次)', summary.listen_count],
      ['朗读课文(次)', summary.read_count],
      ['背诵课文(次)', summary.recite_count],
    ] as const,
  }
}

/** Paints what a pupil has learned, as a picture file to keep or to send. */
export async function paintLearningPoster(content: LearningPosterContent, token: Cancellable, random = Math.random, now = () => new Date()): Promise<string> {
  const { user, morning } = content
  // Gives 0 to 5: a random value of 0.5 gives 3, and 0.99 gives 5. The limit must match both the
  // length of the quote list and the numbers in the background file names.
  const anyOfSix = () => Math.floor(6 * random())
  const quote = PosterQuotes[anyOfSix()]!
  const [background, avatar, code] = await Promise.all([
    loadPicture(`${urlBases.cos}/yy-static/images/word_recite_bg_${anyOfSix()}.png`, token),
    loadAvatar(user.avatar, token),
    loadPicture(posterCodePicture, token),
  ])

  const sheet = createPosterSheet(WIDTH, HEIGHT)
  sheet.background(background)
  sheet.text(formatDate(now()).replaceAll('-', '.'), LEFT, 84, { size: 44, bold: true })
  const lines = sheet.wrap(quote.cn, QUOTE_ROOM, { size: 24 })
  lines.forEach((line, index) => sheet.text(line, LEFT, QUOTE_TOP + index * QUOTE_LINE, { size: 24 }))
  // The right edge is LEFT + QUOTE_ROOM, 32 + 534.6 = 566.6. The author moves down with the quote:
  // two lines put the baseline at 144 + 28 + 48 = 220.
  sheet.text(quote.author, 566.6, QUOTE_TOP + (lines.length - 1) * QUOTE_LINE + 48, { size: 20, align: 'right' })

  const { days, counters } = wordsOf(content)
  sheet.avatar(avatar, 64, 655, 32)
  sheet.text(user.nickname || user.name || '', 110, 662, { size: 28 })
  sheet.text('我在『Voxbell』', LEFT, 742, { size: 36, bold: true })
  sheet.text(days, LEFT, 802, { size: 36, bold: true })
  counters.forEach(([label, count], column) => {
    // Columns are 140 wide, so the centres are 70, 210, 350 and 490.
    const centre = 140 * column + 70
    sheet.text(count ?? 0, centre, 884, { size: 36, bold: true, align: 'center' })
    sheet.text(label, centre, 920, { size: 20, align: 'center' })
  })

  // Two counters leave room for the code beside them; above four it moves up.
  const codeBottom = HEIGHT - (morning ? 60 : 248)
  // With morning counters the bottom is 972 - 60 = 912 and the square starts at 812; otherwise it
  // ends at 724 and starts at 624, above the counters.
  sheet.code(code, 458, codeBottom - CODE_SIDE, CODE_SIDE)
  sheet.text('长按识别二维码', 564, codeBottom + 30, { size: 16, align: 'right' })

  return awaitPosterStep(() => sheet.toFile(), token)
}
