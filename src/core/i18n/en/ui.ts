export const EN_UI: Record<string, string> = {};
