import { isOldBrowser } from '@/platform/oldBrowser'
import { messageOf } from '../messageOf'

const TOO_OLD = '浏览器版本太旧，请更新浏览器后重新打开'

/** Says if the app doesn't start because the browser is too old. Server and network say so in words of their own; anything else is mostly what an old browser lacks, at each try. */
export const explainStart = (error: unknown): Error | undefined =>
  isOldBrowser() && messageOf(error, TOO_OLD) === TOO_OLD ? new Error(TOO_OLD, { cause: error }) : undefined
