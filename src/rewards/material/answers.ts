export interface MaterialActivityDetail {
  /** The text to post. */
  intro: string
  image_urls: string[]
}
