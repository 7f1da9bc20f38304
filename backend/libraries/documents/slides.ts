/*
 * Packs drawings into a presentation in the Office Open XML format, one picture filling each
 * slide, wholly in memory. The constants hold the fixed XML, and small functions add what depends
 * on a slide's number. That number, from 1 on, ties a slide to its relations, its picture, its
 * content type and its place in the list of slides. Relations get their ids by position, so the
 * order of targets must agree with the ids written in the XML.
 */
import { picture } from './drawing.ts'
import { type PackedFile, zip } from './zip.ts'

const head = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n'
const office = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'
const names = `xmlns:a="http://schemas.openxmlformats.org/drawingml/2006/main" xmlns:r="${office}" xmlns:p="http://schemas.openxmlformats.org/presentationml/2006/main"`
/**
 * In EMU, 914,400 to an inch: 12,192,000 make 13.33 inches and 6,858,000 make 7.5, a slide of
 * 16:9.
 */
const WIDTH = 12_192_000
const HEIGHT = 6_858_000

/** What a part refers to, in the order of its ids. */
const relations = (...targets: [kind: string, target: string][]) => `${head}<Relationships xmlns="http://schemas.openxmlformats.org/package/2006/relationships">${
  targets.map(([kind, target], index) => `<Relationship Id="rId${index + 1}" Type="${office}/${kind}" Target="${target}"/>`).join('')}</Relationships>`

/**
 * A shape tree must begin with the properties of its own group. They take id 1, which is why the
 * picture on a slide has id 2.
 */
const group = '<p:nvGrpSpPr><p:cNvPr id="1" name=""/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr><p:grpSpPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="0" cy="0"/><a:chOff x="0" y="0"/><a:chExt cx="0" cy="0"/></a:xfrm></p:grpSpPr>'
const tree = (shapes = '') => `<p:cSld><p:spTree>${group}${shapes}</p:spTree></p:cSld>`
const sameColors = '<p:clrMapOvr><a:masterClrMapping/></p:clrMapOvr>'

/**
 * Name and RGB value, parted at the colon. The format wants these twelve in this order, and
 * `colorMap` refers to them by name.
 */
const themeColors = ['dk1:000000', 'lt1:FFFFFF', 'dk2:333333', 'lt2:E8F7F3', 'accent1:00BA93', 'accent2:FFC53D', 'accent3:FF7F6B', 'accent4:4FB3EF', 'accent5:9B82E6', 'accent6:00A07E', 'hlink:007A60', 'folHlink:6F7680']
/**
 * The format demands at least three entries in each style list of a theme, so one plain style is
 * repeated.
 */
const thrice = (part: string) => part.repeat(3)
const fill = '<a:solidFill><a:schemeClr val="phClr"/></a:solidFill>'
const font = '<a:latin typeface="Arial"/><a:ea typeface=""/><a:cs typeface=""/>'
// Without all of this the usual programs call a presentation damaged.
const theme = `${head}<a:theme xmlns:a="http://schemas.openxmlformats.org/drawingml/2006/main" name="Voxbell"><a:themeElements>
<a:clrScheme name="Voxbell">${themeColors.map(entry => entry.split(':')).map(([name, value]) => `<a:${name}><a:srgbClr val="${value}"/></a:${name}>`).join('')}</a:clrScheme>
<a:fontScheme name="Voxbell"><a:majorFont>${font}</a:majorFont><a:minorFont>${font}</a:minorFont></a:fontScheme>
<a:fmtScheme name="Voxbell"><a:fillStyleLst>${thrice(fill)}</a:fillStyleLst><a:lnStyleLst>${thrice(`<a:ln w="6350">${fill}</a:ln>`)}</a:lnStyleLst>
<a:effectStyleLst>${thrice('<a:effectStyle><a:effectLst/></a:effectStyle>')}</a:effectStyleLst><a:bgFillStyleLst>${thrice(fill)}</a:bgFillStyleLst></a:fmtScheme></a:themeElements></a:theme>`

/**
 * Only the master carries this map; the layout and the slides take it over through `sameColors`.
 */
const colorMap = '<p:clrMap bg1="lt1" tx1="dk1" bg2="lt2" tx2="dk2" accent1="accent1" accent2="accent2" accent3="accent3" accent4="accent4" accent5="accent5" accent6="accent6" hlink="hlink" folHlink="folHlink"/>'

/**
 * `rId2` is the picture because `presentation` names the image second in a slide's relations,
 * after the layout. It is stretched over the whole slide, so a drawing of other proportions would
 * be distorted.
 */
