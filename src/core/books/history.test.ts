/*
 * Checks how the device's shared textbook and each pupil's own one work together as people sign in
 * and out. Signing in is simulated by writing the stored user and token. Reading has effects too,
 * since it claims or marks the shared record, so the order of signIn, read and save calls matters.
 */
import { beforeEach, expect, test } from 'vitest'
import { storage } from '../services'
import type { UserRecord } from '../session/user'
import { readBookHistory, saveBookHistory } from './history'

const [elder, younger, youngest] = [7, 8, 9]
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

test.each([
  ['one textbook for everybody', {}],
  ['the elder one\'s textbook twice', { [`book-history:${elder}`]: third }],
])('an earlier version left %s: it is the elder one\'s, and a guess for the younger one, until she has chosen', (_, more) => {
  for (const [key, book] of Object.entries({ 'book-history': third, ...more })) storage.setRaw(key, book)
  signIn(elder)
  // The elder one's read also marks the shared record as a guess, which is what the younger one
  // then finds.
  expect(readBookHistory()).toEqual(third)
  signIn(younger)
  expect(readBookHistory()).toEqual({ ...third, isGuess: true })
  saveBookHistory(first)
  signIn(elder)
  expect(readBookHistory()).toEqual(third)
  signIn(younger)
  expect(readBookHistory()).toEqual(first)
})

test.each([
  ['the choice of a new pupil who signs in next', [younger], first],
  ['a guess for one who signs in after an elder one', [elder, younger], { ...first, isGuess: true }],
  ['a guess for one who signs in after another new one', [younger, youngest], { ...first, isGuess: true }],
])('a guest\'s textbook is %s', (_, who, expected) => {
  signIn(elder)
  saveBookHistory(third)
  signIn()
  // Matched loosely, because the shared record carries isGuess here.
  expect(readBookHistory()).toMatchObject(third)
  saveBookHistory(first)
  expect(readBookHistory()).toEqual(first)
  // Each pupil must read as well as sign in, because the read turns the guest's choice into a
  // guess for the next.
  const read = who.map((pupil) => {
    signIn(pupil)
    return readBookHistory()
  })
  expect(read.at(-1)).toEqual(expected)
  signIn(elder)
  expect(readBookHistory()).toEqual(third)
})

test.each([['pupil', elder], ['guest', undefined]])('a %s who has chosen keeps the textbook, whatever friends\' cards and lists name', (_, who) => {
  signIn(who)
  saveBookHistory({ ...first, isGuess: true })
  // One guess may replace another; a choice withstands it.
  saveBookHistory({ ...third, isGuess: true })
  expect(readBookHistory()).toEqual({ ...third, isGuess: true })
  saveBookHistory(first)
  saveBookHistory({ ...third, isGuess: true })
  expect(readBookHistory()).toEqual(first)
})
