/*
 * Fetches the report on one reading and supplies what is particular to such texts: how the answer
 * is normalized, shared, challenged and left. `normalize` settles the level in `level_info`, where
 * `share` and `challenge` look for it. Whether the page is that of a tongue twister and whether it
 * was shared decide on addresses and wording.
 */
import { api, storage } from '@/core/services'
import { soundAddress } from '@/study/audio/soundAddress'
import { navigate } from '@/core/router/router'
import type { ExtraReportOptions } from '../report/extraReport'
import type { MaterialReportData } from './answers'

const page = (name: string) => `/pkgLiteracy/pages/${name}/index`

/** Null when there is no such record any more. */
export async function readMaterialReport(params: object): Promise<MaterialReportData | null> {
  const { data } = await api.request('/api/product/yw/material/record/query', { ...params })
  // Has to come before the check for a user: such an answer without a user would otherwise throw
  // instead of giving null.
  if (data?.errCode === -1) return null
  if (!data?.user) throw new Error('报告数据缺失')
  return data
}

/**
 * A title can be made before there is a report: the name is then empty and the score 0. The
 * twister check comes first, so on a twister page it wins over whatever `from` says.
 */
function shareTitle(report: MaterialReportData | null, isTwister: boolean, isShared: boolean): string {
  const name = report?.chapter_name ?? ''
  const score = report?.SuggestedScore ?? 0
  if (isTwister || report?.from === 'TongueTwister') return `我挑战了绕口令《${isTwister ? name.replace(/[《》]/g, '') : name}》，得分${score}，欢迎挑战我${isShared ? '！' : ''}`
  if (report?.from === 'MorningReading') {
    const { done_day = 0, read_count = 0 } = report.morning_reading_statistic ?? {}
    return `我已坚持晨读${done_day}天，累计阅读${read_count}篇文章，邀请你一起每日晨读！`
  }
  return `我朗读了《${name}》，得分${score}，欢迎挑战我！（不用下载安装）`
}

interface Place {
  isTwister: boolean
  isShared: boolean
  /** The address tells the level of records that don't know theirs. */
  level(): number
  shareImage(): string | undefined
}

/** How reports on such texts differ from those of other programmes. */
export function materialReportOptions({ isTwister, isShared, level, shareImage }: Place): ExtraReportOptions<MaterialReportData> {
  return {
    shared: isShared,
    taskSlug: 'yw_morning_reading',
    isShowGoods: !isTwister,
    encouragementFrom: '',
    likeFrom: 'material',
    sourcePage: page(`${isTwister ? 'scoreRkl' : 'score'}${isShared ? 'Share' : ''}`).slice(1),
    // A level that is missing or 0 is taken from the address. The word scores of the sections are
    // joined in order, [a, b] and [c] giving [a, b, c], and a section without any adds nothing.
    normalize: answer => ({
      ...answer,
      level_info: { ...answer.level_info, level: answer.level || level() },
      wordscore: (answer.sections ?? []).flatMap(({ wordscore }) => wordscore ?? []),
      audio_url: soundAddress(answer.audio_url),
    }),
    // The shared address leads to the shared kind of page, also from a page that isn't shared
    // itself. Without a report the level is 0.
    share: (report, scoreid) => ({
      title: shareTitle(report, isTwister, isShared),
      path: page(isTwister ? 'scoreRklShare' : 'scoreShare'),
      params: { scoreid, userid: isShared ? undefined : report?.user?.userid, chapter_id: report?.chapter_id, level: report?.level_info?.level ?? 0 },
      imageUrl: shareImage(),
    }),
    challenge(report) {
      // A morning reading leads back to the plan, not to its text, and leaves no level in storage.
      if (!isTwister && report.from === 'MorningReading') return navigate('navigateTo', { url: page('mornRead') })
      // Written before the move, so that it is in place when the reading page opens. The level is
      // 1 if neither report nor address has one.
      storage.setRaw('level_and_sections', { level: report.level_info?.level || level() || 1, read_sections: [] })
      // The reading page compares its `type` with this very word to choose the twister's score
      // page.
      const type = isTwister || report.from === 'TongueTwister' ? 'TongueTwister' : undefined
      return navigate('navigateTo', { url: page('reading'), params: { id: report.chapter_id, type } })
    },
    leave: () => navigate('switchTab', { url: isShared ? '/pages/index/index' : '/pages/user/index' }),
  }
}
