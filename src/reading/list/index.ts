export { ReadingImages } from './images'
export { sectionsLabel } from './sectionsLabel'
export { useLatch } from './useLatch'
