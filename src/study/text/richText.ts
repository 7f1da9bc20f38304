const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', '\'': '&#39;' }

/** For every text that becomes part of markup. */
export const escapeRichText = (text: unknown): string => String(text ?? '').replace(/[&<>"']/g, sign => ENTITIES[sign]!)
