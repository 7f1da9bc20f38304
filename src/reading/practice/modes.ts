export type PracticeMode = 'read' | 'recite'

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
    product: 'Versabell',
  },
} satisfies Record<PracticeMode, object>

export type ModeTexts = typeof practiceModes[PracticeMode]
