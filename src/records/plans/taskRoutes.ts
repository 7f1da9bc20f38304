/*
 * Turns a task of a plan into the page where it is done and the parameters that page gets. A table
 * keyed by action holds the address, the kinds of plans that may use it and a function for the
 * parameters. The resolver looks up the action, turns away kinds that aren't listed and adds a
 * token naming the task, unless the entry opts out. The same token format is exported for storing.
 */
import type { QueryValues } from '@/core/router/url'
import type { PlanTask } from './answers'
import type { PlanBook } from './planBooks'
import type { PlanKind } from './planKinds'

export interface TaskRoute { url: string, params: QueryValues }

type Target = Pick<PlanBook, 'book_id' | 'grade_id'>
interface Way {
  url: string
  /** Without it all kinds of plans lead there. */
  kinds?: PlanKind[]
  /**
   * `entity` is undefined when the task has no entity or its id is 0.
   */
  params?(entity: number | undefined, book: Target, kind: PlanKind): QueryValues
  /** The practice learns from the stored token alone which task it completes. */
  withoutToken?: boolean
}

const text = (page: string) => `/pkgReading/pages/${page}/index`
const literacy = (page: string) => `/pkgLiteracy/pages/${page}/index`
const finalReview = { from_plan: 'final_review' }

/**
 * Shared by three review actions, which differ in their token but not in their page.
 */
const document: Way = { kinds: ['final'], url: '/pkgDoc/pages/docDetail/index', params: id => ({ id, ...finalReview }) }

/**
 * An action that isn't a key here has no route, and the caller gets undefined.
 */
const ways: Partial<Record<string, Way>> = {
  'textbook-listen': { url: text('newDetail'), params: (id, { book_id }) => ({ id, book_id, group: 'extra' }) },
  'textbook-read': { url: text('newRead'), params: id => ({ id, group: 'extra' }) },
  'textbook-recite': { kinds: ['summer', 'final'], url: text('recite'), params: (id, _, kind) => ({ id, group: 'extra', ...kind === 'final' && finalReview }) },
  'must-recite': { kinds: ['final'], url: text('recite'), params: id => ({ id, group: 'extra', ...finalReview }) },
  'review-basic': document,
  'review-strengthen': document,
  'review-mock-exam': document,
  'extra-read': { url: '/pkgStudy/pages/extra/index', params: id => ({ id, group: 'extra' }) },
  'word-learn': { url: literacy('newWord'), params: catalog_id => ({ catalog_id }) },
  'word-write': { url: literacy('wordSelect'), params: catalog_id => ({ catalog_id, study_type: 'online_write' }) },
  'word-read': { url: literacy('wordSelect'), params: catalog_id => ({ catalog_id, study_type: 'read' }) },
  'word-xxl': { url: literacy('wordXxl'), params: catalog_id => ({ catalog_id }) },
  'morn-read': { url: literacy('mornRead') },
  'tongue_twister-read': { url: literacy('rapRank') },
  'idiom-pk': { kinds: ['summer', 'final'], url: literacy('wordIdiomPk') },
  'daily-challenge': { url: '/pkgActivity/pages/dailyReadScore/index' },
  'sync-read': { kinds: ['winter'], url: '/pkgSyncRead/pages/index/index', params: (_, { grade_id }) => ({ grade_id }), withoutToken: true },
  'poem-read': { kinds: ['winter'], url: '/pkgStudy/pages/poetry/index', params: (_, { book_id }) => ({ book_id }), withoutToken: true },
}

/** Names the task to the practice that completes it. Practices look for it in their address or in the storage. */
export const storedToken = ({ action, id, entity_id }: PlanTask): string => [action, id, entity_id || 0].join(':')
/**
 * For task 8 with entity 55, a summer plan sends 'textbook-listen:8' and the other kinds
 * 'textbook-listen:8:55'.
 */
const queryToken = (kind: PlanKind, task: PlanTask): string => kind === 'summer' ? `${task.action}:${task.id}` : storedToken(task)

/** Where a task is done; nothing when plans of this kind don't know it. */
export function resolvePlanTaskRoute(kind: PlanKind, task: PlanTask, book: Target): TaskRoute | undefined {
  const way = ways[task.action]
  // An entry without `kinds` passes for every plan; 'sync-read' lists only winter, so a summer
  // plan gets nothing.
  if (!way || (way.kinds && !way.kinds.includes(kind))) return
  const params = way.params?.(task.entity_id || undefined, book, kind)
  // The `!` holds because both entries with `withoutToken` define `params`; a new one has to do so
  // too. Elsewhere `params` may be missing: spreading undefined adds nothing, so 'morn-read' gets
  // the token alone.
  return { url: way.url, params: way.withoutToken ? params! : { vacation_plan: queryToken(kind, task), ...params } }
}
