import type { UserRecord } from '@/core/session/user'
import type { AnswerOf, CallPath } from '@/core/api/client'
import type { RequestBody } from '@/core/api/sign'
import type { FollowingCall } from '../outbox/outbox'
import type { StoringPath } from '../outbox/paths'
import type { PlanErrand } from '../plans/planCompletion'
import type { UnscoredRecording } from '../speech/engine'
import type { AssessmentResult } from '../speech/result'
import type { StoredReading } from './answers'

/** What a finished text sets going by itself. */
export interface FollowUp extends FollowingCall {
  /** Somebody waits for it, so that its pupil hears if it is refused. */
  isForSomebody?: true
  /** Only if no part broke off: words that were never reached are no mistakes. */
  needsWhole?: true
}

/** Whoever waits for a finished reading, such as a class. It gets the reading at a tap of the pupil, or by itself if the pupil has left before the score. */
export interface Recipient extends FollowingCall {
  /** What comes of it is only for the pupil to see: it waits until they are back. */
  needsTap?: true
}

/**
 * One recording of a text, with all that is to be done with it: the page may be gone before there is a score.
 * Plain data throughout, for it is written down.
 */
export interface Part {
  /** By which the server knows the calls that are made for it. */
  key: string
  /** Which text it is of. */
  articleId: number
  /** Its place there, from 0. */
  index: number
  /** What is to be heard, and how the speech service compares it. */
  refText: string
  mode: string
  /** How strictly. */
  level: number
  limitMs: number
  /** What the pupil is told of a result that doesn't count. */
  objections: { silent: string, incomplete: string, soundless: string, unstored: string }
  /** The score is the mean of accuracy, fluency and completeness. */
  isMean?: boolean
  /** The call that stores it; `addScores` adds what nobody knows yet. Texts without a record are only handed in as a whole. */
  store?: { path: StoringPath, body: RequestBody, errand?: PlanErrand }
  /** From the words of the reference text to those that the pupil sees. */
  words?: Record<string, string>
  /** Where its sound belongs in the object storage. */
  audioPath: string
  /** The sound is copied there before the part is stored. */
  copiesSound?: boolean
  /** Hear of it each time that it is stored, even if it broke off. */
  listeners: FollowingCall[]
  /** If this is the last part: what the finished text sets going, once, */
  followUps: FollowUp[]
  /** and who waits for it. */
  recipients: Recipient[]

  /** When its reader had finished. */
  at: number
  seconds: number
  /** The recording ended by a locked phone or a call, not by its reader. */
  isCutOff?: boolean
  /** If so, it stays all the same: its reader has gone on. Versions until December 2026 didn't write it down. */
  isAccepted?: boolean
  /** The sound, while it has no score. */
  recording?: UnscoredRecording
  result?: AssessmentResult
}

/** The record of the whole reading, as the server knows it or as it is handed in. */
export interface ReadingRecord extends RequestBody, StoredReading {}

/** All that is known of one reading. */
export interface Paper {
  userid: UserRecord['userid']
  /** Of the text. Versions until December 2026 didn't write it down. */
  title?: string
  /** Of the paragraphs that were chosen, and how strictly they are heard. */
  selected: number[]
  level: number
  /** The reference texts of all parts: another text, or another choice, is another reading. */
  texts: string[]
  /** The stored ones. */
  parts: Part[]
  /** The one that is being recorded, scored or stored. */
  latest?: Part
  record?: ReadingRecord
  /** Below it nobody takes the reading. */
  passMark: number
  /** Only a tap hands the finished text in any more: its pupil has seen the score, it was refused, or it is too weak and another text stands in its place. */
  isSeen?: boolean
  /** The pupil has tapped. */
  isOrdered?: boolean
  /** The follow-ups are in good hands. */
  isFollowed?: boolean
  /** Another reading stands in its place, and no page shows this one any more. */
  isFormer?: boolean
  /** What the recipients have answered, by the path of the call. */
  answers: { [Path in CallPath]?: AnswerOf<Path> | null }
}

/** Nothing of it was read, or nothing that stays. */
export const isBlank = ({ parts, latest }: Paper): boolean => !parts.length && !latest

