import { expect, test } from 'vitest';
import { lacksText } from './documentAsMeant.ts';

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
  const payload = { title: content.replace(/<.*/, 'Письмо'), content };
  expect(lacksText({ type: 'GENERATE_DOCUMENT', payload }, asked)).toBe(lacks);
});
