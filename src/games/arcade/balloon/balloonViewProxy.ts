/*
 * Stands in for the balloon game on the page: calls become commands to the view, and the view's
 * own messages become a dialog, a toast or a stored count. A hint question makes a round trip: its
 * id arrives with the message, the choice is put into `extras` under that id, and the view passes
 * it to the game. `question` marks the dialog whose answer still counts.
 */
import { computed, shallowReactive, watch } from 'vue'
import { storage } from '@/core/services'
import { showModal, showToast } from '@/platform/dialogs'
import { clockText } from '../../shared/clockText'
import type { ArcadeGameFlow } from '../flow/arcadeGameFlow'
import type { GameRuntime } from '../runtime/gameRuntime'
import type { Sent } from '../view/protocol'
import { createViewProxy } from '../view/viewProxy'
import type { BalloonExtras, BalloonMessage, BalloonMirror, BalloonOwnMessage } from './balloonView'
import { freshBalloonState } from './game/balloonGame'

const PLAY_COUNT = 'TWK_BALLOON_PLAY_COUNT'

const isOwn = (event: Sent<BalloonMessage>): event is Sent<BalloonOwnMessage> => ['confirmHint', 'noTarget', 'playCount'].includes(event.type)

/** How the page reaches the balloon battle, which is played in its view. */
export function createBalloonViewProxy(flow: Pick<ArcadeGameFlow, 'state' | 'words' | 'report' | 'begin' | 'selectBook'>, runtime: GameRuntime) {
  const extras = shallowReactive<BalloonExtras>({ modalResult: null, playCount: 0 })
  let question: AbortController | null = null

  // Setting `question` to null makes a waiting `askForHint` drop its result, and the old answer
  // goes too, so nothing of an earlier game reaches the next.
  function forget(): void {
    question?.abort()
    question = null
    extras.modalResult = null
  }

  async function askForHint(id: number): Promise<void> {
    // The controller both closes the dialog and identifies it: after the wait, a different one in
    // `question` means that this answer is out of date.
    const mine = question = new AbortController()
    runtime.state.dialog = true
    const { confirm } = await showModal({ title: '提示', content: '使用提示会增加游戏总时长，最终影响星级评分噢！', signal: mine.signal })
    // Hiding the page only aborts and leaves `question` in place, so the outcome of that dialog
    // still passes here and reaches the game.
    if (mine !== question) return
    question = null
    extras.modalResult = { id, confirm }
  }

  const proxy = createViewProxy<BalloonMirror, BalloonExtras, BalloonOwnMessage>(flow, runtime, {
    fresh: () => ({ state: freshBalloonState(), bullets: [], floating: [], bursts: [], hintTarget: null }),
    more: () => ({ ...extras }),
    // A count that is missing or no number becomes 0.
    starting: () => void (extras.playCount = Number(storage.getRaw(PLAY_COUNT)) || 0),
    forget,
    isOwn,
    receive(event) {
      if (event.type === 'confirmHint') return void askForHint(event.id)
      if (event.type === 'noTarget') return showToast({ title: '当前无目标气球' })
      // Of the game's own messages only `playCount` has a value. It is stored and also kept in
      // `extras`, so both agree.
      if ('value' in event) storage.setRaw(PLAY_COUNT, extras.playCount = event.value)
    },
  })
  // A question nobody sees is over, and costs nothing.
  const stop = watch(() => runtime.state.visible, visible => visible || question?.abort(), { flush: 'sync' })

  return {
    ...proxy,
    display: computed(() => clockText(proxy.mirror.state.seconds)),
    start: () => proxy.send('start'),
    shoot: (index: number) => proxy.send('shoot', { index }),
    hint: () => proxy.send('hint'),
    closeHint: () => proxy.send('closeHint'),
    save: () => proxy.send('save'),
    dispose(): void {
      stop()
      proxy.dispose()
    },
  }
}
