export const EN_TASKS: Record<string, string> = {};
