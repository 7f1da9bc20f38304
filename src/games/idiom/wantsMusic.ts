import { shallowRef } from 'vue'

/** Whoever turns the music off in a contest reads the report in silence, and plays the next one so. */
export const wantsMusic = shallowRef(true)
