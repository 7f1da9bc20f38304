/*
 * Creates the mistake book client that importing modules share.
 */
import { api } from '@/core/services'
import { MistakeBookClient } from './mistakeBookClient'

export const mistakeBook = new MistakeBookClient(api)
