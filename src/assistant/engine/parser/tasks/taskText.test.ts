/*
 * Pins how the text of an order is split into a title, a priority and the person it is meant for.
 * The functions are called directly on strings, without a clock or a conversation, so each row
 * stands alone. Many rows come in near pairs, where a small change of wording decides whether
 * words are dropped or kept.
 */
import { expect, test } from 'vitest';
import { asPersonName, extractAssigneeName, nameAfterTaskVerb } from './personName.ts';
import { cleanTaskTitle, priorityFromText, stripTaskTail, taskTitleFromText } from './taskText.ts';

// A time goes only when it reads as the deadline: «на завтра в 10» vanishes whole, but «в 10
// домов» stays because the number counts houses. Likewise «от 5 декабря» and «на 31 декабря»
// belong to the subject. The assignee is cut from the start only if a break follows the name, as
// the colon does in «Семёну: помыть пол».
test.each([
  ['купить цемент на завтра, приоритет высокий', undefined, 'Купить цемент'],
  ['высокий приоритет помыть окна', undefined, 'Помыть окна'],
  ['помыть окна с низким приоритетом', undefined, 'Помыть окна'],
  ['приоритет: критический, сменить замок', undefined, 'Сменить замок'],
  ['Семёну: помыть пол', 'Семёну', 'Помыть пол'],
  ['сделать до вечера отчёт по складу', undefined, 'Сделать отчёт по складу'],
  ['проверить кабель, срок 3 дня', undefined, 'Проверить кабель'],
  ['сдать акт до 10 января.', undefined, 'Сдать акт'],
  ['купить хлеб на завтра в 10', undefined, 'Купить хлеб'],
  ['на завтра к 6 вечера: купить хлеб', undefined, 'Купить хлеб'],
  ['на сегодня в 15:30 позвонить в банк', undefined, 'Позвонить в банк'],
  ['сдать акт до 10 января в 9 часов', undefined, 'Сдать акт'],
  ['разнести газеты на завтра в 10 домов', undefined, 'Разнести газеты в 10 домов'],
  ['завтра в десять позвонить Семёну', undefined, 'Позвонить Семёну'],
  ['встретить курьера в пятницу в 10:00 у ворот', undefined, 'Встретить курьера у ворот'],
  ['завтра свериться с банком в полпятого', undefined, 'Свериться с банком'],
  ['завтра отправить договор от 5 декабря', undefined, 'Отправить договор от 5 декабря'],
  ['сверить остатки на 31 декабря', undefined, 'Сверить остатки на 31 декабря'],
  ['передать Оле, что завтра собрание', undefined, 'Передать Оле, что завтра собрание'],
  ['узнать сколько стоит доставка', undefined, 'Узнать сколько стоит доставка'],
  ['проверить кабель. Сколько его на складе?', undefined, 'Проверить кабель'],
  ['позвонить Марине и скажи, что стулья приехали', undefined, 'Позвонить Марине и скажи, что стулья приехали'],
  ['', undefined, ''],
])('the title of «%s»', (text, assignee, title) => expect(cleanTaskTitle(text, assignee)).toBe(title));

// Unlike `cleanTaskTitle`, these leave the first letter small. «и скажи когда» is cut as a
// question to the assistant, whereas «и скажи, что …» in the table above stays as a message to
// somebody.
test('titles of tasks that are only described', () => {
  expect(taskTitleFromText('Duroz, надо купить воду')).toBe('купить воду');
  expect(taskTitleFromText('надо ')).toBe('надо');
  expect(taskTitleFromText('...')).toBe('Новая задача');
  expect(stripTaskTail('помыть пол и скажи когда')).toBe('помыть пол');
  expect(priorityFromText('приоритет ВЫСОКИЙ')).toBe('high');
});

// A capital letter alone is not enough: «По складу» and «Создай Отчёт» are turned down. An
// accepted name comes back unchanged.
test.each([
  ['Анна Орлова', true],
  ['анна орлова', false],
  ['По складу', false],
  ['Создай Отчёт', false],
])('«%s» reads as a name: %s', (text, isName) => expect(asPersonName(text)).toBe(isName ? text : undefined));

// The second column lists the known people, which lets the lowercase «семёнову» match «Пётр
// Семёнов». Names are returned in the case they were spoken in, not in the listed form.
test.each([
  ['создай задачу Семёну купить молоко', [], 'Семёну'],
  ['поставь Анне Орловой задачу проверить склад', [], 'Анне Орловой'],
  ['создай задачу купить молоко', [], null],
  ['создай задачу Купить молоко', [], null],
  ['создай задачу Ремонт крыши', [], null],
  ['создай задачу Закупку материалов', [], null],
  ['создай задачу семёнову помыть пол', ['Пётр Семёнов'], 'семёнову'],
  ['создай задачу, исполнитель: Иван Петров', [], 'Иван Петров'],
  ['создай задачу для Семёна: помыть пол', [], 'Семёна'],
])('«%s» is meant for %j %s', (text, people, name) => expect(extractAssigneeName(text, people)).toBe(name));

// No name gives undefined here, but null from `extractAssigneeName`.
test('the person after a verb', () => {
  expect(nameAfterTaskVerb('позвони Семёну завтра')).toBe('Семёну');
  expect(nameAfterTaskVerb('купи молоко')).toBeUndefined();
});
