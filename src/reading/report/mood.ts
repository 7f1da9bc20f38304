import cheering from '@/artwork/mascot/cheering.svg?raw'
import hello from '@/artwork/mascot/hello.svg?raw'
import reading from '@/artwork/mascot/reading.svg?raw'

/** How the mascot takes a score. It is never sad about one. */
export const moodOf = (score: number): string => score >= 85 ? cheering : score >= 60 ? hello : reading
