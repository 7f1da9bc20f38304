/*
 * Mounts the other app's screens as a separate Vue app and returns a promise that they settle
 * through `actions`. A new visit first leaves the one still open, so two never stand there
 * together.
 */
import { createApp } from 'vue'
import { getDeviceInfo } from '../../device'
import type { Visit, VisitActions } from '../visit'
import { takeFront } from './front'
import StandIn from './StandIn.vue'

let leaveCurrent = () => {}

export function openStandIn(visit: Visit): Promise<unknown> {
  leaveCurrent()
  return new Promise((resolve, reject) => {
    // Leaving after an answer changes nothing for the caller, since a promise settles only once.
    const leave = () => {
      leaveCurrent = () => {}
      app.unmount()
      container.remove()
      returnToApp()
      // Apple's system tells that nothing was chosen; Android's never does.
      if (getDeviceInfo().platform === 'ios') actions.refuse('用户已取消')
    }
    const actions: VisitActions = { answer: resolve, refuse: errMsg => reject({ errMsg }), leave }
    const container = document.body.appendChild(document.createElement('div'))
    const app = createApp(StandIn, { visit, actions })
    const returnToApp = takeFront(leave)
    app.mount(container)
    leaveCurrent = leave
  })
}
