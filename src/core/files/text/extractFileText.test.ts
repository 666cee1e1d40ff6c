import { expect, test } from 'vitest';
import { extractFileText } from './extractFileText.ts';

test.each([
  ['смета.csv', '', 'Кабель;5', 'Кабель;5'],
  ['письмо', 'text/plain', 'Привет\0', 'Привет'],
  ['фото.png', 'image/png', 'bytes', ''],
  ['constructor', '', 'bytes', ''],
  ['битый.docx', '', 'no archive', ''],
  ['длинный.txt', '', `${'я'.repeat(15_999)}👍`, 'я'.repeat(15_999)],
])('%s', async (name, type, content, text) =>
  expect(await extractFileText(new File([content], name, { type }))).toBe(text),
);
