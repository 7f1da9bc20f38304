import { shallowRef } from 'vue'

/** How often this window has written something down of its readings: whoever has looked there looks again. */
export const writings = shallowRef(0)
