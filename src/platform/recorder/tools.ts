import { fetchOwnFile, shareFiles } from '../parts'

const keep = shareFiles(async (address: string) => URL.createObjectURL(await fetchOwnFile(address, file => file.blob())))

/**
 * Gives a file that recording needs an address in memory. Whoever begins to read in a dead spot gets the score later, but what
 * records has to be there, and a private window remembers no file by itself.
 */
export const keepTool = async (address: string): Promise<string> =>
  // While the app is being developed, its workers still fetch others.
  import.meta.env.DEV ? address : keep(address)
