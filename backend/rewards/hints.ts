/** A hint in the typo hunt: bought and used at once, and never among the gifts. */
export const typoHint = { id: 101, name: '错别字提示', vip_point_num: 10 }
