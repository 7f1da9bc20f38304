import { type Component, shallowRef } from 'vue'
import { FETCH_LIMIT } from './fetchedLater'
import { whenIdle } from './idle'
import type { Orientation } from './orientation'
import { withinTime } from './timeLimit'

export interface PageOptions {
  isEntry?: boolean
  /** A back press that nobody takes leaves the app. */
  isQuit?: boolean
  isTabBar?: boolean
  tabBarIndex?: number
  disableScroll?: boolean
  pageOrientation?: Orientation
  title?: string
}

export interface PageRoute { path: string, options: PageOptions }

interface PagesSetup {
  routes: PageRoute[]
  loadView(route: PageRoute): Promise<Component>
}

let routes = new Map<string, PageRoute>()
/** Views that are here already: their pages open without any wait. */
const views = new Map<PageRoute, Component>()
let loadView: PagesSetup['loadView'] = () => Promise.reject(new Error('no routes'))

/** A view is being fetched. */
export const openingPage = shallowRef(false)

export function setupPages(setup: PagesSetup): void {
  routes = new Map(setup.routes.map(route => [route.path, route]))
  loadView = setup.loadView
}

export const findRoute = (route: string): PageRoute | undefined => routes.get(route)
export const isKnownRoute = (route: string): boolean => routes.has(route)

async function load(route: PageRoute): Promise<Component> {
  const view = await loadView(route)
  views.set(route, view)
  return view
}

export async function fetchView(route: PageRoute): Promise<Component> {
  const known = views.get(route)
  if (known) return known
  openingPage.value = true
  try {
    return await withinTime(FETCH_LIMIT, load(route))
  }
  finally {
    openingPage.value = false
  }
}

/**
 * Fetches the views of pages that will probably be opened soon, one after the other whenever nothing else is to do.
 * Returns a function that calls off the rest. A failure shows only when the page is opened.
 */
export function fetchAhead(paths: string[]): () => void {
  const [path, ...others] = paths
  const route = routes.get(path ?? '')
  if (!route) return () => {}
  let stop = whenIdle(() => {
    load(route).catch(() => {})
    stop = fetchAhead(others)
  })
  return () => stop()
}
