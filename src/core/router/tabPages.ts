/*
 * Defines the bottom bar's tabs and tells whether an address is one of them, which decides how the
 * router moves there.
 */
import type { TabItem } from '@/platform/tabBar'

// Part of the program: the bar must look whole without a network, too.
const icons = import.meta.glob<string>('@/artwork/tabbar/*.svg', { eager: true, query: '?raw', import: 'default' })
const iconOf = (name: string) => icons[`/src/artwork/tabbar/${name}.svg`]!

const tab = (name: string, text: string, icon: string): TabItem => ({
  pagePath: `pages/${name}/index`,
  text,
  icon: iconOf(icon),
  selectedIcon: iconOf(`${icon}_active`),
})

export const tabItems: TabItem[] = [
  tab('index', '语文', 'home'),
  tab('ulka', '英语', 'english'),
  tab('olvo', '全科', 'toolbox'),
  tab('user', '我的', 'user'),
]

const TabPages: ReadonlySet<string> = new Set(tabItems.map(item => item.pagePath))

/**
 * Query and leading slashes go first, as the set holds bare paths: '/pages/user/index?a=1' is
 * looked up as 'pages/user/index'.
 */
export const isTabPage = (url: string): boolean => TabPages.has(url.split('?')[0]!.replace(/^\/+/, ''))
