import type { ApiClient } from '@/core/api/client'
import { api } from '@/core/services'
import type { GameReportDetail, GameType } from './gameReport'

/** Asks for stored games. */
class GameReportApi {
  constructor(private client: Pick<ApiClient, 'request'> = api) {}

  async report(id: number | string): Promise<GameReportDetail> {
    return (await this.client.request('/api/product/yw/game/report/query', { id })).data
  }

  /** The lessons of a book that the pupil has finished in a game. */
  async completed(book_id: number | string, game_type: GameType): Promise<(number | string)[]> {
    const { data } = await this.client.request('/api/product/yw/game/checked/article/list', { book_id, game_type })
    return data?.list ?? []
  }
}

export const gameReportApi = new GameReportApi()
