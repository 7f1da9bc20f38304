import { defineFamily } from '../family.ts'

export const family = defineFamily({
  anyone: {
    // No morning reading can be recorded yet, so nobody has done any.
    '/api/product/yw/morn/read/statistic': () => ({ done_day: 0, read_count: 0, today_read_count: 0 }),
  },
})
