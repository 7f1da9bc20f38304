/** The stars of a poem, and what lights them. */
export const PoemStarRules = [
  { name: '听', star: 'listen', rule: '完整听完课文时点亮' },
  { name: '读', star: 'read', rule: 'AI评测大于等于80分时点亮' },
  { name: '背', star: 'recite', rule: 'AI评测大于等于80分时点亮' },
] as const
