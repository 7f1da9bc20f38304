import { planStatus, sharedPictures, urlBases } from '@/core/config/settings'

export type PlanKind = 'winter' | 'summer' | 'final'

/** "preview_adv" is the winter plan for pupils who want more. */
export type PlanTab = 'plan_overview' | 'preview_plan' | 'preview_adv'

export const planPicture = (name: string): string => `${urlBases.static}/assets/vxbl/images/${name}`
export const sharedPicture = (name: string): string => sharedPictures + name

export const PlanKinds = {
  winter: {
    status: planStatus.winter,
    /** The chosen textbook is kept under it. */
    bookKey: 'winter_plan_book',
    /** The week and the day that were open are kept under it and the book's id. */
    selectKey: 'winter_plan_select',
    page: 'winterVacationPlan',
    title: '寒假预习计划',
    banner: planPicture('page_top_bg_004.png'),
    share: planPicture('share/plan_share.png'),
    tabs: { plan_overview: '计划简介', preview_plan: '基础计划', preview_adv: '进阶计划' },
  },
  summer: {
    status: planStatus.summer,
    bookKey: 'summer_plan_book',
    selectKey: 'summer_plan_select',
    page: 'summerVacationPlan',
    title: '暑假预习计划',
    banner: planPicture('vacation_plan/summer_banner_01.png'),
    share: planPicture('vacation_plan/summer_share_01.png'),
    tabs: { plan_overview: '计划简介', preview_plan: '预习计划' },
  },
  final: {
    status: planStatus.final,
    bookKey: 'final_review_plan_book',
    selectKey: 'final_review_plan_select',
    page: 'finalReviewPlans',
    title: '期末大冲刺',
    banner: planPicture('final_plan/banner_01.png'),
    share: planPicture('final_plan/share_01.png'),
    tabs: { plan_overview: '计划介绍', preview_plan: '复习计划' },
  },
} satisfies Record<PlanKind, { tabs: Partial<Record<PlanTab, string>>, [field: string]: unknown }>
