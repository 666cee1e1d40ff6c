/**
 * Supplies the English wording for dialogs, loading notices, workspace kinds and sound names,
 * keyed by the Russian text itself. A key must equal the text passed to `tx` to the letter,
 * punctuation included: 'Загрузка...' is not found when the caller writes a single ellipsis
 * character, and the Russian is then shown. The dictionary spreads this table after four others
 * and before the rest, so a key repeated in a later table takes its value from there.
 */
export const EN_UI: Record<string, string> = {
  // Dialogs and notices
  Закрыть: 'Close',
  Подтвердить: 'Confirm',
  Отмена: 'Cancel',
  'Закрыть уведомление': 'Close notification',

  // Controls and texts
  'Описание отсутствует': 'No description',
  'Показать полностью': 'Show all',
  Свернуть: 'Collapse',
  'Загрузка...': 'Loading...',
  'Открываю задачи и склад...': 'Opening tasks and stock...',
  'Подключаю пространство...': 'Connecting the workspace...',
  'Сверяю остатки...': 'Checking stock...',
  'Почти готово...': 'Almost ready...',
  'Очистить поиск': 'Clear search',
  'В сети': 'Online',
  Сохранить: 'Save',

  // Workspaces
  Личное: 'Personal',
  Семья: 'Family',
  Команда: 'Team',
  Пространство: 'Workspace',
  'Пространство карточки': 'Card workspace',

  // Sounds
  'Сообщение отправлено': 'Message sent',
  'Новое сообщение': 'New message',
  Уведомление: 'Notification',
  'Ответ Dudov': 'Reply from Dudov',
  Создание: 'Creation',
  Сохранение: 'Saving',
  'Завершение задачи': 'Task completed',
  Удаление: 'Deletion',
  Ошибка: 'Error',
  'Требуется внимание': 'Needs attention',
  'Переключение вкладки': 'Tab change',
  'Файл загружен': 'File uploaded',
  'Начало записи': 'Recording started',
  'Запись завершена': 'Recording finished',
  'Соединение установлено': 'Connected',
  'Звонок завершён': 'Call ended',
  'Duroz обрабатывает запрос': 'Duroz is working',
  'Входящий звонок': 'Incoming call',
  'Ожидание ответа': 'Waiting for an answer',
};
