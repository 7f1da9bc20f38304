import { type Component, computed, defineComponent, h, shallowRef, watch } from 'vue'
import { answerMissingPart } from '@/platform/fetchedLater'
import { partInTime } from '@/platform/parts'
import { usePageEvents } from '@/platform/usePage'
import { useLatch } from './useLatch'
import { useLoadingWatch } from './useLoadingWatch'

/**
 * A panel with `show` and `@close` that is fetched when it first opens; until then "加载中" stands there. If the page is left meanwhile,
 * or the panel can't be fetched, it closes again: so it never comes over something else, and the next tap tries anew.
 */
export function openedLater<Panel extends Component>(fetchPanel: () => Promise<{ default: Panel }>): Panel {
  const panel = shallowRef<Component>()

  return defineComponent({
    inheritAttrs: false,
    props: { show: Boolean },
    emits: ['close'],
    setup(props, { attrs, emit }) {
      const isAwaited = computed(() => props.show && !panel.value)
      const hasOpened = useLatch(() => props.show && panel.value)
      const close = () => emit('close')

      useLoadingWatch(() => ({ active: true, busy: isAwaited.value }))
      usePageEvents({ hide: () => isAwaited.value && close() })
      watch(isAwaited, async (awaited, _, onCleanup) => {
        if (!awaited) return
        let isWanted = true
        onCleanup(() => { isWanted = false })
        try {
          panel.value = (await partInTime(fetchPanel())).default
        }
        catch (error) {
          if (!isWanted) return
          close()
          void answerMissingPart(error)
        }
      }, { immediate: true })

      return () => hasOpened.value ? h(panel.value!, { ...attrs, show: props.show, onClose: close }) : null
    },
  }) as Component as Panel
}
