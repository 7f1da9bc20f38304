import { fetchOwnFile } from '../parts'

const kept = new Map<string, Promise<string>>()

/**
 * Gives a file that recording needs an address in memory. Whoever begins to read in a dead spot gets the score later, but what
 * records has to be there, and a private window remembers no file by itself.
 */
export function keepTool(address: string): Promise<string> {
  // While the app is being developed, its workers still fetch others.
  if (import.meta.env.DEV) return Promise.resolve(address)
  const known = kept.get(address)
  if (known) return known
  const coming = fetchTool(address)
  kept.set(address, coming)
  coming.catch(() => kept.delete(address))
  return coming
}

const fetchTool = async (address: string): Promise<string> => URL.createObjectURL(await (await fetchOwnFile(address)).blob())
