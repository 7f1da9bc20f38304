import { publicCard } from '../reading/report.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'

type Kind = 'exchanges' | 'prizes'

/** The thing keeps the name that it had then. */
interface News { userid: number, thing: string }

const MOST = 10

/** What pupils hear of one another, the latest first. */
const news = defineCollection<News[]>('news')

const latest = (world: World, kind: Kind) => news(world).get(kind) ?? []

export const tell = (world: World, kind: Kind, userid: number, thing: string) => news(world).put(kind, [{ userid, thing }, ...latest(world, kind)].slice(0, MOST))

/** An account may be gone by now. */
export const latestNews = (world: World, kind: Kind) => latest(world, kind).map(({ userid, thing }) => ({ ...publicCard(userid, world), thing })).filter(({ nickname }) => nickname)
