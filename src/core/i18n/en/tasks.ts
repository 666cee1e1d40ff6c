/** The list of tasks, what is done from it, and the today screen. */
const LIST: Record<string, string> = {
  'Вам: принять или отказаться': 'Your turn: accept or decline',
  'Ваш результат сохранён.': 'Your result is saved.',
  'Причина сохранена.': 'The reason is saved.',
  'Все отчитались. Завершите запись ресурсов.': 'Everyone has reported. Finish recording the resources.',
  'Все отчитались. Завершаем задачу.': 'Everyone has reported. Finishing the task.',
  '«Завершить» сохранит ваш результат выполнения задачи.': '“Finish” saves your result on this task.',
  'Вас назначили · {kind}': 'You were assigned · {kind}',
  'Примите, чтобы писать решение и говорить с Dudedu': 'Accept to write a solution and talk to Dudedu',
  'Объект/адрес:': 'Site/address:',
  'Клиент/контакт:': 'Client/contact:',
  назначен: 'assigned',
  Принять: 'Accept',
  Отказаться: 'Decline',
  'Сначала новые': 'Newest first',
  'Сначала старые': 'Oldest first',
  'По сроку': 'By due date',
  Срочный: 'Urgent',
};

/** The open task and the form of a new one. */
const CARD: Record<string, string> = {};

export const EN_TASKS: Record<string, string> = { ...LIST, ...CARD };
