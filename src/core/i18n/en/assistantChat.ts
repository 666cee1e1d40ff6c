/**
 * Maps the chat's Russian texts, from file size units to card and error messages, to English; a
 * changed key no longer matches its text.
 */
export const EN_ASSISTANT_CHAT: Record<string, string> = {
  Б: 'B',
  КБ: 'KB',
  МБ: 'MB',
  'Не получилось разобрать фото. Отправьте снимок ещё раз.': 'The photo could not be read. Please send it again.',
  'Не удалось загрузить чат': 'The chat could not be loaded',
  'Не нашла сообщение, чтобы прикрепить файл': 'I found no message to attach the file to',
  'записываю…': 'saving…',
  'Открываю…': 'Opening…',
  'Открыть карточку': 'Open the card',
};
