/*
 * Holds the measured services back until the agreement is given, starts them once and times each
 * visit. Launch, show and authorization all lead to the same guarded start, which may be deferred;
 * hiding the app runs a start that is still waiting before it pauses the sink. The flag in storage
 * is read again at launch and at each show, and copied into the privacy store.
 */
import type { LaunchOptions } from '../appStore'
import type { StorageService } from '../storage/service'
import type { AnalyticsSink } from './analytics'
import { usePrivacyStore } from './stores'

interface PrivacyGateParts {
  storage: StorageService
  sink?: AnalyticsSink
  reportLaunch(options: LaunchOptions): void
  reportOnlineDuration(milliseconds: number): void
  now?: () => number
  defer?: (start: () => void) => void
}

const SHORTEST_VISIT = 1000

/** Starts the services that need the pupil's agreement to be measured, and counts the time online. */
export class PrivacyGate {
  /**
   * Undefined means that storage has not been read yet; readFlag and authorize overwrite the
   * remembered answer.
   */
  private allowed: boolean | undefined
  private onlineStart: number | null = null
  private pendingInitialization: (() => void) | null = null
  private authorizedListeners = new Set<() => void>()
  private now: () => number

  constructor(private parts: PrivacyGateParts) {
    // By the device's own clock, a tablet that has its date put right would have been online for years.
    this.now = parts.now ?? (() => performance.now())
  }

  initialize(options: LaunchOptions): void {
    if (!this.readFlag()) usePrivacyStore().rememberLaunchOptions(options)
    this.initializeServices(options)
  }

  isRuntimeAllowed(): boolean {
    this.allowed ??= Boolean(this.parts.storage.getRaw('privacy_agreed'))
    return this.allowed || usePrivacyStore().runtimeAllowed
  }

  /**
   * The previous visit must end before onlineStart is overwritten, or its time would be lost. The
   * launch options are cleared only after initializeServices has received them.
   */
  authorize(openid = ''): void {
    const privacy = usePrivacyStore()
    this.parts.storage.setRaw('privacy_agreed', true)
    this.allowed = true
    privacy.authorize()
    // With a login somebody else's visit begins.
    this.endVisit()
    this.onlineStart = this.now()
    this.initializeServices(privacy.launchOptions ?? {})
    if (openid) this.parts.sink?.setOpenid(openid)
    privacy.clearLaunchOptions()
    for (const listener of [...this.authorizedListeners]) listener()
  }

  onAuthorized(listener: () => void): () => void {
    this.authorizedListeners.add(listener)
    return () => this.authorizedListeners.delete(listener)
  }

  onShow(options: LaunchOptions): void {
    const allowed = this.readFlag()
    // A fresh start resumes the sink itself, so only services that already run are resumed here.
    if (usePrivacyStore().servicesInitialized && this.isRuntimeAllowed()) this.parts.sink?.resume(options)
    else this.initializeServices(options)
    if (allowed) this.onlineStart = this.now()
  }

  onHide(): void {
    if (!this.isRuntimeAllowed()) return
    this.pendingInitialization?.()
    this.endVisit()
    this.parts.sink?.pause()
  }

  /** Counts the time online for the pupil who is still signed in. */
  endVisit(): void {
    if (this.onlineStart === null) return
    // Rounding comes before the comparison: 999.6 ms becomes 1000 and is reported.
    const duration = Math.round(this.now() - this.onlineStart)
    this.onlineStart = null
    if (duration >= SHORTEST_VISIT) this.parts.reportOnlineDuration(duration)
  }

  initializeServices(options: LaunchOptions): void {
    const privacy = usePrivacyStore()
    if (privacy.servicesInitialized || this.pendingInitialization || !this.isRuntimeAllowed()) return
    const entry = { ...options }
    const start = () => {
      // Both onHide and the deferred call may run this function; whichever comes second finds the
      // field changed and does nothing.
      if (this.pendingInitialization !== start) return
      this.pendingInitialization = null
      if (!this.isRuntimeAllowed() || privacy.servicesInitialized) return
      this.parts.sink?.init()
      this.parts.sink?.resume(entry)
      this.parts.reportLaunch(entry)
      privacy.markServicesInitialized()
    }
    // This must be set before defer, because the default runs start at once and start checks the
    // field first.
    this.pendingInitialization = start
    const defer = this.parts.defer ?? (run => run())
    defer(start)
  }

  private readFlag(): boolean {
    this.allowed = Boolean(this.parts.storage.getRaw('privacy_agreed'))
    usePrivacyStore().restore(this.allowed)
    return this.allowed
  }
}
