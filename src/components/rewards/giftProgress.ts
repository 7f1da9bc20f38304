import type { TaskCompletion } from '@/core/points/answers'

const number = (value: unknown) => Number(value) || 0

/** How far a reward brings the pupil towards the wished gift. */
export function giftProgress(data: TaskCompletion) {
  const gift = data.gift_goods ?? null
  const extra = number(data.vip_extra_point)
  return {
    gift,
    exchange: data.will_exchange_goods ?? null,
    point: number(data.un_gain_point) - (gift ? extra : 0),
    total: number(data.total_usable_point),
    extra,
    accumulated: number(data.total_gain_point),
    cost: Math.max(0, number(gift?.vip_point_num)),
  }
}

/** Percent of the price that is saved up; what is free can be had at once. */
export const savedPercent = (usable: number, cost: number): number => cost > 0 ? Math.min(100, Math.max(0, usable / cost * 100)) : 100
