import { miniPrograms, partnerHiddenTools, urlBases } from '@/core/config/settings'
import type { OfferedTool } from '../shared/types'

interface ToolkitApp {
  name: string
  title: string
  desc: string
  /** The mini program; what this app has itself needs none. */
  appId: string
  /** Where it is found in this app. */
  page?: string
  /** When in the week's learning it helps. */
  step: 1 | 2 | 3
  icon: string
  /** For the usage reports, where the title isn't enough. */
  label?: string
}

const OWN_APP = 'vxbl'
const tile = (name: string) => `${urlBases.cos}/common/images/${name}.png`

/** These mini programs aren't there: nobody is to look forward to their lessons. */
const NOT_YET = '还没有开通'

/** The learning apps in the header of the home page. */
export const ToolkitAppTable: readonly ToolkitApp[] = [
  { name: 'lessons', title: '名师小课堂', desc: NOT_YET, appId: miniPrograms.lessons.appId, step: 1, icon: tile('lessons') },
  { name: 'english', title: '英语同步学', desc: NOT_YET, appId: miniPrograms.english.appId, step: 2, icon: tile('english') },
  { name: OWN_APP, title: 'Voxbell 语文', desc: '听、读、背课文，声音有打分', appId: '', step: 2, icon: tile(OWN_APP) },
  { name: 'maths', title: '口算天天练', desc: '在“全科”里练', appId: '', page: '/pages/olvo/index', step: 3, icon: tile('maths') },
  { name: 'writing', title: '每日练字', desc: NOT_YET, appId: miniPrograms.writing.appId, step: 3, icon: tile('writing') },
  { name: 'science', title: '科学小实验', desc: NOT_YET, appId: miniPrograms.science.appId, step: 3, icon: tile('science') },
  { name: 'papers', title: '同步试卷', desc: NOT_YET, appId: miniPrograms.papers.appId, step: 3, icon: tile('papers') },
]

const stepTitles = { 1: '跟着视频学新课，扫清死角', 2: '开口大声读，AI纠音', 3: '同步精炼，稳拿高分' } as const

/** The other apps that may be shown. Without a list of the server all of them are offered. */
const toolkitAppNames = (list: OfferedTool[] | null, isPartner: boolean): string[] =>
  (list ?? ToolkitAppTable).map(({ name }) => name).filter(name => name !== OWN_APP && !(isPartner && partnerHiddenTools.includes(name)))

/** The steps that have any apps, numbered anew. */
export function toolkitSteps(list: OfferedTool[] | null, isPartner: boolean) {
  const names = [OWN_APP, ...toolkitAppNames(list, isPartner)]
  return ([1, 2, 3] as const)
    .map(step => ({ step, apps: ToolkitAppTable.filter(app => app.step === step && names.includes(app.name)) }))
    .filter(({ apps }) => apps.length)
    .map(({ step, apps }, index) => ({ step, apps, title: `第${index + 1}步：${stepTitles[step]}` }))
}
