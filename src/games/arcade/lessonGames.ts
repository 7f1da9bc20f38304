/** The games that are played with the words of a lesson, by the kind of their report. */
export const gameTable = {
  defense: { name: '生字防守战', landing: 'wordTowerDefenseLanding', report: 'wordTowerDefenseReport', game: 'wordTowerDefense', gameType: 'defense', awardKey: 'defense', exerciseType: '生字拼音练习', sharePicture: 'share_fsz_yw' },
  ninja: { name: '斩词忍者', landing: 'ninjaLanding', report: 'ninjaReport', game: 'wordNinja', gameType: 'ninja', awardKey: 'ninja', exerciseType: '词语练习', sharePicture: 'zcrz' },
  mole: { name: '打地鼠', landing: 'whackMoleLanding', report: 'whackMoleReport', game: 'whackMole', gameType: 'whack_a_mole', awardKey: 'whack_mole', exerciseType: '词语练习', sharePicture: 'dds' },
  balloon: { name: '气球大作战', landing: 'balloonLanding', report: 'balloonReport', game: 'balloonBattle', gameType: 'balloon', awardKey: 'balloon', exerciseType: '生字练习', sharePicture: 'qqdzz' },
} as const

export type GameReportKind = keyof typeof gameTable

export type LessonGameKey = typeof gameTable[GameReportKind]['game']

export const gameByKey = (key: string) => Object.values(gameTable).find(({ game }) => game === key)
