export const EN_ASSISTANT: Record<string, string> = {};
