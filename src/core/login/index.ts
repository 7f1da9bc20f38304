import { api, auth } from '../services'
import { LoginService } from './loginService'

/** Each page that signs in has a service of its own, so that leaving the page ends only its own login. */
export const createLoginService = () => new LoginService(api, auth)
