// The learning apps of the toolbox. Their names are known to the app: the home page offers them, too.

/** How an app's icons are shown: page by page, as large pictures that open something of their own, or in one line. */
const PAGES = 1
const PICTURES = 2
const LINE = 3

interface Tool {
  name: string
  title: string
  desc: string
  /** A page of the mini program or, when it begins with a slash, a web page of this server. */
  target: string
  appid: string
  type: number
  /** Titles by the name of the picture. */
  icons: Record<string, string>
  /** Of the icons that open something of their own. */
  iconPath?: (picture: string) => string
}

const HOME = 'pages/index/index'

/** The mini programs aren't there: nobody is to look forward to their lessons. */
const NOT_YET = '还没有开通'

export const tools: Tool[] = [
  {
    name: 'vxbl', title: 'Voxbell 语文', desc: '课文听读背，天天有进步', target: HOME, appid: '', type: LINE,
    icons: { 'chinese-listening': '听课文', 'chinese-reading': '读课文', 'chinese-reciting': '背课文', 'chinese-words': '学字词' },
  },
  {
    name: 'english', title: '英语同步学', desc: NOT_YET, target: HOME, appid: 'wxvoxbell000000002', type: LINE,
    icons: { 'english-words': '单词跟读', 'english-texts': '课文点读', 'english-speaking': '口语练习', 'english-listening': '听力练习', 'english-songs': '英文儿歌', 'english-stories': '英文绘本' },
  },
  {
    name: 'lessons', title: '名师小课堂', desc: NOT_YET, target: HOME, appid: 'wxvoxbell000000005', type: LINE,
    icons: { 'lessons-texts': '课文讲解', 'lessons-characters': '生字课', 'lessons-pinyin': '拼音课', 'lessons-poems': '古诗课', 'lessons-reading': '阅读课', 'lessons-essays': '作文课' },
  },
  {
    name: 'maths', title: '口算天天练', desc: '十道题一组，算得又快又准', target: '/web/sums.html', appid: '', type: LINE,
    icons: { 'maths-add': '加法', 'maths-subtract': '减法', 'maths-times': '乘法口诀' },
  },
  {
    name: 'writing', title: '每日练字', desc: NOT_YET, target: HOME, appid: 'wxvoxbell000000007', type: PICTURES,
    icons: { 'writing-across': '横', 'writing-down': '竖', 'writing-left': '撇', 'writing-right': '捺', 'writing-dot': '点' },
    iconPath: picture => `pages/stroke/index?name=${picture.replace('writing-', '')}`,
  },
  {
    name: 'science', title: '科学小实验', desc: NOT_YET, target: HOME, appid: 'wxvoxbell000000008', type: PAGES,
    icons: { 'science-weather': '天气', 'science-plants': '植物', 'science-animals': '动物', 'science-sky': '星空', 'science-magnets': '磁铁', 'science-water': '水', 'science-light': '光', 'science-sound': '声音' },
  },
  {
    name: 'papers', title: '同步试卷', desc: NOT_YET, target: HOME, appid: 'wxvoxbell000000009', type: LINE,
    icons: { 'papers-unit': '单元卷', 'papers-middle': '期中卷', 'papers-final': '期末卷', 'papers-mistakes': '错题卷' },
  },
  {
    name: 'teacher', title: '老师工作台', desc: NOT_YET, target: HOME, appid: 'wxvoxbell000000004', type: LINE,
    icons: { 'teacher-homework': '布置作业', 'teacher-marks': '批改点评', 'teacher-progress': '班级学情' },
  },
]

/** What stands over the list. Some channels have words of their own. */
export const headings: Record<string, { title: string, description: string }> = {
  dalvo: { title: 'Tavrin教育旗下学霸工具箱', description: '工具选得好，学习更高效' },
  晨光书店: { title: '晨光书店推荐的学霸工具箱', description: '工具选得好，学习更高效' },
}
