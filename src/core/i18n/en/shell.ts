/**
 * Holds no texts, so spreading it leaves the English dictionary unchanged.
 */
export const EN_SHELL: Record<string, string> = {};
