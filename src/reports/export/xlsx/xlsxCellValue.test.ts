// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { type LanguageCode, setLanguage } from '../../../core/i18n/language.ts';
import { xlsxCellValue } from './xlsxCellValue.ts';

// The English rows read the comma as a thousands mark, so «12,500» is 12500, while in Russian
// «1,125» is 1.125. With an empty header, `numeric: true` is what admits the numbers; «007» still
// stays text because of its leading zeros, and so has no format.
test.each<[LanguageCode, string, number | string, string?]>([
  ['ru', '12 500', 12_500, '#,##0'],
  ['ru', '1,125', 1.125, '#,##0.000'],
  ['ru', '−1 234,50 ₸', -1234.5, '#,##0.00 "₸"'],
  ['ru', '15%', 0.15, '0.00%'],
  ['ru', '007', '007'],
  ['en', '12,500', 12_500, '#,##0'],
  ['en', '1,234,567.5', 1_234_567.5, '#,##0.00'],
  ['en', '−$3,278.69', -3278.69, '#,##0.00 "$"'],
  ['en', '+KZT 10,000', 10_000, '#,##0.00 "KZT"'],
])('%s: «%s» is %s', (language, text, value, format) => {
  setLanguage(language);
  const cell = { text, colSpan: 1, rowSpan: 1, header: false, numeric: true };
  expect(xlsxCellValue(cell, '')).toEqual(format ? { value, format } : { value });
});
