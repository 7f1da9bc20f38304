/*
 * Lets a part fail twice and checks that each `online` event starts another try.
 */
import { expect, it, vi } from 'vitest'
import { fetchQuietly } from './fetchedLater'

it('fetches a part again once the network is back, however often it failed', async () => {
  const fetchPart = vi.fn(async () => 'part')
  fetchPart.mockRejectedValueOnce(new TypeError('Failed to fetch')).mockRejectedValueOnce(new TypeError('Failed to fetch'))
  const part = fetchQuietly(fetchPart)
  for (const attempts of [1, 2]) {
    await vi.waitFor(() => expect(fetchPart).toHaveBeenCalledTimes(attempts))
    // The failure must reach the `catch` first, which starts listening; an earlier event would go
    // unheard.
    await Promise.resolve()
    dispatchEvent(new Event('online'))
  }
  await expect(part).resolves.toBe('part')
})
