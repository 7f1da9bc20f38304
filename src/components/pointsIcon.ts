/** The drawing of the mirel, the app's points. */
export { default as PointsIcon } from '@/artwork/rewards/points.svg?raw'
