/*
 * Draws the pictures that are shared from a report. Both painters take the same way: background,
 * avatar and code are loaded together, a sheet of fixed size is painted from the back to the front
 * with the figures of the record, and its `toFile` gives the string they resolve to. One token
 * goes through the loading and the export.
 */
import { urlBases } from '@/core/config/settings'
import { loadAvatar, loadPicture } from '@/core/poster/media'
import { awaitPosterStep } from '@/core/poster/steps'
import type { UserRecord } from '@/core/session/user'
import type { Cancellable } from '@/core/step/awaitStep'
import { createPosterSheet } from '@/records/poster/sheet'
import type { ReadReport } from '@/reading/report/records'
import type { MaterialReportData } from '../materialScore/answers'

export interface PosterContent { record: ReadReport, user: UserRecord, codeUrl: string }
export type PosterPainter = (content: PosterContent, token: Cancellable, random?: () => number) => Promise<string>

const DAY = 24 * 60 * 60 * 1000

/**
 * The result keeps this order whichever picture arrives first, and both painters take it apart by
 * place. One failed picture rejects the whole, before anything is drawn.
 */
const loadPictures = (background: string, { user, codeUrl }: PosterContent, token: Cancellable) => Promise.all([
  loadPicture(`${urlBases.cos}/yw-static/images/${background}.png`, token),
  loadAvatar(user.avatar, token),
  loadPicture(codeUrl, token),
])

/** A score with what it is made of. */
export const drawScorePoster: PosterPainter = async (content, token) => {
  const { record, user } = content
  const [background, avatar, code] = await loadPictures('score-share-bg1', content, token)
  const sheet = createPosterSheet(600, 1000)
  // A day that has begun counts in full: 36 hours give 1.5, hence day 2. The floor of 1 catches a
  // missing `createtime` or one ahead of the device's clock.
  const days = Math.max(1, Math.ceil((Date.now() - (user.createtime ?? Date.now())) / DAY))
  const score = record.SuggestedScore ?? 0

  sheet.background(background)
  sheet.avatar(avatar, 80, 100, 40)
  sheet.text('完成今日朗读任务', 140, 96, { size: 36 })
  sheet.text(`我在「Voxbell」学习第${days}天`, 140, 130, { size: 20 })
  sheet.bar(40, 236, 80, 4, '#b4d9d1')
  sheet.text('不积跬步，无以至千里；不积小流，无以成江海', 40, 284, { size: 20, colour: '#ddd' })
  sheet.text('朗读课文', 40, 416, { size: 24, colour: '#333' })
  sheet.text(record.chapter_name, 40, 486, { size: 40, colour: '#333', room: 560 })
  // The right edge moves with the number of digits: 514 for 7, 530 for 85, 538 for 100.
  sheet.text(`${score}分`, score >= 100 ? 538 : score < 10 ? 514 : 530, 390, { size: 48, colour: '#ff6600', align: 'right' })

  const metrics = [['正确率', record.PronCompletion], ['流利率', record.PronFluency], ['发音', record.PronAccuracy]] as const
  metrics.forEach(([label, value = 0], row) => {
    const top = 552 + 64 * row
    sheet.text(label, 40, top + 24, { size: 24, colour: '#666' })
    sheet.bar(128, top + 10, 350, 8, '#f2f2f2')
    // One percent takes 3.5 of the track's 350, so 80 fills 280. The bounds keep the bar inside
    // the track, while the label shows the value as it came. The gradient is given the ends of the
    // whole track, 128 and 478, not those of the filled part.
    sheet.bar(128, top + 10, 3.5 * Math.min(100, Math.max(0, value)), 8, sheet.gradient(128, 478, '#00ba93', '#00dec5'))
    sheet.text(`${value}%`, 500, top + 24, { size: 24, colour: '#666' })
  })

  sheet.text('长按识别二维码', 40, 856, { size: 30, colour: '#000' })
  sheet.text('来听听我的朗读吧~', 40, 910, { size: 30, colour: '#000' })
  sheet.context.drawImage(code, 394, 794, 166, 166)
  return awaitPosterStep(() => sheet.toFile(), token)
}

/** The texts of a morning, and how long the pupil has kept it up. */
export const drawMorningPoster: PosterPainter = async (content, token, random = Math.random) => {
  const { date = '', morning_reading_statistic: statistic = {} } = content.record as MaterialReportData
  const { articles = [], done_day = 0, read_count = 0, today_read_count = 0, progress = 0 } = statistic
  // Picks a background from 0 to 5; `random` has to stay below 1, as `Math.random` does.
  const [background, avatar, code] = await loadPictures(`posts/Group-337-bg-${Math.floor(6 * random())}`, content, token)
  const sheet = createPosterSheet(594, 974)

  sheet.background(background)
  sheet.text(`${date.replaceAll('-', '.')} 晨读篇目`, 32, 84, { size: 44, bold: true })
  articles.slice(0, 3).forEach(({ category = '', title = '' }, row) => {
    const top = 120 + 66 * row
    const lift = row ? 2 : 0
    sheet.bar(32, top, 124, 46, 'rgba(255, 255, 255, 0.4)', 23)
    sheet.text(category, 94, top + 30 - lift, { size: 22, align: 'center' })
    sheet.text(title, 170, top + 32 - lift, { size: 28, bold: true, room: 392 })
  })
  // Of five texts three are listed, then dots and the total of 5 take the place of a fourth row.
  if (articles.length > 3) {
    sheet.text('......', 94, 342, { size: 28, bold: true, align: 'center' })
    sheet.text(`共${articles.length}篇`, 170, 348, { size: 28, bold: true })
  }

  sheet.avatar(avatar, 64, 657, 32)
  sheet.text(content.user.nickname ?? '', 110, 664, { size: 28 })
  sheet.text('我在『Voxbell』337晨读', 32, 744, { size: 36, bold: true })
  sheet.text(`坚持打卡${done_day}天`, 32, 804, { size: 36, bold: true })
  // Below 1 the progress keeps its fraction, so that 0.4 doesn't turn into 0. From 1 on it is cut,
  // not rounded: 99.6 shows as 99%.
  const figures = [['累计晨读(次)', read_count], ['晨读进度', `${progress < 1 ? progress : Math.trunc(progress)}%`], ['今日晨读(次)', today_read_count]] as const
  figures.forEach(([label, value], column) => {
    const centre = 70 + 140 * column
    sheet.text(value, centre, 886, { size: 36, bold: true, align: 'center' })
    sheet.text(label, centre, 922, { size: 20, align: 'center' })
  })
  // The white tile has the size of the code and would cover it if it were painted later.
  sheet.bar(458, 814, 100, 100, '#fff', 12)
  sheet.context.drawImage(code, 458, 814, 100, 100)
  sheet.text('长按识别二维码', 564, 944, { size: 16, align: 'right' })
  return awaitPosterStep(() => sheet.toFile(), token)
}
