import type { CallPath } from './client'
import type { RequestBody } from './sign'

type Carrier = (path: CallPath, body: RequestBody) => Promise<unknown>

let carrier: Carrier

/** What repeats calls lies on a floor below, so the start of the app hands it up. */
export function carryCallsBy(given: Carrier): void {
  carrier = given
}

/**
 * For what has to reach the server although no page waits for it, such as who invited the pupil.
 * Resolves when the call is in good hands, and rejects when the server refuses it.
 */
export const leaveCall: Carrier = (path, body) => carrier(path, body)
