import { defineStore } from 'pinia'
import type { Textbook } from './textbook'

/** Hands a textbook that was chosen on some page to the home page. */
export const useBookStore = defineStore('book', {
  state: () => ({ selected: null as Textbook | null }),
  actions: {
    select(book: Textbook) {
      this.selected = { ...book }
    },
  },
})
