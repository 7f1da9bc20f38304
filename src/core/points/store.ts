import { defineStore } from 'pinia'
import { messageOf } from '../messageOf'

type PointsStatus = 'idle' | 'loading' | 'ready' | 'error'

/** The signed-in pupil's balance of mirel, the app's points. */
export const usePointsStore = defineStore('mirel', {
  // The last known balance stands when it can't be loaded again; before there is any, pages show a dash, for 0 would frighten.
  state: () => ({ points: 0, isKnown: false, status: 'idle' as PointsStatus, error: '' }),
  actions: {
    begin() {
      this.$patch({ status: 'loading', error: '' })
    },
    ready(points: unknown) {
      this.$patch({ points: Number(points) || 0, isKnown: true, status: 'ready', error: '' })
    },
    fail(error: unknown) {
      this.$patch({ status: 'error', error: messageOf(error) })
    },
  },
})
