/** What a shared card says and shows, as the service would like it today. Pages have words of their own to fall back on. */
export interface ShareDetail { content?: string, image_url?: string }
