import { reactive } from 'vue'

export interface TabItem { pagePath: string, text: string, iconPath: string, selectedIconPath: string }

export const tabBar = reactive({ items: [] as TabItem[], hidden: false })

export function setupTabBar(items: TabItem[]): void {
  tabBar.items = items
}

/** Hides or shows the bar under the tab pages. */
export async function setTabBarHidden(hidden: boolean): Promise<void> {
  tabBar.hidden = hidden
}
