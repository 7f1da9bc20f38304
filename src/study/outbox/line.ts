/** So many are under way at a time. */
const PLACES = 3
/** Some calls never end, such as the copy of a recording that waits for the browser's database. */
const LONGEST_TURN = 10_000
/** Without a network calls fail at once: hundreds in a row would keep a cheap phone busy. */
const REST = 500

/** For hundreds of small calls, which nobody waits for: they leave the network, and the processor, to what somebody does. */
export function createLine() {
  const waiting: { at: number, begin(): void }[] = []
  let free = PLACES

  function letIn(): void {
    if (!free || !waiting.length) return
    const oldest = waiting.reduce((one, other) => other.at < one.at ? other : one)
    waiting.splice(waiting.indexOf(oldest), 1)
    free--
    oldest.begin()
  }

  /** Calls when it is the turn of what was done `at` that time: the oldest comes first. */
  return function inLine<Answer>(at: number, call: () => Promise<Answer>): Promise<Answer> {
    return new Promise((resolve) => {
      waiting.push({
        at,
        begin() {
          const end = () => {
            if (isOver) return
            isOver = true
            clearTimeout(timer)
            free++
            letIn()
          }
          let isOver = false
          const timer = setTimeout(end, LONGEST_TURN)
          const answer = call()
          answer.then(end, () => setTimeout(end, REST))
          resolve(answer)
        },
      })
      letIn()
    })
  }
}
