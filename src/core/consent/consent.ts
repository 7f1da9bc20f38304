import { deviceRecords } from '@/platform/storage'
import { consentRecordKey } from '../config/settings'

let waiting: Promise<void> | null = null
let release: () => void = () => {}

/** A promise while the agreement and the privacy policy have not been accepted; nothing once they were. */
export function waitForConsent(): Promise<void> | undefined {
  if (deviceRecords.get(consentRecordKey) === '1') return undefined
  waiting ??= new Promise((resolve) => { release = resolve })
  return waiting
}

export function recordConsent(): void {
  deviceRecords.set(consentRecordKey, '1')
}

/** Lets everything go on that waited for the answer. */
export function releaseConsent(): void {
  release()
  waiting = null
}
