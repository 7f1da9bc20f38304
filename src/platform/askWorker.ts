import { withinTime } from './timeLimit'

/** Each question has a line of its own, so that an answer that comes too late is never taken for the next one's. */
export function askWorker<Answer>(worker: Worker | ServiceWorker, question: unknown, limit: number): Promise<Answer> {
  const { port1, port2 } = new MessageChannel()
  const answer = new Promise<Answer>((resolve) => { port1.onmessage = ({ data }) => resolve(data) })
  worker.postMessage(question, [port2])
  return withinTime(limit, answer).finally(() => port1.close())
}
