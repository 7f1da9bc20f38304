import { Refusal } from '../family.ts'

/** Five times what is known of all characters of the longest text. */
const LARGEST_RECORD = 2_000_000

/** Whatever is practised has an end, and nobody should wait for what one pupil stored. */
export function checkSize(record: unknown, most = LARGEST_RECORD): void {
  if (JSON.stringify(record).length > most) throw new Refusal(413, '这次练习的内容太长了，请重新开始')
}
