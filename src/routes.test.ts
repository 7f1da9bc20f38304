/*
 * Checks that each route outside AT_ONCE has an entry under its path in the screens.ts of its
 * subject.
 */
import { expect, test } from 'vitest'
import { routes } from './routes'
import type { Screens } from './screens'

const subjects = import.meta.glob<{ screens: Screens }>('./*/screens.ts', { eager: true })
/** Every start needs them: they stand in `screens.ts` itself. */
const AT_ONCE = ['pages/appBoot/index', 'pages/index/index']

test('every page has its view: a missing one would look like a missing network', () => {
  // Comparing with an empty list makes a failure print the routes concerned.
  expect(routes.filter(({ path, subject }) => !AT_ONCE.includes(path) && !subjects[`./${subject}/screens.ts`]?.screens[path])).toEqual([])
})
