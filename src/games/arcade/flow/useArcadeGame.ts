import { onScopeDispose } from 'vue'
import { usePage } from '@/core/page/usePage'
import { usePageShare } from '@/core/share/usePageShare'
import { useLoadingWatch } from '@/core/ui/useLoadingWatch'
import { usePracticeExitGuard } from '@/study/leaving/practiceExitGuard'
import { createGameRuntime, type GameRuntime, type GameSenses } from '../runtime/gameRuntime'
import { type ArcadeGameFlow, type ArcadeKey, createArcadeGameFlow } from './arcadeGameFlow'

interface ArcadeModel {
  /** There is a game that the pupil would lose by leaving. */
  isPlaying(): boolean
  dispose(): void
}

/** Ties an arcade game to its page. For use while the page's view is being set up. */
export function useArcadeGame<Model extends ArcadeModel>(game: ArcadeKey, senses: GameSenses, createModel: (flow: ArcadeGameFlow, runtime: GameRuntime) => Model) {
  const runtime = createGameRuntime(game, senses)
  // Ends before the flow does, whose runtime it plays on.
  onScopeDispose(() => model.dispose())
  const flow = usePage(() => createArcadeGameFlow(game, runtime))
  const model = createModel(flow, runtime)

  const guard = usePracticeExitGuard({
    enabled: () => model.isPlaying() && !runtime.state.settingsOpen,
    active: () => runtime.state.visible,
    nativeBackEnabled: () => !runtime.state.settingsOpen,
    intercept: () => { runtime.state.exit = true },
    continue: () => { runtime.state.exit = false },
    exit: flow.exit,
  })
  usePageShare(flow.share)
  useLoadingWatch(() => ({
    active: !runtime.paused.value,
    busy: flow.state.loading || (flow.state.saving && !flow.state.ending),
    title: flow.state.saving ? '生成报告中...' : '加载题库中',
    // Whoever doesn't want to wait may leave: the game arrives all the same.
    mask: false,
  }))

  return {
    runtime,
    flow,
    model,
    /** The page's own back button. */
    back(): void {
      if (runtime.state.settingsOpen) runtime.close()
      else if (!guard.requestLeave()) flow.exit()
    },
    /** For the button that begins a new game: it lies where a finger may slip. */
    restart(start: () => void): void {
      const begin = () => {
        runtime.state.exit = false
        start()
      }
      if (!guard.requestLeave(begin, '重新开始')) start()
    },
  }
}
