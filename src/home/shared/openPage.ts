import { navigate } from '@/core/router/router'

/** Opens a page over this one. Whether the move is refused makes no difference here. */
export const openPage = (url: string, params?: Record<string, unknown>) => void navigate('navigateTo', { url, params })
