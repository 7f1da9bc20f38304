/*
 * Remembers in storage which version was declined for each provider, and until when.
 */
import type { StorageService } from '../storage/service'
import { storage } from '../services'
import type { UpdateInfo } from './check'

type Refusals = Partial<Record<string, { version: string, until: number }>>

const KEY = 'app_update_dismissed_v1'
const HOUR = 3_600_000

const read = (from: StorageService) => from.getRaw<Refusals>(KEY) ?? {}

/** With 0 hours the refusal is forgotten. */
export function rememberUpdateDismissal(update: UpdateInfo, hours: number): void {
  // A provider has one entry, so a new refusal replaces the former. With 0 hours `until` is the
  // present moment, which isUpdateRefused no longer counts.
  storage.setRaw(KEY, { ...read(storage), [update.provider]: { version: update.version, until: Date.now() + hours * HOUR } })
}

export function isUpdateRefused({ provider, version }: UpdateInfo): boolean {
  const refusal = read(storage)[provider]
  // A refusal of 230 does not hold back 240, however long it still runs.
  return refusal?.version === version && refusal.until > Date.now()
}
