/**
 * Pairs Russian messages with their English wording, with the Russian text itself as the key. A
 * changed letter, stop or dash in a key therefore makes another key, and a lookup by the old text
 * gives undefined, though the type promises a string. Names in braces, such as {status} and
 * {text}, are the same on both sides and must stay so, since they mark where values go.
 */
export const EN_ASSISTANT: Record<string, string> = {
  'Модель не ответила. Повтори ещё раз.': 'The model did not answer. Please try again.',
  'Не удалось подготовить действие. Данные не изменены.': 'The action could not be prepared. Nothing was changed.',

  // The assistant's service
  'Требуется авторизация': 'Please sign in',
  'Войдите в исходный аккаунт, чтобы получить ответ.': 'Sign in to the account that asked to get the answer.',
  'Duroz не ответила вовремя. Попробуйте ещё раз.': 'Doroz did not answer in time. Please try again.',
  'Сервис временно недоступен ({status}).': 'The service is temporarily unavailable ({status}).',
  'Сервер вернул ошибку ({status}): {text}': 'The server returned an error ({status}): {text}',
};
