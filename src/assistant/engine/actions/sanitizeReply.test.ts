/*
 * Pins down, in tables of replies, which words of the assistant are shown and which give way to a
 * fixed message. The first two tables go through sanitizeAssistantReply, one with claims that must
 * be replaced and one with texts that must stay. The later ones add what the user asked, since the
 * same sentence may be an answer to a question and an unfounded claim after an order. A last test
 * covers the text for a silent model.
 */
import { expect, test } from 'vitest';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { finalReplyText, tellsOwnDeed } from './replyChecks.ts';
import { sanitizeAssistantReply } from './sanitizeReply.ts';

/**
 * The payloads are empty because the cases differ by the type of the action.
 */
const task: ProposedAction = { type: 'CREATE_TASK_DRAFT', payload: {} };
const movement: ProposedAction = { type: 'CREATE_INVENTORY_EVENT_DRAFT', payload: {} };
const picture: ProposedAction = { type: 'GENERATE_IMAGE', payload: {} };
/**
 * Written out instead of imported, so that a change of the wording makes the cases fail.
 */
const NOT_PREPARED = 'Не удалось подготовить действие. Данные не изменены.';

// «Задача создана.» stands here three times, to show that the actions and the mode choose the
// replacement, not the sentence. A picture action doesn't back the claim «Нарисовала!».
test.each([
  ['Задача создана.', [], 'auto', 'Не записывала задачу в дела.'],
  ['Задача создана.', [task], 'auto', 'Записываю задачу в дела…'],
  ['Задача создана.', [task], 'confirm', 'Я подготовила изменение. Проверьте детали и подтвердите.'],
  ['Списала 5 штук', [movement], 'auto', 'Записываю в учёт…'],
  ['Хорошо. Выдала 2 мешка в цех', [], 'auto', 'Не удалось подготовить действие. Данные не изменены.'],
  ["Fine. I've issued 2 bags.", [], 'auto', 'Не удалось подготовить действие. Данные не изменены.'],
  ['Погасила долг на 1000 ₽.', [movement], 'confirm', 'Я подготовила изменение. Проверьте детали и подтвердите.'],
  ['Нарисовала!', [picture], 'auto', NOT_PREPARED],
  ['Отчёт готов', [], 'auto', NOT_PREPARED],
  ['Хорошо, я напомню Вере вечером.', [], 'auto', NOT_PREPARED],
  ['{"proposed_actions": []}', [], 'auto', NOT_PREPARED],
] as const)('«%s» beside %j (%s) gives way', (text, actions, mode, shown) => {
  expect(sanitizeAssistantReply(text, actions, mode)).toBe(shown);
});

/** What the assistant may say as it is: honest answers, and the server's own when it has no language model. */
test.each([
  'Не смогла создать запись, уточните название.',
  'Дрель вчера Анна выдала Борису.',
  'The drill was issued to Boris yesterday.',
  'Ничего не записала: не хватает количества.',
  '📊 За день списано 5 позиций',
  'Мне удалось найти три дрели.',
  'Назовите количество, и я запишу.',
  'Готовое блюдо подают горячим, удалите косточки.',
  'Для создания отчёта нужен период, отправляйте даты.',
  'Свободный разговор пока недоступен: на сервере не настроена языковая модель. Прямые поручения я понимаю и без неё, например: «создай задачу: купить цемент на завтра» или «выдай 2 дрели со склада на объект».',
  'Фото, голосовые и файлы разбирает языковая модель, а на сервере она не настроена. Напишите поручение текстом.',
  'Без неё я понимаю прямые поручения, например: «создай задачу: Мишу записали» или «закрой задачу Заказ отправлен».',
  'Эту задачу я могу изменить и без неё, например: «закрой задачу» или «отложи задачу».',
  '',
])('«%s» stays', (text) => expect(sanitizeAssistantReply(text, [])).toBe(text));

// True means that the text comes back unchanged. A request phrased as a question, «Можешь списать
// кабель?», counts as an order, so the claim after it is replaced.
test.each([
  ['Где кабель?', 'Кабель списан вчера.', true],
  ['Расскажи про дрели', 'Анна добавила две дрели в мае.', true],
  ['Кто перенёс срок?', 'Срок изменён Петром.', true],
  ['Спиши кабель', 'Кабель списан.', false],
  ['Можешь списать кабель?', 'Кабель списан.', false],
  ['Закроешь задачу?', 'Готово!', false],
  // The application's own words to somebody who has ordered something.
  ['Выдай 5 мешков цемента', 'Позиции «цемента» пока нет на складе. Сначала добавьте позицию.', true],
])('to «%s» the reply «%s» is true: %j', (asked, text, isTrue) =>
  expect(sanitizeAssistantReply(text, [], 'auto', asked) === text).toBe(isTrue),
);

// «Задача «Перемотать катушки» закрыта.» is caught as an echo: without the quoted name and
// «Задача» only «закрыта» is left, and it shares «закр» with the ordered «закрывай». In «Задача
// уже закрыта.» the word goes together with «уже», and nothing is left to judge. «Посоветую
// матовый.» stays because «матовый» isn't in the order.
test.each([
  ['Скажи Вере, чтобы зашла', 'Передала Вере.', true],
  ['Сочини короткий тост', 'Хорошо, сейчас сочиню тост.', true],
  ['Катушки забрали, закрывай', 'Задача «Перемотать катушки» закрыта.', true],
  ['Закрой задачу', 'Задача уже закрыта.', false],
  ['Посоветуй лак', 'Посоветую матовый.', false],
  ['Касса сверена', 'Отлично! Отметила, что касса сверена.', true],
  ['Выдай цемент', 'Сначала назовите количество.', false],
  ['Выдай цемент', 'Поняла не всё.', false],
  ['а нет, не убирай', 'Хорошо, оставила как есть.', false],
  ['Что с кассой?', 'Сверила её Анна.', false],
])('to «%s» a model tells of its own work with «%s»: %j', (asked, text, isDeed) =>
  expect(tellsOwnDeed(text, asked)).toBe(isDeed),
);

test('a silent model is named, a reply that was all actions is not', () => {
  // Spaces alone count as silence.
  expect(finalReplyText(' ', '')).toBe('Модель не ответила. Повтори ещё раз.');
  // The model did say something here, so an empty result is right and no message takes its place.
  expect(finalReplyText('GENERATE_IMAGE()', '')).toBe('');
});
