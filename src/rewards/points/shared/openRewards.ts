/*
 * Builds the path of a rewards page from its name, and opens it by `navigateTo` without waiting
 * for the outcome.
 */
import { navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'

type RewardsPage = 'mirelMall' | 'mirelTasks' | 'mirelGoodsDetail' | 'mirelRecords'

export const rewardsPage = (name: RewardsPage): string => `/pkgRewards/pages/${name}/index`

export const openRewards = (name: RewardsPage, params?: QueryValues) => void navigate('navigateTo', { url: rewardsPage(name), params })
