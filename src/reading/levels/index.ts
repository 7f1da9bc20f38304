import bronze from './level-1.svg'
import gold from './level-2.svg'
import crown from './level-3.svg'

/** The three levels of difficulty, from 1. */
export const levels: Record<number, { name: string, difficulty: string, standard: string, badge: string }> = {
  1: { name: '青铜', difficulty: '低难度', standard: '低于课标要求', badge: bronze },
  2: { name: '黄金', difficulty: '中难度', standard: '符合课标要求', badge: gold },
  3: { name: '王者', difficulty: '高难度', standard: '超过课标要求', badge: crown },
}
