/** One of the learning apps. */
export interface ToolboxRow {
  /** Joins the app to its icons. */
  name: string
  title?: string
  desc?: string
  image?: string
  /** A web address, or a page of the mini program. */
  target?: string
  appid?: string
  open_type?: string
}

export interface ToolboxIcon { url?: string, title?: string, name?: string, path?: string, appid?: string, open_type?: string }

export interface ToolboxIconEntry {
  name: string
  event_key?: string
  /** Only the first one counts. */
  modules?: { type?: number | string, items?: ToolboxIcon[] }[]
}

export interface ToolboxPayload {
  data: { title?: string, description?: string, list: ToolboxRow[] }
  icons: ToolboxIconEntry[]
}
