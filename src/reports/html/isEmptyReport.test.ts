/*
 * Checks that header cells and «no records» phrases do not count as data, while one real cell
 * makes a report non-empty.
 */
import { expect, test } from 'vitest';
import { isEmptyReportHtml } from './isEmptyReport.ts';

test.each([
  ['<table><tr><td class="a">Остатка нет</td></tr></table>', true],
  ['<p>Отчёт</p>', true],
  ['<table><thead><tr><th>Товар</th></tr></thead><tr><td>Нет записей</td><td><b>Дрель</b></td></tr></table>', false],
  ['<div> </div>', true],
  [null, true],
])('%s is empty: %s', (html, empty) => expect(isEmptyReportHtml(html)).toBe(empty));
