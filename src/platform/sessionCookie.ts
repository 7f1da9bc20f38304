const NAME = 'voxbell_session'

/**
 * The session's token as the server gave it to the browser. Safari forgets what a site has stored after seven days without
 * a visit, but not such a cookie. The page can read it, and so end it without a network.
 */
export const sessionCookie = {
  read: (): string => new RegExp(`(?:^|; )${NAME}=([^;]+)`).exec(document.cookie)?.[1] ?? '',
  drop(): void {
    document.cookie = `${NAME}=; path=/; max-age=0`
  },
}
