import PointsIcon from './mirel.svg'

export { PointsIcon }
