/**
 * The two groups of books that the loader checks and the shelf shows.
 */
export interface ExtraBook { book_id: number, name: string, _id?: string }

export interface ExtraBookList { must_read: ExtraBook[], classical: ExtraBook[] }
