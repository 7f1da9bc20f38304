/** The stars of a lesson, and what lights them. */
export const wordStarKinds = [
  { key: 'study', label: '学', rule: '生字学习页单次浏览超3分钟后点亮' },
  { key: 'read', label: '读', rule: 'AI测评大于等于80分时点亮' },
  { key: 'write', label: '写', rule: '完成一次生词听写后点亮' },
] as const
