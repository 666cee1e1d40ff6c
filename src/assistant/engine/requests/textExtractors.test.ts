/*
 * Pins what the text extractors take out of a request, and what they return when they find
 * nothing: `undefined` for a note, but an empty string for a source.
 */
import { expect, test } from 'vitest';
import {
  asksToRecordOperation,
  cleanListItem,
  extractIssueSource,
  extractQuotedNote,
  startsWithInstruction,
} from './textExtractors.ts';

test.each([
  ['примечание: «без упаковки»', 'без упаковки'],
  ['напиши "сдал под подпись"', 'сдал под подпись'],
  ['напиши что-нибудь', undefined],
])('the note of «%s»', (text, note) => expect(extractQuotedNote(text)).toBe(note));

test.each([
  ['выдача с А-12/3', 'А-12/3'],
  ['с Основного ушло', 'Основного'],
  ['выдай дрель', ''],
])('the source of «%s»', (text, place) => expect(extractIssueSource(text)).toBe(place));

test('small tests of a request', () => {
  expect(['надо проверить', 'Исправь место', 'измени'].every(startsWithInstruction)).toBe(true);
  // «надолго» starts with «надо», so it shows that the instruction must end as a word there.
  expect(['надолго', 'склад'].some(startsWithInstruction)).toBe(false);
  expect(asksToRecordOperation('добавь это в операции')).toBe(true);
  // Removing the marks leaves two spaces between the words; they must shrink to one.
  expect(cleanListItem('1) **Дрель**  «Bosch»')).toBe('Дрель Bosch');
});
