/** The eight outer cells of the grid, clockwise from the upper left. */
const LOTTERY_SPIN_ORDER = [0, 1, 2, 5, 8, 7, 6, 3]

const QUICK = 80
const ROUNDS = 2
/** With each of the last steps the light grows slower. */
const LAST_STEPS = 8
const SLOWER = 25
/** So long the light rests on the prize before it is named. */
const REST = 500

/** The light that runs around the grid. It runs on from where it is, so that the pupil sees one movement from the tap to the prize. */
export function createLotteryLight(show: (cell: number) => void) {
  const places = LOTTERY_SPIN_ORDER.length
  let place = -1
  let timer: ReturnType<typeof setTimeout> | undefined
  let due = 0

  /** A step that comes late on a busy phone doesn't delay those after it. */
  function later(step: () => void, pause: number): void {
    due += pause
    timer = setTimeout(step, due - performance.now())
  }

  function startFromHere(): void {
    clearTimeout(timer)
    due = performance.now()
  }

  function moveOn(): void {
    place = (place + 1) % places
    show(LOTTERY_SPIN_ORDER[place]!)
  }

  function run(): void {
    moveOn()
    later(run, QUICK)
  }

  return {
    /** Until it is told where to stop. */
    run(): void {
      startFromHere()
      run()
    },

    stopOn(cell: number, stopped: () => void): void {
      startFromHere()
      let left = places * ROUNDS + (LOTTERY_SPIN_ORDER.indexOf(cell) - place + places) % places
      let pause = QUICK
      function step(): void {
        moveOn()
        left--
        if (left < LAST_STEPS) pause += SLOWER
        if (left) later(step, pause)
        else later(stopped, REST)
      }
      step()
    },

    goOut(): void {
      clearTimeout(timer)
      place = -1
      show(-1)
    },
  }
}