const slide = (number: number) => `${head}<p:sld ${names}>${tree(`<p:pic><p:nvPicPr><p:cNvPr id="2" name="Slide ${number}"/><p:cNvPicPr/><p:nvPr/></p:nvPicPr>
<p:blipFill><a:blip r:embed="rId2"/><a:stretch><a:fillRect/></a:stretch></p:blipFill>
<p:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="${WIDTH}" cy="${HEIGHT}"/></a:xfrm><a:prstGeom prst="rect"><a:avLst/></a:prstGeom></p:spPr></p:pic>`)}${sameColors}</p:sld>`

/**
 * A part without an entry here counts as plain `application/xml`, so a new kind of part in
 * `presentation` needs one too. Relations and pictures are covered by their extensions.
 */
const contentTypes = (slides: number) => {
  const parts = [
    ['presentation', 'presentation.main'], ['slideMasters/slideMaster1', 'slideMaster'], ['slideLayouts/slideLayout1', 'slideLayout'],
    ...Array.from({ length: slides }, (_, index) => [`slides/slide${index + 1}`, 'slide']),
  ].map(([part, kind]) => `<Override PartName="/ppt/${part}.xml" ContentType="application/vnd.openxmlformats-officedocument.presentationml.${kind}+xml"/>`)
  return `${head}<Types xmlns="http://schemas.openxmlformats.org/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="application/xml"/><Default Extension="png" ContentType="image/png"/>${parts.join('')}<Override PartName="/ppt/theme/theme1.xml" ContentType="application/vnd.openxmlformats-officedocument.theme+xml"/></Types>`
}

/** A presentation with a picture on each slide: so the pinyin stands over its characters on every computer. */
export async function presentation(drawings: string[]): Promise<Buffer> {
  const numbers = drawings.map((_, index) => index + 1)
  // Slide ids may not be below 256, hence 255 + number. `rId1` and `rId2` of the presentation are
  // the master and the theme, hence number + 2: slide 1 has id 256 and `rId3`.
  const texts: Record<string, string> = {
    '[Content_Types].xml': contentTypes(drawings.length),
    '_rels/.rels': relations(['officeDocument', 'ppt/presentation.xml']),
    'ppt/presentation.xml': `${head}<p:presentation ${names}><p:sldMasterIdLst><p:sldMasterId id="2147483648" r:id="rId1"/></p:sldMasterIdLst><p:sldIdLst>${
      numbers.map(number => `<p:sldId id="${255 + number}" r:id="rId${number + 2}"/>`).join('')}</p:sldIdLst><p:sldSz cx="${WIDTH}" cy="${HEIGHT}"/><p:notesSz cx="${HEIGHT}" cy="9144000"/></p:presentation>`,
    'ppt/_rels/presentation.xml.rels': relations(['slideMaster', 'slideMasters/slideMaster1.xml'], ['theme', 'theme/theme1.xml'], ...numbers.map((number): [string, string] => ['slide', `slides/slide${number}.xml`])),
    'ppt/theme/theme1.xml': theme,
    'ppt/slideMasters/slideMaster1.xml': `${head}<p:sldMaster ${names}>${tree()}${colorMap}<p:sldLayoutIdLst><p:sldLayoutId id="2147483649" r:id="rId1"/></p:sldLayoutIdLst></p:sldMaster>`,
    'ppt/slideMasters/_rels/slideMaster1.xml.rels': relations(['slideLayout', '../slideLayouts/slideLayout1.xml'], ['theme', '../theme/theme1.xml']),
    'ppt/slideLayouts/slideLayout1.xml': `${head}<p:sldLayout ${names} type="blank">${tree()}${sameColors}</p:sldLayout>`,
    'ppt/slideLayouts/_rels/slideLayout1.xml.rels': relations(['slideMaster', '../slideMasters/slideMaster1.xml']),
    ...Object.fromEntries(numbers.flatMap(number => [
      [`ppt/slides/slide${number}.xml`, slide(number)],
      [`ppt/slides/_rels/slide${number}.xml.rels`, relations(['slideLayout', '../slideLayouts/slideLayout1.xml'], ['image', `../media/slide${number}.png`])],
    ])),
  }
  // The results keep the order of the drawings, so the index still gives the slide's number. One
  // drawing that fails makes the whole presentation fail.
  const pictures = await Promise.all(drawings.map(drawing => picture(drawing, 1280)))
  // The names must match the slides' relations: `../media/slide1.png`, seen from `ppt/slides`, is
  // `ppt/media/slide1.png`.
  return zip([
    ...Object.entries(texts).map(([name, text]): PackedFile => ({ name, bytes: Buffer.from(text) })),
    ...pictures.map((bytes, index): PackedFile => ({ name: `ppt/media/slide${index + 1}.png`, bytes })),
  ])
}
