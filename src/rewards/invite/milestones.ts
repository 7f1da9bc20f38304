import { UNPAID } from './records'
import type { InviteStage } from './answers'

export interface InviteMilestone {
  /** So many friends are needed. */
  target: number
  name: string
  sub: string
  icon: string
  claimed: boolean
  canClaim: boolean
  /** The payout failed: it waits among the rewards. */
  isUnpaid: boolean
  claiming: boolean
  btnClass: 'got' | 'can-get' | 'locked'
  btnText: string
}

export function toMilestone({ threshold, prize, status, ...stage }: InviteStage, claimingTargets: readonly number[]): InviteMilestone {
  const target = Number(threshold)
  const [claimed, canClaim, claiming] = [!!stage.claimed, !!stage.can_claim, claimingTargets.includes(target)]
  const isUnpaid = (status ?? null) !== null && Number(status) === UNPAID
  return {
    target,
    name: prize?.name ?? '',
    sub: prize?.description ?? '',
    icon: prize?.image_url ?? '',
    claimed,
    canClaim,
    isUnpaid,
    claiming,
    btnClass: claimed && !isUnpaid ? 'got' : canClaim || isUnpaid ? 'can-get' : 'locked',
    btnText: claiming ? '领取中' : !claimed ? '领取' : isUnpaid ? '去重试' : '已领取',
  }
}

/** How far the line is coloured. The milestones of 3, 5, 10 and 20 friends stand at equal distances on it. */
export function progressPercent(friends: number): string {
  if (friends <= 3) return '0%'
  if (friends < 5) return `${(friends - 3) / 2 * 33.33}%`
  if (friends < 10) return `${33.33 + (friends - 5) / 5 * 33.33}%`
  if (friends < 20) return `${66.66 + (friends - 10) / 10 * 33.34}%`
  return '100%'
}
