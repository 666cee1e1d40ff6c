/*
 * Checks that mixed text is cut into runs by font and that a text asks for just the spare fonts it
 * needs.
 */
import { expect, test } from 'vitest';
import { spareFontsFor, splitByFont } from './fontRuns.ts';

test('each character is written in a font that has it', () => {
  // The thumb with its skin tone and the flag are several code points each, yet must come out
  // whole and as separate runs.
  const runs = splitByFont({ text: 'Makita® ⌀12 → склад 👍🏽🇰🇿 1 250 ₴', bold: true });
  expect(runs.map(({ text, font }) => [text, font])).toEqual([
    ['Makita® ', undefined],
    ['⌀', 'DejaVuSans'],
    ['12 ', undefined],
    ['→', 'DejaVuSans'],
    [' склад ', undefined],
    ['👍🏽', 'NotoEmoji'],
    ['🇰🇿', 'NotoEmoji'],
    [' 1 250 ', undefined],
    ['₴', 'DejaVuSans'],
  ]);
  expect(runs.every(({ bold }) => bold)).toBe(true);
});

test.each([
  ['Дрель Makita® «Ø 12 мм» — 1 250 ₽, ½ м²', []],
  ['№ 1️⃣', ['NotoEmoji']],
  ['✓ готово', ['DejaVuSans']],
])('«%s» needs %j', (text, fonts) => expect(spareFontsFor(text)).toEqual(fonts));
