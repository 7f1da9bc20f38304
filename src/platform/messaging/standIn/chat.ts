import { reactive } from 'vue'
import type { ShareMessage } from '../types'

/** What was sent to the chat since the page was loaded. */
export const received = reactive<ShareMessage[]>([])
