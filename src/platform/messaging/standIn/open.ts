import { createApp } from 'vue'
import type { Visit, VisitActions } from '../visit'
import { takeFront } from './front'
import StandIn from './StandIn.vue'

let leaveCurrent = () => {}

export function openStandIn(visit: Visit): Promise<unknown> {
  leaveCurrent()
  return new Promise((resolve, reject) => {
    const leave = () => {
      leaveCurrent = () => {}
      app.unmount()
      container.remove()
      returnToApp()
    }
    const actions: VisitActions = { answer: resolve, refuse: errMsg => reject({ errMsg }), leave }
    const container = document.body.appendChild(document.createElement('div'))
    const app = createApp(StandIn, { visit, actions })
    const returnToApp = takeFront(leave)
    app.mount(container)
    leaveCurrent = leave
  })
}
