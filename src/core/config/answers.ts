/**
 * Names two optional members of the remote configuration; others stay unknown.
 */
export interface AppConfig { grade?: number | string, term?: number | string, [member: string]: unknown }
