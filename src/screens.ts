import type { Component } from 'vue'
import type { PageRoute } from '@/platform/pages'
import type { ScreenRoute } from './routes'

export type Screens = Record<string, () => Promise<{ default: Component }>>

const subsystems = import.meta.glob<{ screens: Screens }>('./*/screens.ts')

/** Finds the view behind a path; a screen that isn't built yet says so. */
export async function loadView(route: PageRoute): Promise<Component> {
  const { subsystem } = route as ScreenRoute
  const screens = await subsystems[`./${subsystem}/screens.ts`]?.()
  const load = screens?.screens[route.path] ?? (() => import('./shell/unbuilt/UnbuiltPage.vue'))
  return (await load()).default
}
