import { outbox } from '@/study/outbox'

/** What a child hands in reaches the class once, also when the network comes back only later. */
export const handInHomework = (body: object, held: (retry: () => void) => void) => outbox.send('/api/teach/homework/submit/yw', body, held)
