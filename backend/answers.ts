import type * as families from './families.ts'

// What each signed call answers, for the compiler alone: the app asks by a path and learns what arrives.

type Defined = typeof families[keyof typeof families]
type Calls<Kind extends string> = Defined extends infer Each ? Each extends Record<Kind, infer Handlers> ? Handlers : never : never
type Together<Each> = (Each extends unknown ? (each: Each) => void : never) extends (all: infer All) => void ? All : never
type Endpoints = Together<Calls<'signedIn'> | Calls<'anyone'>>

export type CallPath = keyof Endpoints & string

type Sent<Data> = Data extends void ? null : Data
export type AnswerOf<Path extends CallPath> = Endpoints[Path] extends (call: never) => infer Answer ? Sent<Awaited<Answer>> : never
