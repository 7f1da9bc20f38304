/** Something for pupils or their parents, and where to get it. */
export interface WelfareTask {
  _id?: string
  image?: string
  title?: string
  desc?: string
  action_text?: string
  /** A page of the app, or a web address. */
  target_url_yw?: string
}
