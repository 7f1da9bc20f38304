/*
 * Holds the texts of a holiday study plan, in groups of cards, and carries out what the buttons on
 * the cards start. A card names its action by a key and holds no function, so the plan stays plain
 * data. openVacationPlanAction looks the key up and opens a page of the app, another mini program
 * or a web page.
 */
import { lessonsStart, miniPrograms, planTableArticle, urlBases } from '@/core/config/settings'
import { ExternalOpener } from '@/core/external/opener'
import { navigate } from '@/core/router/router'

export type VacationPlanAction = 'home' | 'review' | 'morning' | 'lesson' | 'download'

interface Card {
  title: string
  rows: [label: string, content: string][]
  /** The button's picture, and what it says. */
  button: string
  buttonText: string
  action: VacationPlanAction
}

interface Group { image: string, title: string, plans: Card[] }

export const stepPicture = (name: string): string => `${urlBases.cos}/yw-static/images/plans/${name}`

/**
 * Spread into the cards whose button has the same picture and words; their actions still differ.
 */
const learn = { button: 'Group-4370-2x.png', buttonText: '去学习' }

/**
 * Pictures are given as bare file names, the form that stepPicture completes to an address.
 */
export const VacationPlanSteps: readonly Group[] = [
  {
    image: 'Group-4369-2x.png',
    title: '预习新学期内容',
    plans: [
      {
        title: '01 预习新课文',
        rows: [
          ['预习范围', '第1-2单元'],
          ['预习目的', '先了解新学期要学哪些课文，上课时轻松跟上老师。'],
          ['如何预习', '听1至2遍朗读，再跟读3至5遍，直到读得流利、读得明白。'],
        ],
        ...learn,
        action: 'home',
      },
      {
        title: '02 学习新字词',
        rows: [
          ['学习范围', '第1-2单元'],
          ['学习目的', '会读新字新词，懂得意思，也会用。'],
          ['如何学习', '每个新词都学读音、笔顺、组词和造句，再抄写半页。'],
        ],
        ...learn,
        action: 'home',
      },
      {
        title: '03 必背课文提前背',
        rows: [
          ['学习范围', '课文要求背的课本及古诗词'],
          ['学习目的', '要求背诵的课文和古诗词考试会考，背熟了能提高语文素养和成绩。'],
          ['如何学习', '一键开启新学期必背内容背诵计划，按计划定期背诵及复习。'],
        ],
        button: 'Group-4372-2x.png',
        buttonText: '开启背诵计划',
        action: 'review',
      },
    ],
  },
  {
    image: 'Group-4368-2x.png',
    title: '养成学习好习惯',
    plans: [
      {
        title: '01 每日晨读打卡',
        rows: [
          ['学习范围', '新学期337晨读内容'],
          ['学习目的', '每日坚持晨读晚读，培养学习好习惯'],
          ['如何学习', '一键开启337晨读计划，按计划每日晨读或晚读，培养孩子的学习习惯。'],
        ],
        button: 'Group-4373-2x.png',
        buttonText: '开启晨读计划',
        action: 'morning',
      },
      {
        title: '02 新学期课文讲解',
        rows: [
          ['学习范围', '第1-2单元'],
          ['学习目的', '提前学习新课文，开学课堂更轻松'],
          ['如何学习', '打开小课堂小程序，选择新学期的内容，跟着老师提前学新课文。'],
        ],
        ...learn,
        action: 'lesson',
      },
    ],
  },
]

/**
 * The Record type makes the compiler ask for an entry here whenever an action is added to the
 * union. The entries are functions, so nothing opens while the module loads.
 */
const actions: Record<VacationPlanAction, () => Promise<unknown>> = {
  // A tab page of a mini program can't be reached with navigateTo, hence switchTab.
  home: () => navigate('switchTab', { url: '/pages/index/index' }),
  review: () => navigate('navigateTo', { url: '/pkgLiteracy/pages/reviewClass/index' }),
  morning: () => navigate('navigateTo', { url: '/pkgLiteracy/pages/mornRead/index' }),
  // The opener tells the pupil itself what went wrong.
  lesson: () => ExternalOpener.openMiniProgram({ appId: miniPrograms.lessons.appId, path: lessonsStart }).catch(() => {}),
  download: () => ExternalOpener.openWebview(planTableArticle),
}

/**
 * The promise is handed on so that a caller can wait for it or handle a failure. For 'lesson' it
 * resolves even when opening failed.
 */
export const openVacationPlanAction = (action: VacationPlanAction): Promise<unknown> => actions[action]()
