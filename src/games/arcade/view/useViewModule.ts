import { onBeforeUnmount, onMounted, type ShallowRef, watch } from 'vue'
import type { Sent, ViewMessage, ViewPacket } from './protocol'

export interface ViewController<Packet extends ViewPacket> {
  /** False once it ended, also by its own failure. */
  readonly alive: boolean
  update(packet: Packet): void
  dispose(): void
}

export type CreateView<Packet extends ViewPacket, Message extends ViewMessage> =
  (host: HTMLElement, packet: Packet, send: (event: Sent<Message>) => void) => ViewController<Packet>

/**
 * Ties the view that draws a game to its place on the page. Every revision gets a controller of its own, which takes its first
 * packet by itself; events of an earlier one reach nobody.
 */
export function useViewModule<Packet extends ViewPacket, Message extends ViewMessage>(
  host: Readonly<ShallowRef<HTMLElement | null>>,
  packet: () => Packet,
  create: CreateView<Packet, Message>,
  receive: (event: Sent<Message>) => void,
): void {
  let controller: ViewController<Packet> | undefined
  let revision = -1

  function send(event: Sent<Message>): void {
    if (packet().active && event.revision === packet().revision) receive(event)
  }

  function update(next: Packet): void {
    if (controller && (!controller.alive || next.revision !== revision)) {
      controller.dispose()
      controller = undefined
    }
    if (controller) return controller.update(next)
    // A view that gave up stays away until the page begins anew.
    if (!next.active || next.revision === revision || !host.value) return
    revision = next.revision
    controller = create(host.value, next, send)
  }

  onMounted(() => update(packet()))
  watch(packet, update)
  onBeforeUnmount(() => controller?.dispose())
}
