export { HomeDataService } from './homeDataService'
export { formatLearnerCount } from './learnerCount'
export type * from './types'
