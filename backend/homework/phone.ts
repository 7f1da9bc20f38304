import { readFileSync } from 'node:fs'
import { asDateTime } from '../accounts.ts'
import { defineFamily } from '../family.ts'
import { shareKeyOf } from '../records/readers.ts'
import type { World } from '../world.ts'
import { classWith } from './classes.ts'
import { applications, decide, nameIn } from './joining.ts'

// The teacher's app lies outside; this is the little of it that a family's day needs.

const applicationsPage = readFileSync(new URL('./applications.html', import.meta.url))
const chatPage = readFileSync(new URL('./chat.html', import.meta.url))

const XIAOMAN = 200_001

const listed = (world: World) => applications(world).list().sort((a, b) => b.id - a.id).map(application => ({
  id: application.id,
  status: application.status,
  name: nameIn(world, application),
  className: classWith({ id: application.classId })!.name,
  at: asDateTime(application.at).slice(0, 16),
}))

/** Here a person plays the teacher who lets children into the class, and finds the cards that teachers and families send each other. */
export const family = defineFamily({
  http(app, world) {
    app.get('/phone/classes', (_, reply) => reply.type('text/html; charset=utf-8').send(applicationsPage))
    app.get('/phone/chat', (_, reply) => reply.type('text/html; charset=utf-8').send(chatPage))
    app.get('/phone/chat/share-key', () => shareKeyOf(world, XIAOMAN))
    app.get('/phone/classes/applications', () => listed(world))
    app.post('/phone/classes/applications', (request) => {
      const { id, agreed } = (request.body ?? {}) as { id?: number, agreed?: boolean }
      world.store.together(() => decide(world, id, agreed === true))
      return listed(world)
    })
  },
})
