/** What the service answers when it has no language model and the parser has found no order. */
export const WITHOUT_MODEL = {
  talk: 'Свободный разговор пока недоступен: на сервере не настроена языковая модель.',
  /** Orders from the workspace's own records follow it. */
  chat: 'Свободный разговор пока недоступен: на сервере не настроена языковая модель. Без неё я понимаю прямые поручения и вопросы, например:',
  card: 'Свободный разговор пока недоступен: на сервере не настроена языковая модель. Эту задачу я могу изменить и без неё, например: «закрой задачу» или «отложи задачу».',
  files:
    'Фото, голосовые и файлы разбирает языковая модель, а на сервере она не настроена. Напишите поручение текстом.',
};

/** Which of these a reply is, or begins with. */
export const saidWithoutModel = (reply: string): string | undefined =>
  Object.values(WITHOUT_MODEL).findLast(
    (text) => reply.startsWith(text) && (text !== WITHOUT_MODEL.talk || reply === text),
  );

/** What it answers to whoever has asked the language model very often. */
export const MODEL_LIMIT =
  'Вы очень много говорили со мной за последнее время. Продолжим через час или завтра, а прямые поручения я выполню и сейчас, например: «создай задачу: купить цемент на завтра».';

export const TEXT_TOO_LONG = 'Текст слишком длинный для языковой модели. Пришлите его частями.';
