import { beforeEach, expect, test } from 'vitest'
import { storage } from '../services'
import type { UserRecord } from '../session/user'
import { readBookHistory, saveBookHistory } from './history'

const [elder, younger] = [7, 8]
const first = { book_id: 119480, grade_id: 1 }
const third = { book_id: 145366, grade_id: 3 }

function signIn(userid?: UserRecord['userid']): void {
  storage.setRaw('userInfo', userid ? { userid } : '')
  storage.setRaw('token', userid ? `of ${userid}` : '')
}

beforeEach(() => {
  localStorage.clear()
  storage.forget()
})

test('after an update, brothers and sisters on one phone each keep their textbook, even if only one of them chooses any', () => {
  storage.setRaw('book-history', third)
  signIn(elder)
  expect(readBookHistory()).toEqual(third)
  signIn(younger)
  expect(readBookHistory()).toEqual(third)
  saveBookHistory(first)
  signIn(elder)
  expect(readBookHistory()).toEqual(third)
  signIn(younger)
  expect(readBookHistory()).toEqual(first)
})

test('a guest\'s textbook goes over to a new pupil, but takes no other\'s place', () => {
  signIn(elder)
  saveBookHistory(third)
  signIn()
  expect(readBookHistory()).toEqual(third)
  saveBookHistory(first)
  signIn(elder)
  expect(readBookHistory()).toEqual(third)
  signIn(younger)
  expect(readBookHistory()).toEqual(first)
})
