export { ReadingImages } from './images'
export { sectionsLabel } from './sectionsLabel'
