import { partnerHiddenTools } from '@/core/config/settings'
import type { ToolboxIcon, ToolboxPayload, ToolboxRow } from './answers'

/** This app among the others. */
export const OWN_APP = 'vxbl'
const FOR_TEACHERS = 'teacher'
const PER_PAGE = 4

/** How the icons of an app are shown; every other type is a line of icons with their titles. */
export const PAGES = 1
export const PICTURES = 2

export interface ShownTool extends ToolboxRow {
  type: number
  icons: ToolboxIcon[]
  /** The icons by fours, if they are turned page by page. */
  pages: ToolboxIcon[][]
}

interface Viewer {
  /** A partner pays for the pupil. */
  isPartner: boolean
  needsHomework: boolean
  /** They came from elsewhere, and may not know this app yet. */
  isExternal: boolean
}

export function buildToolboxView(payload: ToolboxPayload | null, viewer: Viewer): { list: ShownTool[], reportClickName: string } {
  const entries = new Map(payload?.icons.map(entry => [entry?.name, entry]))
  const isFor = ({ name }: ToolboxRow) =>
    (name !== FOR_TEACHERS || viewer.needsHomework)
    && (!viewer.isPartner || !partnerHiddenTools.includes(name))
    && (name !== OWN_APP || viewer.isExternal)

  const list = (payload?.data.list ?? []).filter(isFor).map((row) => {
    const module = entries.get(row.name)?.modules?.[0]
    const type = Number(module?.type) || 0
    const icons = module?.items ?? []
    return { ...row, type, icons, pages: type === PAGES ? inFours(icons) : [] }
  })
  const isOwnShown = list.some(({ name }) => name === OWN_APP)
  return { list, reportClickName: (isOwnShown && entries.get(OWN_APP)?.event_key) || '' }
}

const inFours = (icons: ToolboxIcon[]) =>
  Array.from({ length: Math.ceil(icons.length / PER_PAGE) }, (_, page) => icons.slice(page * PER_PAGE, (page + 1) * PER_PAGE))
