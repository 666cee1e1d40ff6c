import { expect, test } from 'vitest';
import { describeError } from './describeError.ts';
import { TEAM_ACCESS_DENIED_TEXT } from './errorCodes.ts';

const NETWORK = 'Соединение прервалось. Проверьте результат в приложении перед повтором операции.';

test.each<[unknown, string]>([
  ['', 'Не получилось выполнить действие. Попробуйте ещё раз'],
  [undefined, 'Не получилось выполнить действие. Попробуйте ещё раз'],
  [new TypeError('Failed to fetch'), NETWORK],
  ['timeout, then duplicate key', NETWORK],
  [
    { message: 'duplicate key value violates unique constraint' },
    'Запись изменилась в другой сессии. Обновить данные?',
  ],
  ['new row violates row-level security policy for table "tasks"', 'У вас нет доступа к этому действию.'],
  ['Недостаточно прав в этой команде', TEAM_ACCESS_DENIED_TEXT],
  [new Error('JWT expired'), 'Сессия истекла — войдите снова'],
  ['Payload too large', 'Файл слишком большой'],
  ['Нужно указать количество', 'Нужно указать количество'],
  [
    'Ключ на этом устройстве не подошёл. Войдите паролем ещё раз.',
    'Ключ на этом устройстве не подошёл. Войдите паролем ещё раз.',
  ],
  ['Не удалось сохранить очередь на устройстве', 'Не удалось сохранить очередь на устройстве'],
  [new DOMException('Could not start audio source', 'NotReadableError'), 'Не найден микрофон или камера.'],
])('%s reads «%s»', (failure, text) => expect(describeError(failure)).toBe(text));
