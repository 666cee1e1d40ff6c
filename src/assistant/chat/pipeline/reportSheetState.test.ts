/*
 * Sends sheets through the round trip of a page reload: sheetForThread writes the text of an
 * attachment, and currentReportSheet, given an empty memory, has to read the sheet back from the
 * message.
 */
import { expect, test } from 'vitest';
import { metaPairHtml } from '../../../reports/html/pieces.ts';
import { defaultReportModifiers } from '../../../reports/modifiers/modifierRecord.ts';
import { formatPeriodLabel, reportStamp } from '../../../reports/period/periodLabels.ts';
import type { AssistantMessage } from '../../engine/actions/chatRecords.ts';
import { currentReportSheet, type ReportSheetState, sheetForThread } from './reportSheetState.ts';

/** What a reloaded page finds of a sheet with so many rows. */
function sheetAfterReload(rows: number, head = '', order: Partial<ReportSheetState> = {}) {
  // A row has 45 characters, so 500 rows come to about 22,500 and are kept whole, while 20,000
  // come to 900,000 and are cut.
  const html = `${head}<table>${'<tr><td>Болт оцинкованный</td><td>2</td></tr>'.repeat(rows)}</table>`;
  const text = sheetForThread({ ...{ html, title: '', filename: '', format: 'xlsx', extraColumns: [] }, ...order });
  const attachments = [{ url: 'generated/1', name: 'Остатки.xlsx', type: '', text }];
  const message = { id: '1', role: 'assistant', content: '', attachments } as unknown as AssistantMessage;
  return { text, sheet: currentReportSheet({ sheet: null }, [message]) };
}

test('A long sheet weighs little in its message, and its beginning never passes for the whole', () => {
  expect(sheetAfterReload(500).sheet).toMatchObject({ title: 'Остатки', format: 'xlsx' });
  const { text, sheet } = sheetAfterReload(20_000);
  // A text with the cut mark gives null, so no later wish can build a file from the beginning
  // alone.
  expect([text.length < 100_000, sheet]).toEqual([true, null]);
});

test.each([
  { from: '2026-12-01', to: '2026-12-31' },
  { from: '2026-12-31', to: '2026-12-31' },
  { from: '', to: '' },
])('A sheet of %o keeps its period and wishes over a reload', (period) => {
  // Without a kind no order is written in front, so the period can come from the head alone.
  const head = metaPairHtml('Период учёта', formatPeriodLabel(period)) + metaPairHtml('Сформировано', reportStamp());
  // Earlier messages hold nothing but the head, and that of an English page has English days.
  expect(sheetAfterReload(1, head).sheet?.period).toEqual(period);
  // The token holds the end of an HTML comment, which would close the stored order early if it
  // weren't escaped.
  const modifiers = { ...defaultReportModifiers(), excludeTokens: ['мука --> 2'], hideBudget: true };
  const order: Partial<ReportSheetState> = { kind: 'shift', period, modifiers, handover: true };
  // The Russian pattern for the period can't match this head, so all of the order must come from
  // the stored mark, and the mark must be gone from the html.
  expect(sheetAfterReload(1, 'Accounting period', order).sheet).toMatchObject({
    html: expect.stringMatching(/^Accounting/),
    ...order,
  });
});
