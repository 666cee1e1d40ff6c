/*
 * Checks the days that a period covers and the short label of a range, at month ends, in leap
 * years and in both languages.
 */
import { expect, onTestFinished, test } from 'vitest';
import { loadEnglishTexts } from '../../core/i18n/englishTexts.ts';
import { setLanguage } from '../../core/i18n/language.ts';
import { customRangeLabel, periodRange } from './periodRange.ts';

const NO_DAYS = { from: '', to: '' };

// A month back from the 31st ends on the last day of a shorter month; a week is today and the six
// days before it.
test.each([
  ['month', '2026-01-15', '2025-12-15'],
  ['month', '2026-03-31', '2026-02-28'],
  ['month', '2024-03-31', '2024-02-29'],
  ['week', '2026-03-03', '2026-02-25'],
] as const)('a %s up to %s begins on %s', (period, today, from) => {
  expect(periodRange(period, today, NO_DAYS)).toEqual({ from, to: today });
});

// The first row is given backwards. A missing end reads as one day, a missing start as nothing
// chosen.
test.each([
  ['2026-03-09', '2026-03-05', '5–9 мар'],
  ['2026-02-28', '2026-03-03', '28 фев–3 мар'],
  ['2026-03-05', '2026-03-05', '5 мар'],
  ['2026-03-05', '', '5 мар'],
  ['', '2026-03-05', 'Своя дата'],
])('%s to %s reads %s', (from, to, label) => expect(customRangeLabel({ from, to })).toBe(label));

test('In English the month comes first, as in all other dates', async () => {
  await loadEnglishTexts();
  setLanguage('en');
  // The language is shared by the whole module, so it is put back even when an expectation fails.
  onTestFinished(() => setLanguage('ru'));
  expect(customRangeLabel({ from: '2026-03-05', to: '2026-03-09' })).toBe('Mar 5–9');
  expect(customRangeLabel({ from: '2026-02-28', to: '2026-03-03' })).toBe('Feb 28–Mar 3');
});
