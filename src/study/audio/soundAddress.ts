import { urlBases } from '@/core/config/settings'

const isWhole = (address: string) => /^(?:https?:|wxfile:|\/\/)/.test(address)

/** Records name a sound by its whole address, or by its key in our storage. */
export const soundAddress = (address = ''): string => !address || isWhole(address) ? address : `${urlBases.cos}/${address.replace(/^\//, '')}`
