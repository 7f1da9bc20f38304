import cheering from '@/artwork/mascot/cheering.svg?no-inline'
import hello from '@/artwork/mascot/hello.svg?no-inline'
import reading from '@/artwork/mascot/reading.svg?no-inline'

/** How the mascot takes a score. It is never sad about one. */
export const moodOf = (score: number): string => score >= 85 ? cheering : score >= 60 ? hello : reading
