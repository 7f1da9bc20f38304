/** A phone that is locked sleeps, and its workers with it. In steps, all of that counts as one of them. */
const STEP = 1000

/** Each question has a line of its own, so that an answer that comes too late is never taken for the next one's. Rejects after `limit` milliseconds of work. */
export async function askWorker<Answer>(worker: Worker | ServiceWorker, question: unknown, limit: number): Promise<Answer> {
  const { port1, port2 } = new MessageChannel()
  let clock: ReturnType<typeof setInterval> | undefined
  try {
    return await new Promise<Answer>((resolve, reject) => {
      port1.onmessage = ({ data }) => resolve(data)
      worker.postMessage(question, [port2])
      let left = limit
      clock = setInterval(() => {
        left -= STEP
        if (left <= 0) reject(new DOMException('it took too long', 'TimeoutError'))
      }, STEP)
    })
  }
  finally {
    clearInterval(clock)
    port1.close()
  }
}
