/*
 * Shares one lookup of words over the app's common client.
 */
import { api } from '@/core/services'
import { WordsApi } from './wordsApi'

export const wordsApi = new WordsApi(api)
