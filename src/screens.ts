import type { Component } from 'vue'
import type { PageRoute } from '@/platform/pageRoutes'
import HomePage from './home/index/HomePage.vue'
import type { ScreenRoute } from './routes'
import BootPage from './shell/boot/BootPage.vue'

export type Screens = Record<string, () => Promise<{ default: Component }>>

const subjects = import.meta.glob<{ screens: Screens }>('./*/screens.ts')

// Every ordinary start needs these two: fetching them one after the other would only cost time.
const atOnce: Record<string, Component> = { 'pages/appBoot/index': BootPage, 'pages/index/index': HomePage }

/** Finds the view behind a path. */
export async function loadView(route: PageRoute): Promise<Component> {
  if (atOnce[route.path]) return atOnce[route.path]!
  const { subject } = route as ScreenRoute
  const { screens } = await subjects[`./${subject}/screens.ts`]!()
  return (await screens[route.path]!()).default
}
