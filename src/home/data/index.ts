export { HomeDataService } from './homeDataService'
export type * from './types'
