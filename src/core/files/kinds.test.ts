/*
 * Checks that a file's kind is found from its name or its MIME type when the other says nothing
 * useful.
 */
import { expect, test } from 'vitest';
import { attachmentKindLabel, fileExtensionOf, isImageFile, isLegacyOfficeOrHtmlFile, isPdfFile } from './kinds.ts';

// `extensions` has ten letters, more than the eight allowed, so the type decides there.
test.each([
  ['Отчёт.PDF', '', 'pdf'],
  ['scan', 'application/pdf', 'pdf'],
  ['notes.extensions', 'text/plain', 'txt'],
  ['архив.tar.gz', '', 'gz'],
  ['смета', 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet', 'xlsx'],
])('%s (%s) is read as %s', (name, type, extension) => expect(fileExtensionOf(name, type)).toBe(extension));

test('files are known by their name or by their type', () => {
  expect(isPdfFile({ name: 'Отчёт.PDF' })).toBe(true);
  expect(isImageFile({ name: 'фото.jpeg', type: 'application/octet-stream' })).toBe(true);
  expect(isLegacyOfficeOrHtmlFile({ name: 'акт.HTM' })).toBe(true);
  expect(attachmentKindLabel('', 'смета.xlsx')).toBe('Таблица');
  // No label fits, so a short extension stands in, in capitals.
  expect(attachmentKindLabel('', 'чертёж.dwg')).toBe('DWG');
  expect(attachmentKindLabel('', 'без имени')).toBe('Файл');
});
