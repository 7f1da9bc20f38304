import { api, auth } from '../services'
import { LoginService } from './loginService'

export { LoginService, type LoginQr, type QrStatus } from './loginService'
export type { LoginProvider } from './authorizer'
export { openLoginTarget } from './openTarget'

/** Each page that signs in has a service of its own, so that leaving the page ends only its own login. */
export const createLoginService = () => new LoginService(api, auth)
