/** A stroke to tap, or the character that the selected strokes build and that is to be submitted. */
type TutorialStep = { tip: string } & ({ type: 'stroke', index: number } | { type: 'submit', char: string })

/** Takes 三 apart. */
export const chaiziTutorialSteps: readonly TutorialStep[] = [
  { type: 'stroke', index: 0, tip: '点上横，组成「一」' },
  { type: 'submit', char: '一', tip: '点“提交”，收下「一」' },
  { type: 'stroke', index: 0, tip: '再点上横' },
  { type: 'stroke', index: 1, tip: '点中横，组成「二」' },
  { type: 'submit', char: '二', tip: '点“提交”，收下「二」' },
  { type: 'stroke', index: 0, tip: '点上横' },
  { type: 'stroke', index: 1, tip: '点中横' },
  { type: 'stroke', index: 2, tip: '点下横，组成「三」' },
  { type: 'submit', char: '三', tip: '点“提交”，完成教程' },
]
