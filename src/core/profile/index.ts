export { avatarOrDefault, defaultAvatar, isMessagingDefaultAvatar, normalizeAvatar } from './avatar'
export { fetchProfile, fetchStudySummary, fetchUsersInfo, type PublicUserInfo, type StudySummary } from './lookups'
