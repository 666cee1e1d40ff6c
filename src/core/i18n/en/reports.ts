/**
 * Adds no entries to the English dictionary that spreads it in.
 */
export const EN_REPORTS: Record<string, string> = {};
