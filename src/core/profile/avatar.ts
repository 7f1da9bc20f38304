import { avatarMarkers } from '../config/settings'

export const defaultAvatar = '/static/home/default_user_logo.png'
const LEGACY_DEFAULT = '/images/default_user_logo.png'

// A build that names no marker marks nothing: every text contains the empty one.
const contains = (avatar: string, marker: string) => !!marker && avatar.includes(marker)

/** A picture that the messaging app gives to people who chose none. */
export const isMessagingDefaultAvatar = (avatar: string): boolean => contains(avatar, avatarMarkers.defaultPicture)

/** The avatar as the server gave it, if the pupil chose one. */
export const avatarOrDefault = (avatar?: string): string => !avatar || isMessagingDefaultAvatar(avatar) ? defaultAvatar : avatar

/** The avatar to show. Pictures on the messaging app's host are not shown. */
export function normalizeAvatar(user?: { avatar?: string } | null): string {
  const avatar = user?.avatar
  // Early versions stored the place of a picture within their own files.
  const isOfEarlierApp = avatar === LEGACY_DEFAULT || avatar?.startsWith('../')
  const usable = avatar && !isOfEarlierApp && !contains(avatar, avatarMarkers.host)
  return usable ? avatar : defaultAvatar
}
