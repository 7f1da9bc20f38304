/*
 * Wires the entry handling together once for the whole app, so that the processor works on the
 * same service and source instances that other modules import from here.
 */
import { pageStack } from '@/platform/pages'
import { analytics, api, storage } from '../services'
import { EntryProcessor } from './processor'
import { EntrySourceCapture, NewUserReporter } from './reports'
import { createEntryCalls, DistributionService } from './service'

export const distributionService = new DistributionService(createEntryCalls(api))

export const entrySource = new EntrySourceCapture(analytics, storage)

export const entryProcessor = new EntryProcessor({
  distribution: distributionService,
  source: entrySource,
  newUser: new NewUserReporter(analytics, storage, () => pageStack.value.at(-1)?.route),
})
