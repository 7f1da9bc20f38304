import { shareService } from '@/core/share/instances'

/** Offers a finished poster to a chat, as long as whoever asked still wants it. */
export async function sharePosterImage(path: string, isCurrent: () => boolean): Promise<void> {
  if (path && isCurrent()) await shareService.openImage(path, isCurrent)
}
