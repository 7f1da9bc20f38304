/*
 * Compares the HTML that the component renders from a server's markup with what should be left of
 * it, and checks the string function that fits images to the screen.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { ExternalOpener } from '../external/opener'
import { fixRichTextImages } from './fixImages'
import RichText from './RichText.vue'

/**
 * Vue renders a null child as an empty comment, so these marks show where something was dropped
 * and are taken out before comparing.
 */
const shown = (html: string) => mount(RichText, { props: { html } }).element.innerHTML.replaceAll('<!---->', '')

// The form loses only its own tag and keeps the bold text, since it is merely unlisted; object and
// svg are silent and take their contents along.
test.each([
  ['scripts', '<p>一<script>steal()</script><style>p{}</style></p><script>steal()</script>', '<p>一</p>'],
  ['handlers', '<p onclick="steal()" id="app">一</p><img src="/a.png" onerror="steal()">', '<p>一</p><img src="/a.png" alt="">'],
  ['addresses that act', '<a href=" java\nscript:steal()">一</a><img src="javascript:steal()">', '<a>一</a><img alt="">'],
  ['objects, forms and drawings', '<object>三</object><form action="/x"><b>一</b><input></form><svg><a>二</a></svg>', '<b>一</b>'],
  ['markup in texts', '<p>&lt;img src=x onerror=steal()&gt;</p>', '<p>&lt;img src=x onerror=steal()&gt;</p>'],
])('%s of a server\'s text do not reach the page', (_, html, expected) => {
  expect(shown(html)).toBe(expected)
})

test('the looks of a text stay', () => {
  const html = '<p class="title" style="color: red;">静<ruby>夜<rt>yè</rt></ruby></p>'
  expect(shown(html)).toBe(html)
})

test('a link opens inside the app', async () => {
  const open = vi.spyOn(ExternalOpener, 'openWebview').mockResolvedValue({ status: 'success', url: '' })
  await mount(RichText, { props: { html: '<a href="https://a.example/b">一</a>' } }).find('a').trigger('click')
  expect(open).toHaveBeenCalledWith('https://a.example/b')
})

// A missing class is added right after the tag's name, and then a missing style in the same place,
// so style ends up first. Attributes that exist are changed where they stand, with their quotes:
// 'pic img' becomes 'img pic'.
test.each([
  ['<img src="a">', false, '<img style="max-width:100%;" class="img" src="a">'],
  ['<IMG src="a"/>', true, '<IMG style="width:100%;max-width:100%;" class="img" src="a"/>'],
  ['<img class = \'pic img\' style="width:50px">', false, '<img class = \'img pic\' style="width:50px;max-width:100%;">'],
  ['<img data-class="pic" alt="class=\'a\' > b" class="img">', false, '<img style="max-width:100%;" data-class="pic" alt="class=\'a\' > b" class="img">'],
  ['<image class="a"><p class="b">', false, '<image class="a"><p class="b">'],
])('images fit the screen: %s', (markup, fullWidth, expected) => {
  expect(fixRichTextImages(markup, fullWidth)).toBe(expected)
})
