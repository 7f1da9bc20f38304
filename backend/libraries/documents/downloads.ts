/*
 * Keeps a list of downloaded documents for each user of a world, newest first, as records with id,
 * title and time. noteDownload puts a new record at the front of the stored list. downloadsOf
 * appends earlier downloads for the teacher, which are computed anew from the shelf and never
 * stored, so formerDownloadCount can tell how many of the total they make up.
 */
import type { DocumentDownloadRecord } from '../../../src/libraries/documents/answers.ts'
import { asDateTime, TEACHER } from '../../accounts.ts'
import { defineCollection } from '../../store.ts'
import type { World } from '../../world.ts'
import { FINAL, type StudyDocument, zone } from './shelf.ts'

const downloads = defineCollection<DocumentDownloadRecord[]>('documentDownloads')

const record = ({ id, title }: StudyDocument, time: number): DocumentDownloadRecord => ({ document_id: id, document_title: title, created_at: asDateTime(time) })

const FORMER = 25

/** In the afternoons of the days before today. */
const afternoon = (daysAgo: number) => {
  // One day ago gives yesterday at 16:17:23, from 15 + 1, 17 and 23. The remainders keep hours
  // within 15 to 18, and setHours returns the milliseconds that record expects.
  const day = new Date()
  day.setDate(day.getDate() - daysAgo)
  return day.setHours(15 + daysAgo % 4, daysAgo * 17 % 60, daysAgo * 23 % 60)
}

/** The teacher prepares lessons with the library, and did so before this server began to count. */
const formerDownloads = (userid: number): DocumentDownloadRecord[] => userid === TEACHER
  ? zone(FINAL, 2, 1).slice(0, FORMER).map((document, index) => record(document, afternoon(index + 1)))
  : []

export const formerDownloadCount = (userid: number): number => formerDownloads(userid).length

/** The newest first. */
export const downloadsOf = (world: World, userid: number): DocumentDownloadRecord[] => [...downloads(world).get(userid) ?? [], ...formerDownloads(userid)]

export function noteDownload(world: World, userid: number, document: StudyDocument): void {
  downloads(world).put(userid, [record(document, Date.now()), ...downloads(world).get(userid) ?? []])
}
