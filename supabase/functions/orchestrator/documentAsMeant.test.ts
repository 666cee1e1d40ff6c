/*
 * Checks two decisions about files that the model proposes: whether the text is still to be
 * written, and whether the person only reports that the work is done. The rows pair a request with
 * what the model made of it, and they need no database or model.
 */
import { expect, test } from 'vitest';
import { filesAsEnds, lacksText } from './documentAsMeant.ts';
import type { TaskRow } from './records.ts';

test.each([
  ['Табличка: «Осторожно, пчёлы»', 'Осторожно, пчёлы', false],
  ['Распечатай листок с надписью закрыто на обед', 'Закрыто на обед', false],
  ['Сделай письмо поставщику', 'Письмо поставщику', true],
  ['Сделай табличку учёта масла', 'Учёт масла', true],
  ['Памятка с текстом про собаку', 'Про собаку', true],
  ['Письмо поставщику: привезли не те доски', 'Письмо поставщику', true],
  ['Сделай письмо поставщику', '<p>[Текст письма]</p>', true],
  ['Напиши письмо на мельницу', '<p>Здравствуйте!</p><p>[Текст письма]</p><p>Анна Крылова</p>', true],
  ['Напиши на мельницу: ждём муку', '<p>Здравствуйте! Ждём муку.</p><p>[Ваше имя]</p>', false],
])('whether «%s» is still to be written as «%s»', (asked, content, lacks) => {
  // Plain content serves as its own title, which exercises the rule about a repeated title. From
  // the first tag on, markup is replaced by «Письмо», so those rows depend on the placeholders in
  // the content.
  const payload = { title: content.replace(/<.*/, 'Письмо'), content };
  expect(lacksText({ type: 'GENERATE_DOCUMENT', payload }, asked)).toBe(lacks);
});

test.each([
  ['письмо в мэрию написали', [['UPDATE_TASK_DRAFT', 'letter']]],
  ['напиши письмо в мэрию', [['GENERATE_DOCUMENT', undefined]]],
])('whoever tells that a letter is written wants no other one: «%s»', (said, meant) => {
  const file = {
    type: 'GENERATE_DOCUMENT',
    payload: { title: 'Письмо в мэрию', content: '<p>Просим вывезти мусор.</p>' },
  };
  // The open task shares its words with both requests, so only the wording of the request decides
  // between closing it and writing the letter.
  const tasks = [{ id: 'letter', title: 'Написать письмо в мэрию', status: 'todo' }] as TaskRow[];
  const { actions } = filesAsEnds([file], said, tasks);
  expect(actions.map(({ type, payload }) => [type, payload.id])).toEqual(meant);
});
