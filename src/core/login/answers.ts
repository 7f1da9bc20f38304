/*
 * Types for a login by QR code: the code and its status.
 */
import type { UserRecord } from '../session/user'

export interface LoginQr {
  qrcode_image: string
  scene: string
  /** Seconds. */
  ttl?: number | string
}

export interface QrStatus { login_status?: string, userinfo?: UserRecord | null }
