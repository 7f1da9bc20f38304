import { appUpdates } from '../config/settings'

const VERSION = /^\d+(?:\.\d+){1,3}$/

/** Compares part by part as numbers, so that 2.10 is newer than 2.9.5. Anything that is no plain version is never newer. */
export function isNewerVersion(offered: string, installed: string): boolean {
  if (!VERSION.test(offered) || !VERSION.test(installed)) return false
  const [ours, theirs] = [installed, offered].map(version => version.split('.').map(Number)) as [number[], number[]]
  for (let part = 0; part < Math.max(ours.length, theirs.length); part++) {
    const difference = (theirs[part] ?? 0) - (ours[part] ?? 0)
    if (difference) return difference > 0
  }
  return false
}

export function trustedLinkPattern(domains: readonly string[]): RegExp {
  const names = domains.map(domain => domain.replaceAll('.', '\\.')).join('|')
  return new RegExp(`^https://(?:[a-z\\d-]+\\.)*(?:${names})(?:/|$)`, 'i')
}

export const trustedDownloadLinkPattern = trustedLinkPattern(appUpdates.downloadDomains)
