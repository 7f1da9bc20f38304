import { reactive } from 'vue'

/** The icons are drawings. */
export interface TabItem { pagePath: string, text: string, icon: string, selectedIcon: string }

export const tabBar = reactive({ items: [] as TabItem[], hidden: false })

export function setupTabBar(items: TabItem[]): void {
  tabBar.items = items
}

/** Hides or shows the bar under the tab pages. */
export async function setTabBarHidden(hidden: boolean): Promise<void> {
  tabBar.hidden = hidden
}
