import { readFile, removeFile } from '@/platform/files'
import { Draft, dropDraft } from '@/study/drafts/draft'
import type { Paper, Part } from '@/study/readings/paper'
import type { UnscoredRecording } from '@/study/speech/engine'

/** How versions until December 2026 kept a recording without a score. */
interface Piece extends Omit<UnscoredRecording, 'sound'> {
  tempPath?: string
  details: { selected: number[], index: number, time: number, level: number, recordId: number, cutOff?: number[] }
}

/** Goes on with such a recording. They last for a month; then this file can go. */
export async function takeOverEarlier(place: string, begin: (selected: number[], level: number) => Paper, describe: (index: number) => Part): Promise<Paper | undefined> {
  const [piece] = await new Draft<Piece>(place).pieces()
  if (!piece?.tempPath) return
  const { details: { selected, level, index, time, recordId, cutOff }, tempPath, ...recording } = piece
  const sound = await readFile(tempPath)
  removeFile(tempPath)
  await dropDraft(place)

  const paper = begin(selected, level)
  if (paper.texts[index] !== recording.params.refText) return
  paper.parts = Array.from({ length: index }, (_, earlier) => describe(earlier))
  paper.latest = { ...describe(index), seconds: time, isCutOff: cutOff?.includes(index), recording: { ...recording, sound } }
  if (recordId) paper.record = { record_id: recordId }
  return paper
}
