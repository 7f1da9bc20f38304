import type { JoinApplyRecord } from './teachRecords'

/** The way to the teacher's decision on the latest application to a class. A refused one leaves the way back open. */
export function joinAuditRoute([latest]: readonly JoinApplyRecord[] = []) {
  return latest && { recordId: latest.id, routeType: latest.status === 'rejected' ? 'navigateTo' as const : 'redirectTo' as const }
}
