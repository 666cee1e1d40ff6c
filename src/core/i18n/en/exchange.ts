export const EN_EXCHANGE: Record<string, string> = {};
