/** Names our own people. */
export interface InsiderConfig { insider_unionid_list: { value: string | number }[] }
