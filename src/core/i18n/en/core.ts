export const EN_CORE: Record<string, string> = {};
