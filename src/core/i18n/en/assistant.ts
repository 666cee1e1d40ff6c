export const EN_ASSISTANT: Record<string, string> = {
  'Модель не ответила. Повтори ещё раз.': 'The model did not answer. Please try again.',
  'Не удалось подготовить действие. Данные не изменены.': 'The action could not be prepared. Nothing was changed.',
};
