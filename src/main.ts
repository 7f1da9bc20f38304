/*
 * Loads the styles before the start module, then starts the app.
 */
import './styles/theme.css'
import './styles/parts.css'
import { startVoxbell } from './start'

startVoxbell()
