/*
 * Mounts the picker on an opened practice and compares the paragraphs it shows with the orders the
 * practice holds as selected.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { openPractice, story } from '../testing'
import ParagraphPicker from './ParagraphPicker.vue'

beforeEach(() => void vi.useFakeTimers())

/**
 * The lengths sit on both sides of the limit: 64 characters stay whole, 65 are cut to 64 plus the
 * button's label.
 */
const article = { ...story, full_text: ['一'.repeat(64), '二'.repeat(65), '三'] }

test('only a long paragraph is cut, and may be unfolded without being chosen', async () => {
  const { practice } = await openPractice({ article })
  const view = mount(ParagraphPicker, { props: { practice } })
  const texts = () => view.findAll('li p').map(paragraph => paragraph.text())
  expect(texts()).toEqual(['一'.repeat(64), `${'二'.repeat(64)}...全部`, '三'])
  await view.get('li p button').trigger('click')
  expect(texts()[1]).toBe('二'.repeat(65))
  // Unfolding must not count as a click on the surrounding item, which would have removed
  // paragraph 2.
  expect(practice.selected).toEqual([1, 2, 3])
  await view.findAll('li')[1]!.trigger('click')
  expect(practice.selected).toEqual([1, 3])
})

test('homework shows what the teacher chose, without a choice', async () => {
  const { practice } = await openPractice({ article, query: { homework_id: '5' }, teacherChoice: [3] })
  const view = mount(ParagraphPicker, { props: { practice } })
  expect(view.text()).toBe('课文段落[第3自然段]三')
  expect(view.findAll('[role=checkbox]')).toEqual([])
})
