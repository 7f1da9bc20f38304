// Writes the documents that a teacher adds to a free task: a diary to read, a table to fill in, and a card to print:
//
//   node backend/content/make-documents.mjs
//
// Needs python3 and a Chinese font (fonts-noto-cjk). The results are committed.
import { spawnSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { deflateSync } from 'node:zlib'
import { Resvg } from '@resvg/resvg-js'

/**
 * Resolved against this script, not the working directory, so the command can be run from
 * anywhere.
 */
const folder = fileURLToPath(new URL('files/yw-static/documents/', import.meta.url))
// This must come before the first pack, because the zip is written straight into the folder. With
// recursive, a folder left by an earlier run is no error.
mkdirSync(folder, { recursive: true })

/**
 * An XML declaration may only stand at the very start of a part, so each template puts this first,
 * with no space or line break before it.
 */
const head = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n'
/**
 * The part name starts with a slash here, unlike the target of a relation. A document gets one
 * Override; a main part under /xl gets a second one for its only sheet.
 */
const types = (main, type) => `${head}<Types xmlns="http://schemas.openxmlformats.org/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="application/xml"/>${[[main, type]].concat(main.startsWith('/xl') ? [['/xl/worksheets/sheet1.xml', 'spreadsheetml.worksheet']] : [])
  .map(([part, kind]) => `<Override PartName="${part}" ContentType="application/vnd.openxmlformats-officedocument.${kind}+xml"/>`).join('')}</Types>`
/**
 * Each relationship file holds a single entry, so the id can be fixed; the workbook's sheet points
 * to it as rId1. The target is relative to the folder that holds _rels: worksheets/sheet1.xml
 * means xl/worksheets/sheet1.xml.
 */
const relation = (target, kind) => `${head}<Relationships xmlns="http://schemas.openxmlformats.org/package/2006/relationships"><Relationship Id="rId1" Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/${kind}" Target="${target}"/></Relationships>`

/** Office files are packed folders. */
function pack(name, files) {
  const place = mkdtempSync(join(tmpdir(), 'voxbell-'))
  for (const [path, text] of Object.entries(files)) {
    mkdirSync(join(place, dirname(path)), { recursive: true })
    writeFileSync(join(place, path), text)
  }
  // Only top-level names are passed, since zipfile adds a folder with its contents; the Set
  // reduces the three xl/ paths of the workbook to one xl. Running inside the temporary folder
  // keeps its path out of the archive's entry names.
  const { status, stderr } = spawnSync('python3', ['-m', 'zipfile', '-c', join(folder, name), ...new Set(Object.keys(files).map(path => path.split('/')[0]))], { cwd: place, encoding: 'utf8' })
  // Removed before the status is looked at, so that a failed packing leaves no temporary folder
  // behind.
  rmSync(place, { recursive: true })
  if (status !== 0) throw new Error(stderr)
}

/**
 * Sizes are in half points: 28 is 14 pt, and the title's 44 is 22 pt. A line value of 420 is in
 * 240ths, so 1.75 lines. The text goes into the XML as it is and must not contain & or <.
 */
const paragraph = (text, size = 28, bold = false) =>
  `<w:p><w:pPr><w:spacing w:line="420" w:lineRule="auto"/></w:pPr><w:r><w:rPr>${bold ? '<w:b/>' : ''}<w:sz w:val="${size}"/></w:rPr><w:t xml:space="preserve">${text}</w:t></w:r></w:p>`
pack('diary.docx', {
  '[Content_Types].xml': types('/word/document.xml', 'wordprocessingml.document.main'),
  '_rels/.rels': relation('word/document.xml', 'officeDocument'),
  'word/document.xml': `${head}<w:document xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main"><w:body>${paragraph('周末小日记', 44, true)}${paragraph('星期六　晴')}
    ${paragraph('　　今天早上，我和爸爸去公园放风筝。风筝是一只大燕子，尾巴长长的。')}${paragraph('　　起风的时候，爸爸举着风筝，我拉着线往前跑。燕子摇摇摆摆地飞起来了，越飞越高，像要飞到云里去。')}
    ${paragraph('　　回家的路上，我对爸爸说：“明天我们再来，好吗？”')}<w:sectPr/></w:body></w:document>`,
})

const rows = [['一周阅读表'], ['日期', '读了什么', '读了几分钟', '家长签名'], ...['星期一', '星期二', '星期三', '星期四', '星期五', '星期六', '星期日'].map(day => [day, '', '', ''])]
/**
 * Column and row count from 0, while cell names count rows from 1: column 0 in row 1 becomes A2.
 * There are letters for four columns only, so a wider table needs more of them here and in the
 * cols element. Inline strings save a separate part for shared strings.
 */
const cell = (text, column, row) => `<c r="${'ABCD'[column]}${row + 1}" t="inlineStr"><is><t>${text}</t></is></c>`
pack('week.xlsx', {
  '[Content_Types].xml': types('/xl/workbook.xml', 'spreadsheetml.sheet.main'),
  '_rels/.rels': relation('xl/workbook.xml', 'officeDocument'),
  'xl/workbook.xml': `${head}<workbook xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main" xmlns:r="http://schemas.openxmlformats.org/officeDocument/2006/relationships"><sheets><sheet name="阅读表" sheetId="1" r:id="rId1"/></sheets></workbook>`,
  'xl/_rels/workbook.xml.rels': relation('worksheets/sheet1.xml', 'worksheet'),
  'xl/worksheets/sheet1.xml': `${head}<worksheet xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main"><cols><col min="1" max="4" width="16" customWidth="1"/></cols>
    <sheetData>${rows.map((cells, row) => `<row r="${row + 1}">${cells.map((text, column) => cell(text, column, row)).join('')}</row>`).join('')}</sheetData></worksheet>`,
})

/** A page that is one picture needs no font in the file. */
const words = (x, y, size, text, more = '') => `<text x="${x}" y="${y}" font-family="Noto Sans CJK SC" font-size="${size}" fill="#333" ${more}>${text}</text>`
/**
 * The drawing uses A4 in points, 595 by 842, and is rendered at twice that, 1190 pixels wide, to
 * print sharply. The boxes are 126 apart: the fifth starts at 130 + 4 * 126 = 634 and ends at 744,
 * still on the page.
 */
const page = new Resvg(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 595 842"><rect width="595" height="842" fill="#fff"/>
  ${words(297, 90, 34, '阅读记录卡', 'text-anchor="middle" font-weight="bold"')}${['书名', '作者', '我喜欢的人物', '我学会的词语', '我想说的话'].map((label, i) => `
  <rect x="60" y="${130 + i * 126}" width="475" height="110" rx="12" fill="none" stroke="#00ba93" stroke-width="2"/>${words(80, 162 + i * 126, 18, label)}`).join('')}</svg>`, { fitTo: { mode: 'width', value: 1190 } }).render()
/**
 * The renderer gives four bytes a pixel, but DeviceRGB takes three, so each fourth byte, the
 * alpha, is dropped. Nothing is lost, because the white rectangle makes the whole page opaque.
 */
const pixels = deflateSync(Buffer.from(page.pixels.filter((_, i) => i % 4 < 3)), { level: 9 })
/**
 * A PDF image fills a square of one by one unit; the matrix stretches it to the page. The name
 * /Page must match the XObject in the page's resources.
 */
const drawing = 'q 595 0 0 842 0 0 cm /Page Do Q'
/**
 * An object's number is its place in this list plus one, and references such as 4 0 R rely on
 * that. Inserting or moving an entry means renumbering them. Entries with a stream are pairs of
 * dictionary and bytes.
 */
const objects = [
  '<</Type/Catalog/Pages 2 0 R>>',
  '<</Type/Pages/Kids[3 0 R]/Count 1>>',
  '<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Resources<</XObject<</Page 4 0 R>>>>/Contents 5 0 R>>',
  [`<</Type/XObject/Subtype/Image/Width ${page.width}/Height ${page.height}/ColorSpace/DeviceRGB/BitsPerComponent 8/Filter/FlateDecode/Length ${pixels.length}>>`, pixels],
  [`<</Length ${drawing.length}>>`, Buffer.from(drawing)],
]
const parts = [Buffer.from('%PDF-1.4\n')]
/**
 * Each start is the number of bytes collected before the object is added, so the map also fills
 * parts and must run in order. The first object starts at 9, right after the header line.
 */
const starts = objects.map((object, i) => {
  const start = parts.reduce((sum, part) => sum + part.length, 0)
  // A plain string becomes a list of one, which leaves stream undefined; a pair is taken apart.
  const [dictionary, stream] = [object].flat()
  parts.push(Buffer.from(`${i + 1} 0 obj\n${dictionary}\n`), ...stream ? [Buffer.from('stream\n'), stream, Buffer.from('\nendstream\n')] : [], Buffer.from('endobj\n'))
  return start
})
/**
 * Taken after the last object and before the table itself is added: startxref must point at the
 * word xref.
 */
const table = parts.reduce((sum, part) => sum + part.length, 0)
// Readers expect table entries of exactly 20 bytes, so the padding to ten digits and the space
// before the line break both matter. The first object's entry begins 0000000009. The count is 6:
// five objects and the free entry 0.
parts.push(Buffer.from(`xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${starts.map(start => `${String(start).padStart(10, '0')} 00000 n \n`).join('')}trailer\n<</Size ${objects.length + 1}/Root 1 0 R>>\nstartxref\n${table}\n%%EOF\n`))
writeFileSync(join(folder, 'reading-card.pdf'), Buffer.concat(parts))
