const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };

/** Text made safe for a place in an HTML page, also inside a double-quoted attribute. */
export const escapeHtml = (text: unknown): string => String(text ?? '').replace(/[&<>"]/g, (sign) => ENTITIES[sign]);
