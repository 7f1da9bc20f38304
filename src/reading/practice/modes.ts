/**
 * Holds the wording, limits, page paths and points tasks in which reading aloud and reciting
 * differ, keyed by mode. Other code picks one entry and takes its values from there, which spares
 * it a branch on the mode. `satisfies` demands an entry for both modes yet keeps their exact
 * shape, from which `ModeTexts` is derived. `pointsTasks` is widened by hand, so looking up an
 * unknown entrance gives undefined.
 */
export type PracticeMode = 'read' | 'recite'

/** What a finished text earns, by where the practice was entered. */
type PointsTasks = Record<string, string | undefined>

/** What reading and reciting say and do differently. */
export const practiceModes = {
  read: {
    word: '朗读',
    tooFast: '好像读得太快了呢，读完再点哦~',
    silent: '请认真朗读哦~',
    incomplete: '请认真朗读哦!',
    minimumFinishSeconds: 1,
    handOverKey: 'level_and_sections',
    page: 'pkgReading/pages/newRead/index',
    reportPath: '/pkgReading/pages/score/index',
    reportFrom: 'newRead',
    pointsTasks: { poetry: 'yw_poetry_reading', textbook: 'yw_ai_reading_test', homework: 'teach_yw_read' } as PointsTasks,
    product: 'Voxbell',
  },
  recite: {
    word: '背诵',
    tooFast: '好像背得太快了呢，背完再点哦~',
    silent: '请认真背诵！',
    incomplete: '请认真背诵！',
    minimumFinishSeconds: 2,
    handOverKey: 'recite_sections',
    page: 'pkgReading/pages/recite/index',
    reportPath: '/pkgReading/pages/reciteScore/index',
    reportFrom: 'recite',
    pointsTasks: { poetry: 'yw_poetry_recitation', textbook: 'yw_ai_recitation_test', homework: 'teach_yw_recite' } as PointsTasks,
    product: 'Versabell',
  },
} satisfies Record<PracticeMode, object>

export type ModeTexts = typeof practiceModes[PracticeMode]
