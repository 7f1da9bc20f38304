/** What a channel switches on or off. A flag is on when it reads as the number 1. */
export interface ChannelConfig {
  /** Shown by the home page in place of the product's own name. */
  product_title?: string
  need_homework_entry?: number | string
  need_qrcode_customer?: number | string
  need_about_entry?: number | string
  need_cooperation_entry?: number | string
  need_mirel_discount_entry?: number | string
}

/** The distributor through whom a pupil came. Most pupils have none. */
export interface DistributorAssociation {
  id?: number | string
  channel?: string
  channel_group?: string
  channel_config?: ChannelConfig | null
  fid?: string
  /** The pupil's own page names the distributor. */
  is_show_id?: number | string | boolean
}
