import { type Component, shallowRef } from 'vue'
import { withinTime } from './timeLimit'

export interface PageOptions {
  isEntry?: boolean
  /** A back press that nobody takes leaves the app. */
  isQuit?: boolean
  isTabBar?: boolean
  tabBarIndex?: number
  disableScroll?: boolean
  pageOrientation?: 'portrait' | 'landscape'
  title?: string
}

export interface PageRoute { path: string, options: PageOptions }

interface PagesSetup {
  routes: PageRoute[]
  loadView(route: PageRoute): Promise<Component>
}

const VIEW_TIMEOUT = 15_000

let routes = new Map<string, PageRoute>()
let loadView: PagesSetup['loadView'] = () => Promise.reject(new Error('no routes'))

/** A view is being fetched. */
export const openingPage = shallowRef(false)

export function setupPages(setup: PagesSetup): void {
  routes = new Map(setup.routes.map(route => [route.path, route]))
  loadView = setup.loadView
}

export const findRoute = (route: string): PageRoute | undefined => routes.get(route)
export const isKnownRoute = (route: string): boolean => routes.has(route)

export async function fetchView(route: PageRoute): Promise<Component> {
  openingPage.value = true
  try {
    return await withinTime(VIEW_TIMEOUT, loadView(route))
  }
  finally {
    openingPage.value = false
  }
}

/** Fetches the view of a page that will probably be opened next. A failure shows only if it is. */
export function fetchAhead(path: string): void {
  const route = routes.get(path)
  if (route) loadView(route).catch(() => {})
}
