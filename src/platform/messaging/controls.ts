import { deviceRecords } from '../storage'

/** How the stand-in behaves on this device: the device record "messaging" holds these as JSON. Without it, all works. */
export interface MessagingControls {
  /** What the package offers. */
  providers?: string[]
  installed?: boolean
  /** What asking for the providers gets instead of the list. */
  listing?: 'fail' | 'stuck'
  /**
   * What every operation gets instead of the app's own answer.
   * 'stuck': nothing ever happens; 'silent': the app opens, but its answer never arrives.
   */
  answer?: 'refuse' | 'cancel' | 'stuck' | 'silent'
}

export function readControls(): MessagingControls {
  try {
    return JSON.parse(deviceRecords.get('messaging') ?? '{}') as MessagingControls
  }
  catch {
    return {}
  }
}
