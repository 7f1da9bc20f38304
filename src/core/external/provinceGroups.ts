/**
 * Supplies the pairs from which study group links are made and recognised. The resolver takes the
 * first pair whose province text occurs in the province the server names, so an earlier row wins
 * if two fit. The link check accepts the codes of these pairs and the common one. A table set for
 * the build replaces the local one entirely and is parsed on import, so malformed JSON stops the
 * module from loading.
 */
type ProvinceGroup = readonly [province: string, code: string]

/**
 * The beginning of a name suffices: '内蒙古自治区' contains '内蒙'. A code taken out of this table is also
 * no longer recognised in existing links.
 */
const localGroups: readonly ProvinceGroup[] = [
  ['浙江', '7413f2da0330557e39cb314cb855e55a'],
  ['上海', '311c2ed2317244efa4cfb8a3ebe2764d'],
  ['黑龙', 'c38343831adedb4bf73fe186ac1144c7'],
  ['山西', '89a266d727dc4cb6db15adef808566bb'],
  ['吉林', '1793012df5b47215bb9ff6588fb3d78e'],
  ['辽宁', '00789fa71f71ccccfa6d4bd1d2c7da55'],
  ['内蒙', 'e4c0ec9cce169cc67ffa916bb93926f5'],
  ['江苏', '9dc4155f4f490f560d8a0302fbd2efbb'],
  ['河北', 'e6615b2af0edee3fe462262ce44f6b15'],
  ['新疆', '764ba3c29c1fb70ad98ac9c547c0e848'],
  ['重庆', 'a0c50a8d00abd25e552afb1c84fbec50'],
  ['青海', '6df840892aea7019675dc555de1855c2'],
  ['甘肃', 'e11f914f31e4572e30b9e9c03a6d7d92'],
  ['贵州', 'e8784e9ca83b24d7446c26fc2c434723'],
  ['陕西', 'bcf0d407313e240b398d3c0b3446e36f'],
  ['云南', 'b601c5272e200698bfddb19f408093aa'],
  ['西藏', '9eeecaa6a908278d0e8301556247328a'],
  ['宁夏', 'ef2593085da703ca9cde5dc1ccc8601b'],
  ['四川', '6eb60a13c33b9cdf7b1a032edb351ba7'],
  ['海南', 'a2b6e69ac2ce20e7178c4159c6fffbde'],
  ['安徽', 'b5a818e05bf7237fddb308c0c57ee4b7'],
  ['广东', '0102763e2de9166e49ad860c8db8ff7a'],
  ['湖南', 'ac35c76594de16926cbbd82c3de8304b'],
  ['江西', '1c6fca47ddf04ad608b6650aff543587'],
  ['湖北', 'd275c2069c5205bc65032093cf43c5fc'],
  ['河南', '7145d282b54ff85d88517ce10e39c83a'],
  ['山东', '7eabc82b25012a85757ba28893811480'],
  ['广西', '00fb8addfec5b3bb90782024c5d6b0c1'],
  ['福建', 'fc08029a192cc76b015dafb12e191af7'],
  ['天津', '71fec9938db02b2b930991df749807bd'],
  ['北京', 'fbaa5b08f6d4ae2ee656891a19db6d59'],
]

/** The study group of each province: how its name begins, and the code of the group. A build names its own as JSON. */
export const provinceGroups: readonly ProvinceGroup[] = import.meta.env.VITE_PROVINCE_GROUPS ? JSON.parse(import.meta.env.VITE_PROVINCE_GROUPS) : localGroups

/** For everybody else. */
export const commonGroup = import.meta.env.VITE_COMMON_GROUP || 'b173df1ae06e012fdfd2f1f43febe6ff'
