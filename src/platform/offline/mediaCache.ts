/** Name of the cache with pictures and sounds that were seen or heard. */
export const MEDIA_CACHE = 'media'
