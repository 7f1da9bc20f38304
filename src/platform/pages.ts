import { type Component, computed, nextTick, shallowReactive, shallowRef, triggerRef } from 'vue'
import { emitApp } from './appEvents'
import { tellNotFetched } from './notFetched'
import { takeNewVersionWith } from './newVersion'
import { emitPage, type Page } from './page'
import { fetchView, findRoute, type PageRoute } from './pageRoutes'
import { splitAddress } from './query'

export type PageMove = 'navigateTo' | 'redirectTo' | 'reLaunch' | 'switchTab'

/** `cause` is what a move failed of. */
export interface MoveOutcome { errMsg: string, cause?: unknown }

export interface MoveCallbacks {
  success?(result: MoveOutcome): void
  fail?(error: MoveOutcome): void
  complete?(result: MoveOutcome): void
}

let lastId = 0
let foreground = true
let turn: Promise<unknown> = Promise.resolve()
/** Moves that have begun or wait for their turn. */
let underWay = 0

const stack = shallowRef<Page[]>([])
const tabs = shallowReactive(new Map<string, Page>())

/** Pages from bottom to top; the last one is what the pupil sees. */
export const pageStack = stack
/** Everything that is alive: the stack and the tabs that wait behind it. */
export const alivePages = computed(() => [...new Set([...tabs.values(), ...stack.value])].sort((a, b) => a.id - b.id))
export const topPage = (): Page | undefined => stack.value.at(-1)

/** The page has gone on to something else, which the browser shall open should it load the page again. */
export function readdress(page: Page, fullPath: string): void {
  page.fullPath = fullPath
  triggerRef(stack)
}

/** Called by the frame once the page's components stand. */
export function pageMounted(page: Page): void {
  page.mounted = true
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

async function viewFor(route: PageRoute, fullPath: string, staying: Page[]): Promise<Component> {
  // Where nothing is open yet, the app has just started anew, and asks by itself what to do when its page doesn't come.
  const isOpen = alivePages.value.length > 0
  if (isOpen) await takeNewVersionWith(fullPath, staying)
  try {
    return await fetchView(route)
  }
  catch (error) {
    if (isOpen) {
      await takeNewVersionWith(fullPath, staying)
      // Whoever asked for the page may have nothing to say, and a tap must not end in silence.
      tellNotFetched(error)
    }
    throw error
  }
}

/** `staying` are the pages below it. */
async function createPage(address: string, staying: Page[] = []): Promise<Page> {
  const { route, query } = splitAddress(address)
  const known = findRoute(route)
  if (!known) throw new Error(`page "${route}" is not found`)
  const fullPath = '/' + address.replace(/^\/+/, '')
  return {
    id: ++lastId,
    route,
    fullPath,
    query,
    options: known.options,
    view: await viewFor(known, fullPath, staying),
    mounted: false,
    shown: false,
    listeners: {},
  }
}

const isTab = (address: string) => !!findRoute(splitAddress(address).route)?.options.isTabBar

function refuseTab(address: string): void {
  if (isTab(address)) throw new Error('can not open a tab page this way')
}

/** Runs one move after the other and always reports: success or failure, then completion. */
function run(name: string, callbacks: MoveCallbacks, work: () => Promise<void>): void {
  underWay++
  turn = turn.then(async () => {
    let outcome: MoveOutcome
    let failed = false
    try {
      await work()
      outcome = { errMsg: `${name}:ok` }
    }
    catch (cause) {
      failed = true
      outcome = { errMsg: `${name}:fail ${cause instanceof Error ? cause.message : String(cause)}`, cause }
    }
    underWay--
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
    const page = await createPage(url, stack.value)
    await replaceStack([...stack.value, page], [])
  })
}

export function redirectTo({ url, ...callbacks }: { url: string } & MoveCallbacks): void {
  run('redirectTo', callbacks, async () => {
    refuseTab(url)
    const page = await createPage(url, stack.value.slice(0, -1))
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

async function closeTop(delta = 1): Promise<void> {
  const open = stack.value
  if (open.length < 2) throw new Error('there is no page to go back to')
  const left = Math.max(1, open.length - Math.max(1, Math.trunc(delta)))
  await replaceStack(open.slice(0, left), open.slice(left))
}

export function navigateBack({ delta, ...callbacks }: { delta?: number } & MoveCallbacks = {}): void {
  run('navigateBack', callbacks, () => closeTop(delta))
}

/** Another page is on its way. */
export const isMoving = (): boolean => underWay > 0

/** For a person who presses Back. While another page is on its way, the press is meant for that one: if it doesn't come, none is closed. */
export function stepBack(callbacks: MoveCallbacks): void {
  const awaitedOver = isMoving() ? topPage() : undefined
  run('navigateBack', callbacks, async () => {
    if (topPage() !== awaitedOver) await closeTop()
  })
}
