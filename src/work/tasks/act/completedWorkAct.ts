/*
 * Turns a finished task into a printable act: it builds one HTML sheet and passes it to the shared
 * document generator for a PDF. The description serves twice, read with its hidden marks for the
 * place, the client and the planned materials, and stripped of them for the visible text. Small
 * helpers build the facts, the sections and the tables, and escape the texts as they put them into
 * the markup. What they return is HTML already and must not be escaped again.
 */
import { escapeHtml } from '../../../core/html/escape.ts';
import { formatNumber } from '../../../core/i18n/formats.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { stripComments } from '../../../core/tasks/description/markers.ts';
import { readTaskResourceLines } from '../../../core/tasks/description/resourceLines.ts';
import { formatTaskContext, readTaskContext, type TaskContext } from '../../../core/tasks/description/taskContext.ts';
import { movedLines, type ResourceLine } from '../../../core/tasks/materials/resourceLine.ts';
import { formatMoscowDateTime } from '../../../core/time/dueDates.ts';
import { eventTypeLabel } from '../../../core/warehouse/stockVocabulary.ts';
import type { GeneratedDocumentFile } from '../../../reports/export/documentBlocks.ts';
import { headerCellsHtml, type ReportColumn, reportFooterHtml, signaturesHtml } from '../../../reports/html/pieces.ts';
import { NUMBER_CELL, REPORT_COLORS, SHEET_STYLE, TABLE_STYLE, TEXT_CELL } from '../../../reports/html/styles.ts';

export interface ActAssignee {
  name: string;
  /**
   * `done` and `failed` have texts of their own; null or another value is printed as still in
   * work.
   */
  outcome: string | null;
  note: string | null;
}

/** What the act of a finished task is written from. */
export interface CompletedWorkAct {
  id: string;
  title: string;
  /** With its hidden marks. */
  description: string;
  /**
   * A moment in time, printed in Moscow time: `2026-03-05T09:05:00Z` becomes 05.03.2026, 12:05.
   */
  completedAt: string;
  assignees: readonly ActAssignee[];
  /** What was moved; without it, what the task planned. */
  resources?: readonly ResourceLine[];
}

/** The writer of PDF files is large and comes with the first act. */
export async function generateCompletedWorkActPdf(act: CompletedWorkAct): Promise<GeneratedDocumentFile> {
  const { generateDocumentFile } = await import('../../../reports/export/generateDocumentFile.ts');
  const title = `${tx('Акт')}: ${act.title.trim() || tx('задача')}`;
  return generateDocumentFile(title, 'pdf', buildCompletedWorkActHtml(act));
}

/** What was done with which materials by whom, on one page with places for two signatures. */
function buildCompletedWorkActHtml(act: CompletedWorkAct): string {
  // Must read the raw description, because `stripComments` below takes out the hidden parts.
  const context = readTaskContext(act.description);
  const title = act.title.trim() || tx('Задача');
  const work = stripComments(act.description);
  // An empty `resources` list counts as an answer and prints that no materials were used; the
  // planned lines are read only when the field is absent. Where the visible description is blank,
  // the title stands in for the work done.
  return [
    `<div class="sheet" style="${SHEET_STYLE}">`,
    `<p style="font-weight:700;color:${REPORT_COLORS.ink}">${escapeHtml(
      tx('АКТ ВЫПОЛНЕННЫХ РАБОТ И СПИСАНИЯ ТМЦ № {id}', { id: actNumber(act.id) }),
    )}</p>`,
    `<h1>${escapeHtml(title)}</h1>`,
    factsHtml(act.completedAt, context),
    sectionHtml('1. Содержание и результат работ', `<p>${textHtml(work.trim() || title)}</p>`),
    sectionHtml(
      '2. Израсходованные материалы и ТМЦ',
      materialsHtml(act.resources ?? movedLines(readTaskResourceLines(act.title, act.description)), context),
    ),
    sectionHtml('3. Исполнители и ответственные', assigneesHtml(act.assignees)),
    signaturesHtml(
      { role: tx('Работы сдал (Исполнитель):'), hint: tx('(должность, подпись, расшифровка Ф.И.О.)') },
      { role: tx('Работы принял (Заказчик):'), hint: tx('Претензий по объему и качеству не имею · М.П.') },
      reportFooterHtml(),
    ),
    '</div>',
  ].join('');
}

/**
 * The id `1a2b3c4d-0000-…` gives 1A2B3C4D; an empty id gives 001.
 */
const actNumber = (taskId: string): string => taskId.slice(0, 8).toUpperCase() || '001';

/**
 * Escaping comes first: the other way round, the inserted `<br>` tags would be escaped and printed
 * as text.
 */
const textHtml = (text: string): string => escapeHtml(text).replace(/\r?\n/g, '<br>');

/**
 * Takes the untranslated title, but a body that is finished HTML.
 */
const sectionHtml = (title: string, body: string): string => `<h2>${escapeHtml(tx(title))}</h2>${body}`;

