/*
 * Wires the listening controller to the app's services, player and clock, and gives the view the
 * calls that follow the page's life. Requests and reports go in as functions, which the
 * controller's parts call when they need them. While `video` holds a film, a reading that starts
 * pauses it through that ref.
 */
import { shallowRef } from 'vue'
import { learningService } from '@/core/learning'
import { pointsService } from '@/core/points'
import { reporter } from '@/core/services'
import { expectedUser } from '@/core/session/currentUser'
import { backgroundAudio } from '@/study/audio'
import { articleService } from '@/study/lessons'
import { outbox, planCompletion } from '@/study/outbox'
import { ListeningController } from './controller'

const PAGE = '/pkgReading/pages/newDetail/index'

/** The page on which a pupil listens to a text. */
export function createListenPage() {
  const video = shallowRef<{ pause(): void } | null>(null)
  // Turns true at the first `show` and stays so while the page is hidden; `prepare` leaves it
  // false.
  let isStarted = false

  const controller = new ListeningController({
    service: articleService,
    book: id => learningService.book(id),
    player: backgroundAudio,
    user: expectedUser,
    completeTask: () => pointsService.completeTask({ taskSlug: 'yw_listen_book', deliver: (path, body) => outbox.send(path, body) }),
    vacation: task => planCompletion.complete(task),
    // Listening time and the gap between two records are differences of this clock, so setting the
    // system time must not shift it.
    now: () => performance.now(),
    pauseVideo: () => video.value?.pause(),
    report: (error, { title, audio }) => void reporter.report({
      userid: expectedUser()?.userid, error, page: PAGE, scene: 'audio', data: { chapter_name: title, audio, info: 'bgAudioManager.onError' },
    }),
  })

  return {
    state: controller.state,
    controller,
    /** The lesson's film, while it is on the page. */
    video,

    load: (query: Record<string, string>) => controller.load(query),
    prepare: () => controller.prepare(),
    show(): Promise<void> {
      isStarted = true
      return controller.show()
    },
    hide: () => controller.hide(),
    dispose: () => controller.dispose(),
    identityChanged(): void {
      // While the app starts, the expected pupil becomes known: nothing changes.
      if (isStarted) controller.identityChanged()
    },

    // A reading without a book has `bookId` 0, which goes out as an empty string; `load` turns
    // that back into 0.
    share() {
      controller.pause()
      const { id, bookId, group, entrance } = controller.state
      return {
        title: `我在听《${controller.text.article?.title ?? ''}》名师朗读，六档语速，定时播放`,
        path: PAGE,
        params: { id, book_id: bookId || '', group, entrance },
      }
    },
  }
}
