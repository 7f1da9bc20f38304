import type { Illustrations } from './index.ts'

export const grades4to6: Illustrations = {}