function factsHtml(completedAt: string, context: TaskContext): string {
  // `span` goes into the tag as it is, so it has to be markup with a leading space; label and
  // value are escaped.
  const cell = (label: string, value: string, span = '') =>
    `<td${span} style="border:0;padding:4px 8px"><b>${escapeHtml(tx(label))}</b> ${escapeHtml(value)}</td>`;
  // A row without a value is left out whole, so no label stands alone.
  const wide = (label: string, value: string) => (value ? `<tr>${cell(label, value, ' colspan="2"')}</tr>` : '');
  // The library's search reads the place and the client here; the exported page leaves hidden parts out.
  const searched = formatTaskContext(context);
  return (
    `<table style="width:100%;border:0;font-size:10pt;margin:10px 0"><tbody>` +
    `<tr>${cell('Дата завершения:', formatMoscowDateTime(completedAt))}${cell('Статус:', tx('Закрыто'))}</tr>` +
    `${wide('Объект/адрес:', context.object)}${wide('Клиент/контакт:', context.client)}</tbody></table>` +
    (searched ? `<p style="display:none">${textHtml(searched)}</p>` : '')
  );
}

/**
 * Keeps up to six decimals, so small amounts are not rounded away; 2.5 is printed in Russian as
 * 2,5.
 */
const quantity = (value: number): string => formatNumber(value, { maximumFractionDigits: 6 });

function materialsHtml(lines: readonly ResourceLine[], context: TaskContext): string {
  const columns = [
    { label: '№' },
    { label: 'Наименование позиции' },
    { label: 'Кол-во', numeric: true },
    { label: 'Операция' },
    { label: 'Назначение' },
  ];
  // The last column takes the first filled value of target, source and the task's place, then a
  // general word. A line with an empty target and the source `Склад` shows `Склад`.
  const rows = lines.map(({ qty, assetName, op, source, target }, index) => [
    textCell(String(index + 1)),
    textCell(assetName, true),
    `<td style="${NUMBER_CELL}">${quantity(qty)}</td>`,
    textCell(eventTypeLabel(op)),
    textCell(target || source || context.object || tx('Объект')),
  ]);
  // Plain text, escaped once as a whole when it is put into the paragraph below.
  const summary = lines.map(({ qty, assetName, op }) => `${quantity(qty)} × ${assetName} · ${eventTypeLabel(op)}`);
  const table = tableHtml(columns, rows, 'Материалы со склада не расходовались.');
  if (summary.length === 0) return table;
  return `${table}<p>${escapeHtml(tx('Сводка: {summary}', { summary: summary.join(' · ') }))}</p>`;
}

function assigneesHtml(assignees: readonly ActAssignee[]): string {
  const columns = [{ label: '№' }, { label: 'Ф.И.О. Исполнителя' }, { label: 'Статус' }, { label: 'Примечание' }];
  // Blank names are dropped before the numbering, so the numbers have no gaps: with a blank third
  // name the rows are 1 and 2.
  const rows = assignees
    .filter(({ name }) => name.trim())
    .map(({ name, outcome, note }, index) => [
      textCell(String(index + 1)),
      textCell(name, true),
      textCell(tx(OUTCOME_TEXTS[outcome ?? ''] ?? 'В работе')),
      textCell(note?.trim() || '—'),
    ]);
  return tableHtml(columns, rows, 'Исполнители не указаны.');
}

/**
 * Other outcomes are missing here on purpose of the fallback in `assigneesHtml`, so a text added
 * here changes what is printed for that outcome.
 */
const OUTCOME_TEXTS: Readonly<Record<string, string>> = { failed: 'Не выполнено', done: 'Выполнено успешно' };

const textCell = (text: string, isBold = false): string =>
  `<td style="${TEXT_CELL}${isBold ? ';font-weight:700' : ''}">${escapeHtml(text)}</td>`;

/**
 * Expects cells that are complete `<td>` elements, while the column labels and `emptyText` are
 * translated here and must come in untranslated. Each row needs as many cells as there are
 * columns.
 */
function tableHtml(columns: ReportColumn[], rows: string[][], emptyText: string): string {
  const { ink, wash } = REPORT_COLORS.tableHead;
  const header = headerCellsHtml(
    wash,
    ink,
    columns.map((column) => ({ ...column, label: tx(column.label) })),
  );
  // Without rows, one cell spans all the columns with the explanation, so the table keeps its
  // header.
  const body = rows.length
    ? rows.map((cells) => `<tr>${cells.join('')}</tr>`).join('')
    : `<tr><td colspan="${columns.length}" style="${TEXT_CELL}">${escapeHtml(tx(emptyText))}</td></tr>`;
  const narrowNumbers = '<colgroup><col style="width:8%"></colgroup>';
  return `<table style="${TABLE_STYLE}">${narrowNumbers}<thead><tr>${header}</tr></thead><tbody>${body}</tbody></table>`;
}
