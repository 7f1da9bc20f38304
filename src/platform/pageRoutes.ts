import { type Component, shallowRef } from 'vue'
import { whenIdle } from './idle'
import type { Orientation } from './orientation'
import { partInTime } from './parts'
import { splitAddress } from './query'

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

/** Nobody minds a shorter wait, and to draw a notice for it would only make it longer. */
const NOTICED_AFTER = 250

interface PagesSetup {
  routes: PageRoute[]
  loadView(route: PageRoute): Promise<Component>
}

let routes = new Map<string, PageRoute>()
/** Views that are here already: their pages open without any wait. */
const views = new Map<PageRoute, Component>()
let loadView: PagesSetup['loadView'] = () => Promise.reject(new Error('no routes'))

/** A view takes noticeably long to fetch. */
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
  const notice = setTimeout(() => { openingPage.value = true }, NOTICED_AFTER)
  try {
    return await partInTime(load(route))
  }
  finally {
    clearTimeout(notice)
    openingPage.value = false
  }
}

/**
 * Fetches the views of pages that will probably be opened soon, one after the other whenever nothing else is to do.
 * Returns a function that calls off the rest. A failure shows only when the page is opened.
 */
export function fetchAhead(addresses: string[]): () => void {
  const [address = '', ...others] = addresses
  const route = routes.get(splitAddress(address).route)
  if (!route) return () => {}
  let stop = whenIdle(() => {
    load(route).catch(() => {})
    stop = fetchAhead(others)
  })
  return () => stop()
}
