export { cancelUpdateCheck, promptAppUpdate } from './prompt'
