import { computed, nextTick, shallowReactive, shallowRef, type Component } from 'vue'
import { emitApp } from './appEvents'
import { type PageQuery, splitAddress } from './query'

export type PageMove = 'navigateTo' | 'redirectTo' | 'reLaunch' | 'switchTab'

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

export interface MoveOutcome { errMsg: string }

export interface MoveCallbacks {
  success?(result: MoveOutcome): void
  fail?(error: MoveOutcome): void
  complete?(result: MoveOutcome): void
}

export interface PageEvents {
  load(query: PageQuery): void
  ready(): void
  show(): void
  hide(): void
  unload(): void
  scroll(top: number): void
}

export interface Page {
  id: number
  route: string
  /** Path with its query, as it was asked for, with a leading slash. */
  fullPath: string
  query: PageQuery
  options: PageOptions
  view: Component
  /** False until its components have been set up. */
  mounted: boolean
  shown: boolean
  listeners: { [Name in keyof PageEvents]?: Set<PageEvents[Name]> }
}

interface PagesSetup {
  routes: PageRoute[]
  loadView(route: PageRoute): Promise<Component>
}

const VIEW_TIMEOUT = 15_000

let routes = new Map<string, PageRoute>()
let loadView: PagesSetup['loadView'] = () => Promise.reject(new Error('no routes'))
let lastId = 0
let foreground = true
let turn: Promise<unknown> = Promise.resolve()

const stack = shallowRef<Page[]>([])
const tabs = shallowReactive(new Map<string, Page>())

/** Pages from bottom to top; the last one is what the pupil sees. */
export const pageStack = stack
/** Everything that is alive: the stack and the tabs that wait behind it. */
export const alivePages = computed(() => [...new Set([...tabs.values(), ...stack.value])].sort((a, b) => a.id - b.id))
/** A view is being fetched. */
export const openingPage = shallowRef(false)

export const topPage = (): Page | undefined => stack.value.at(-1)

export function setupPages(setup: PagesSetup): void {
  routes = new Map(setup.routes.map(route => [route.path, route]))
  loadView = setup.loadView
}

export const isKnownRoute = (route: string) => routes.has(route)

export function onPage<Name extends keyof PageEvents>(page: Page, name: Name, listener: PageEvents[Name]): () => void {
  const listeners = (page.listeners[name] ??= new Set() as never) as Set<PageEvents[Name]>
  listeners.add(listener)
  return () => listeners.delete(listener)
}

export function emitPage<Name extends keyof PageEvents>(page: Page, name: Name, ...details: Parameters<PageEvents[Name]>): void {
  for (const listener of [...page.listeners[name] ?? []]) {
    try {
      (listener as (...details: unknown[]) => void)(...details)
    }
    catch (error) {
      // One page's fault must not stop the move that told it.
      emitApp('error', error)
    }
  }
}

/** Called by the frame once the page's components stand. */
export function pageMounted(page: Page): void {
  page.mounted = true
  emitPage(page, 'load', page.query)
  updateShown()
  emitPage(page, 'ready')
}

/** The app went to the background or came back. */
export function setPagesForeground(value: boolean): void {
  foreground = value
  updateShown()
}

function updateShown(): void {
  const top = topPage()
  for (const page of alivePages.value) {
    if (page.shown && !(page === top && foreground)) hide(page)
  }
  if (top?.mounted && foreground && !top.shown) {
    top.shown = true
    emitPage(top, 'show')
  }
}

function hide(page: Page): void {
  page.shown = false
  emitPage(page, 'hide')
}

function close(pages: Page[]): void {
  for (const page of [...pages].reverse()) {
    if (page.shown) hide(page)
    emitPage(page, 'unload')
    tabs.delete(page.route)
  }
}

async function replaceStack(next: Page[], closed: Page[]): Promise<void> {
  close(closed)
  stack.value = next
  updateShown()
  await nextTick()
}

async function createPage(address: string): Promise<Page> {
  const { route, query } = splitAddress(address)
  const known = routes.get(route)
  if (!known) throw new Error(`page "${route}" is not found`)
  return {
    id: ++lastId,
    route,
    fullPath: '/' + address.replace(/^\/+/, ''),
    query,
    options: known.options,
    view: await fetchView(known),
    mounted: false,
    shown: false,
    listeners: {},
  }
}

async function fetchView(route: PageRoute): Promise<Component> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('timeout')), VIEW_TIMEOUT)
  })
  openingPage.value = true
  try {
    return await Promise.race([loadView(route), late])
  }
  finally {
    clearTimeout(timer)
    openingPage.value = false
  }
}

/** Fetches the view of a page that will probably be opened next. A failure shows only if it is. */
export function fetchAhead(path: string): void {
  const route = routes.get(path)
  if (route) loadView(route).catch(() => {})
}

const isTab = (address: string) => !!routes.get(splitAddress(address).route)?.options.isTabBar

function refuseTab(address: string): void {
  if (isTab(address)) throw new Error('can not open a tab page this way')
}

/** Runs one move after the other and always reports: success or failure, then completion. */
function run(name: string, callbacks: MoveCallbacks, work: () => Promise<void>): void {
  turn = turn.then(async () => {
    let outcome: MoveOutcome
    let failed = false
    try {
      await work()
      outcome = { errMsg: `${name}:ok` }
    }
    catch (error) {
      failed = true
      outcome = { errMsg: `${name}:fail ${error instanceof Error ? error.message : String(error)}` }
    }
    for (const report of [failed ? callbacks.fail : callbacks.success, callbacks.complete]) {
      try {
        report?.(outcome)
      }
      catch (error) {
        emitApp('error', error)
      }
    }
  })
}

export function navigateTo({ url, ...callbacks }: { url: string } & MoveCallbacks): void {
  run('navigateTo', callbacks, async () => {
    refuseTab(url)
    const page = await createPage(url)
    await replaceStack([...stack.value, page], [])
  })
}

export function redirectTo({ url, ...callbacks }: { url: string } & MoveCallbacks): void {
  run('redirectTo', callbacks, async () => {
    refuseTab(url)
    const page = await createPage(url)
    await replaceStack([...stack.value.slice(0, -1), page], stack.value.slice(-1))
  })
}

export function reLaunch({ url, ...callbacks }: { url: string } & MoveCallbacks): void {
  run('reLaunch', callbacks, async () => {
    const page = await createPage(url)
    close(alivePages.value)
    if (page.options.isTabBar) tabs.set(page.route, page)
    await replaceStack([page], [])
  })
}

export function switchTab({ url, ...callbacks }: { url: string } & MoveCallbacks): void {
  run('switchTab', callbacks, async () => {
    if (!isTab(url)) throw new Error('can not switch to a page that is no tab')
    const { route } = splitAddress(url)
    const page = tabs.get(route) ?? await createPage('/' + route)
    const closed = stack.value.filter(open => !open.options.isTabBar)
    tabs.set(route, page)
    await replaceStack([page], closed)
  })
}

export function navigateBack({ delta = 1, ...callbacks }: { delta?: number } & MoveCallbacks = {}): void {
  run('navigateBack', callbacks, async () => {
    const open = stack.value
    if (open.length < 2) throw new Error('there is no page to go back to')
    const left = Math.max(1, open.length - Math.max(1, Math.trunc(delta)))
    await replaceStack(open.slice(0, left), open.slice(left))
  })
}
