export { default as AvatarFrame } from './AvatarFrame.vue'
export { default as RankIdentity } from './RankIdentity.vue'
export { default as RankPodium } from './RankPodium.vue'
export { avatarOrDefault, hasCustomAvatar, isGameRankType, type ReadingRankRow, wholeScore } from './rows'