export const isWhole = ({ parts, texts }: Paper): boolean => parts.length === texts.length

/** Its last part was read to the end, though that may have no score yet. */
export const isReadThrough = ({ parts, latest, texts }: Paper): boolean =>
  [parts.at(-1), latest].some(part => part?.index === texts.length - 1 && !part.isCutOff)

/** The part that the pupil is busy with, or was last. */
export const newestPart = ({ parts, latest }: Paper): Part | undefined => latest ?? parts.at(-1)

/** The score counts only for what was heard, and its reader hasn't decided yet whether that is enough. */
const isUndecided = ({ isCutOff, isAccepted }: Part): boolean => !!isCutOff && !isAccepted

/** So it is with its last part. */
export const isBrokenOff = ({ parts }: Paper): boolean => parts.slice(-1).some(isUndecided)

/** Versions until December 2026 kept none of a text's first parts. */
const pointsOf = ({ result }: Part): number => result?.SuggestedScore ?? 0

/** Of two tries of a part the better one stays. What was read to its end takes the place of whatever broke off, and never gives way to it. */
export const outdoes = (part: Part, before: Part): boolean =>
  !part.isCutOff === !before.isCutOff ? pointsOf(part) >= pointsOf(before) : !part.isCutOff

/** Whoever waits for it would refuse it. */
export const isTooWeak = ({ record, passMark }: Paper): boolean => Number(record?.score) < passMark

/** What has to be read better before they take it: its last part, or everything, because no last part would be enough. */
export type Remedy = 'part' | 'text'

export function remedyOf(paper: Paper): Remedy | undefined {
  const { parts, record, passMark } = paper
  if (!isTooWeak(paper)) return
  // The parts to come may make up for what was read to its end. What broke off is easily read better.
  if (!isWhole(paper)) return parts.some(part => isUndecided(part) && pointsOf(part) < passMark) ? 'part' : undefined
  const best = Number(record!.score) + (100 - pointsOf(parts.at(-1)!)) / parts.length
  return parts.length > 1 && best >= passMark ? 'part' : 'text'
}

/** Who has not answered yet. What waits for its score is none of the stored parts, but spoken for all the same. */
export const openRecipients = (paper: Paper): Recipient[] => newestPart(paper)!.recipients.filter(({ path }) => !(path in paper.answers))

/** With its newest part, somebody is to get it, such as a class, or to hear that it is finished, such as the class of a summer plan. */
export const isForSomebody = (paper: Paper): boolean =>
  openRecipients(paper).length > 0 || !paper.isFollowed && newestPart(paper)!.followUps.some(call => call.isForSomebody)

/** It lacks its score, or somebody still waits for it. Nobody does for a half-read text. */
export const isPending = (paper: Paper): boolean => !!paper.latest || isWhole(paper) && isForSomebody(paper)

const average = ({ PronAccuracy, PronFluency, PronCompletion }: AssessmentResult) => (PronAccuracy + 100 * PronFluency + 100 * PronCompletion) / 3

/** What the part is worth. Whoever hardly read, or can't be heard, gets no result. */
export function judge({ objections, isMean }: Part, heard: AssessmentResult): AssessmentResult {
  const result = isMean ? { ...heard, SuggestedScore: average(heard) } : heard
  if (result.SuggestedScore <= 0) throw new Error(objections.silent)
  if (100 * result.PronCompletion < 5) throw new Error(objections.incomplete)
  if (!result.tmp_audio_url) throw new Error(objections.soundless)
  return result
}

/** The body that stores a part, once it is known what was heard, and in which record it belongs. */
export function addScores({ store, words, audioPath, seconds, result }: Part, recordId?: number): RequestBody {
  const { Words, ...scores } = result!
  const { body } = store!
  return {
    ...body,
    // Some records know their parts only by the text.
    ...'record_id' in body && { record_id: recordId ?? '' },
    duration: seconds,
    audio_url: body.is_section ? scores.tmp_audio_url : audioPath,
    scoreinfo: { ...scores, ...body.scoreinfo as object },
    wordscore: Words.map(word => ({ ...word, Word: words?.[word.Word] ?? word.Word })),
  }
}
