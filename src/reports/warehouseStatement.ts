/*
 * Builds the HTML statement of a warehouse for a period: what arrived, what went out and what is
 * left. Period, data and modifiers are settled first, then the rows are selected, and the title,
 * cards, figures, summary and scope are all drawn from those same rows and modifiers. The outcome
 * is null when there is nothing to make a document of, a text for the user through askBack, or the
 * finished document. The order matters: the parties and the shelf have to be settled in the
 * modifiers before rows are selected by them.
 */
import { APP_WEB_HOST } from '../core/appIdentity.ts';
import { escapeHtml } from '../core/html/escape.ts';
import { inRussian } from '../core/i18n/language.ts';
import { tx } from '../core/i18n/translate.ts';
import { nextTask } from '../core/live/pacedMap.ts';
import { groupBy } from '../core/records/groupBy.ts';
import { addMoscowDays, type ReportPeriod } from '../core/time/moscowDays.ts';
import type { AnalyticsLayout } from '../core/warehouse/analyticsLayout/layout.ts';
import { describeEventTypeFilter } from '../core/warehouse/analyticsLayout/operationFilter.ts';
import { isStockItem } from '../core/warehouse/stockItems.ts';
import { stockSections } from '../core/warehouse/stockSections.ts';
import { INVENTORY_EVENT_LABELS } from '../core/warehouse/stockVocabulary.ts';
import {
  metaPairHtml,
  metricsStripHtml,
  type ReportMetric,
  reportFooterHtml,
  reportMastheadHtml,
  sectionCardHtml,
  signaturesHtml,
} from './html/pieces.ts';
import { REPORT_COLORS, SHEET_STYLE } from './html/styles.ts';
import { describeShelves } from './layoutFilter.ts';
import { copyModifiers, parseReportModifiers, type ReportPayload } from './modifiers/merge.ts';
import type { ReportModifiers, ReportPart } from './modifiers/modifierRecord.ts';
import { describeNarrowing, subjectOf } from './modifiers/narrowing.ts';
import { meanParties } from './modifiers/parties.ts';
import { settleShelf } from './modifiers/shelf.ts';
import { type MovementGroup, movementTablesHtml } from './movementTables.ts';
import { lastTimeText, noMovementsText } from './noMovements.ts';
import { parseReportPeriod } from './period/parsePeriod.ts';
import { formatPeriodLabel, reportStamp, shortPeriodLabel } from './period/periodLabels.ts';
import { withSign } from './quantities.ts';
import { askBack, type ReportDocument, reportFilename } from './reportDocument.ts';
import { isFullStockSheetRequest, isWarehouseDocumentRequest } from './requests/documentRequests.ts';
import { isShiftHandoverRequest } from './requests/fileRequests.ts';
import { isStockListRequest } from './requests/stockRequests.ts';
import { type StatementRows, selectStatementRows } from './statementRows.ts';
import { stockTablesHtml } from './stockTables.ts';
import { loadReportWarehouse } from './warehouseData.ts';
import type { AssetIndex, ReportEvent, ReportSection, ReportWarehouse } from './warehouseRows.ts';

/**
 * Either data or workspaceId is needed, otherwise the result is null. A given period or given
 * modifiers win over what the message says, and payload is read only when modifiers are absent.
 */
export interface StatementRequest {
  workspaceId?: string;
  data?: ReportWarehouse;
  period?: ReportPeriod;
  message: string;
  title?: string;
  handover?: boolean;
  modifiers?: ReportModifiers;
  payload?: ReportPayload;
  /** The line about people and problems of the shift. */
  peopleLine?: string;
  /** The user's arrangement of the analytics screen. */
  layout?: AnalyticsLayout;
}

/** What came, what went and what is left over a period; as a shift handover with places to sign. */
export async function buildWarehouseStatement(request: StatementRequest): Promise<ReportDocument | null> {
  const { workspaceId, message, payload } = request;
  const period = request.period ?? parseReportPeriod(message);
  // Rows handed in by the caller spare the load, even when a workspaceId is there too.
  const warehouse = request.data ?? (workspaceId ? await loadReportWarehouse(workspaceId, period.from) : null);
  if (!warehouse) return null;
  // The next two steps work on this object directly, so a copy keeps the caller's modifiers as
  // they were.
  const modifiers = copyModifiers(request.modifiers ?? parseReportModifiers(message, payload));
  meanParties(modifiers, message, warehouse);
  // An open question about the shelf ends the work here, before any rows are selected.
  const question = settleShelf(modifiers, { message, workspaceId, ...warehouse });
  if (question) return askBack(question);

  // One matching predicate is enough. Such a request ignores the user's layout, gets null instead
  // of an empty sheet, and loses the cards of movements that did not happen.
  const wholeStock = WHOLE_STOCK_REQUESTS.some((asks) => asks(message));
  // A layout without cards counts as no layout, so it cannot narrow the sheet to nothing.
  const layout = !wholeStock && request.layout?.cards.length ? request.layout : undefined;
  const rows = await selectStatementRows(warehouse, { workspaceId, period, modifiers, layout });
  if (wholeStock && rows.arrivals.length + rows.departures.length + rows.listed.length === 0) return null;

  // A shelf may be empty, and so may the whole stock.
  const isNarrowed =
    !modifiers.section && Boolean(subjectOf(modifiers) || modifiers.onlySection || modifiers.eventTypes);
  // Only the visible parts have to be empty: with onlySection 'in', remaining stock does not stop
  // the answer that nothing moved.
  if (isNarrowed && visibleParts(modifiers).every((part) => shownIn(rows)[part].length === 0)) {
    // The earlier period ends the day before this one starts: if this one begins on the 10th, that
    // one ends on the 9th and no day is looked at twice. An empty start stays empty, and then no
    // last movement is looked for.
    const earlier = { from: '', to: period.from && addMoscowDays(period.from, -1) };
    const before = await selectStatementRows(warehouse, { workspaceId, period: earlier, modifiers, layout });
    const moved = period.from ? movementsShown(before, modifiers) : [];
    return askBack({ text: inRussian(() => noMovementsText(formatPeriodLabel(period)) + lastTimeText(moved)) });
  }

  // A title of nothing but spaces counts as none and gives way to the composed one.
  const wantedTitle = request.title?.trim() ?? '';
  // Any one of the three signs makes it a handover, so handover: false does not overrule the
  // message or a title that begins with the word in either case.
  const handover = request.handover || isShiftHandoverRequest(message) || /^пересменк/i.test(wantedTitle);
  const title = wantedTitle || statementTitle(formatPeriodLabel(period), handover, modifiers);
  const sheet = { title, handover, period: formatPeriodLabel(period), peopleLine: request.peopleLine, wholeStock };
  // A wanted title changes the heading but not the file name, which depends on the handover flag
  // and the period alone.
  return {
    title,
    filename: handover ? handoverFilename(period) : statementFilename(period),
    content: await statementHtml(sheet, rows, modifiers, describeScope(rows, modifiers, layout)),
    summary: statementSummary(rows, modifiers),
    narrowedTo: describeNarrowing(modifiers, warehouse.sections, layout),
  };
}

/**
 * The keys are the names of the report parts, so a part from visibleParts can look up its rows
 * directly.
 */
const shownIn = ({ arrivals, departures, listed }: StatementRows) => ({ in: arrivals, out: departures, left: listed });

/** Newest first, as the rows are. */
const movementsShown = ({ arrivals, departures }: StatementRows, modifiers: ReportModifiers): ReportEvent[] =>
  visibleParts(modifiers)
    .flatMap((part) => (part === 'in' ? arrivals : part === 'out' ? departures : []))
    .toSorted((one, other) => Date.parse(other.created_at) - Date.parse(one.created_at));

const WHOLE_STOCK_REQUESTS = [isFullStockSheetRequest, isStockListRequest, isWarehouseDocumentRequest];

const handoverFilename = (period: ReportPeriod): string =>
  reportFilename(tx('Пересменка {period}', { period: shortPeriodLabel(period) }), tx('Пересменка'));

const statementFilename = (period: ReportPeriod): string =>
  reportFilename(tx('Сводка склада {period}', { period: shortPeriodLabel(period) }), tx('Сводка склада'));

/**
 * A handover is titled by its period alone, whatever the filter. Otherwise the subject is named,
 * then the excluded words: the subject "кабель" without "медь" and "лом" gives "Выписка · кабель ·
 * без медь, лом · …". Excluded words without a subject are not mentioned, because the plain title
 * returns first.
 */
function statementTitle(period: string, handover: boolean, modifiers: ReportModifiers): string {
  if (handover) return tx('Пересменка {period}', { period });
  const filter = subjectOf(modifiers);
  const exclude = modifiers.excludeTokens.join(', ');
  if (!filter) return tx('Выписка · {period}', { period });
  return exclude
    ? tx('Выписка · {filter} · без {exclude} · {period}', { filter, exclude, period })
    : tx('Выписка · {filter} · {period}', { filter, period });
}

/**
 * Holds what is settled once for the whole sheet. The title and the line about people are plain
 * text here and are escaped where they enter the HTML.
 */
interface StatementSheet {
  title: string;
  period: string;
  handover: boolean;
  /** Then parts without movements are left out. */
  wholeStock: boolean;
  peopleLine?: string;
}

async function statementHtml(
  sheet: StatementSheet,
  rows: StatementRows,
  modifiers: ReportModifiers,
  scope: string,
): Promise<string> {
  // The same list drives the cards and the strip of figures. A part whose card is left out for a
  // whole stock request still shows its zero in the strip.
  const parts = visibleParts(modifiers);
  const cards: string[] = [];
  // One after the other: the short steps of all at once would add up to a long one.
  for (const part of parts) {
    // An omitted card is an empty string, which disappears in the final join.
    cards.push(await partCardHtml(part, rows, modifiers, sheet.wholeStock));
    await nextTask();
  }
  return [
    `<div class="sheet" style="${SHEET_STYLE}">`,
    reportMastheadHtml(
      `${tx('Складская аналитика & Сменная выписка')} · ${escapeHtml(APP_WEB_HOST)}`,
      metaPairHtml(tx('Период учёта'), sheet.period) + metaPairHtml(tx('Сформировано'), reportStamp()),
    ),
    `<h1>${escapeHtml(sheet.title)}</h1>`,
    `<p>${tx('Операции и остатки по выбранным разделам и наименованиям.')}</p>`,
    `<p>${escapeHtml(tx('Состав: {scope}', { scope }))}</p>`,
    metricsStripHtml(parts.map((part) => partMetric(part, rows))),
    sheet.peopleLine ? peopleBoxHtml(sheet.peopleLine) : '',
    ...cards,
    sheet.handover ? handoverSignaturesHtml() : `<div class="signatures-block">${reportFooterHtml()}</div>`,
    '</div>',
  ].join('');
}

/** The figures on top of the sheet, in a line. */
function statementSummary(
  { arrivals, departures, listed, eventTypes }: StatementRows,
  modifiers: ReportModifiers,
): string {
  // Without a filter every type counts as shown; an empty filter shows none.
  const shows = (type: string) => !eventTypes || eventTypes.includes(type);
  // Names only the operations the filter lets through: four departures read "выдач и списаний 4"
  // without a filter, "выдач 4" with only 'issued', and "перемещений 4" when neither type is let
  // through.
  const went = [shows('issued') && 'выдач', shows('written_off') && 'списаний'].filter(Boolean).join(' и ');
  // The listed rows can also hold accounts and debts, which must not be counted as stock
  // positions. They are named instead when they are all there is; an empty list still reads as
  // zero stock positions.
  const stock = listed.filter(isStockItem).length;
  const figures = {
    in: `поступлений ${arrivals.length}`,
    out: `${went || 'перемещений'} ${departures.length}`,
    left: stock === 0 && listed.length > 0 ? `счетов и долгов ${listed.length}` : `позиций на складе ${stock}`,
  };
  return visibleParts(modifiers)
    .map((part) => figures[part])
    .join(', ');
}

/**
 * Movements are counted as operations, not as quantities: three arrivals of 100 pieces each make
 * 3.
 */
function partMetric(part: ReportPart, { arrivals, departures, listed }: StatementRows): ReportMetric {
  const operations = (count: number) => tx('{n} опер.', { n: count });
  if (part === 'in') {
    return {
      label: tx('Поступления'),
      value: withSign('+', arrivals.length, operations(arrivals.length)),
      colors: REPORT_COLORS.green,
    };
  }
  if (part === 'out') {
    return {
      label: tx('Выдачи / Списания'),
      value: withSign('−', departures.length, operations(departures.length)),
      colors: REPORT_COLORS.red,
    };
  }
  // Counts stock positions only, so accounts and debts in the list do not raise the figure.
  return {
    label: tx('Позиций склада'),
    value: `${listed.filter(isStockItem).length} ${tx('шт')}.`,
    colors: REPORT_COLORS.plain,
  };
}

async function partCardHtml(
  part: ReportPart,
  rows: StatementRows,
  modifiers: ReportModifiers,
  wholeStock: boolean,
): Promise<string> {
  if (part === 'left') {
    // The tables get rows.left together with the modifiers, whereas the figures above count
    // rows.listed.
    const tables = await stockTablesHtml(rows.left, rows.sections, modifiers);
    return sectionCardHtml(tx('Осталось'), REPORT_COLORS.ink, REPORT_COLORS.plain.wash, tables);
  }
  const events = part === 'in' ? rows.arrivals : rows.departures;
  // In any other request the empty card stays, which tells the reader that nothing came or went.
  if (events.length === 0 && wholeStock) return '';
  const { ink, wash } = part === 'in' ? REPORT_COLORS.incoming : REPORT_COLORS.outgoing;
  const groups = groupMovements(events, namedSections(rows, modifiers), rows.index);
  const tables = await movementTablesHtml(groups, rows.index, ink, modifiers.extraColumns);
  return sectionCardHtml(tx(part === 'in' ? 'Пришло' : 'Ушло'), ink, wash, tables);
}

/** Of a section that is left out, the sheet would claim that nothing had moved in it. */
function namedSections(rows: StatementRows, modifiers: ReportModifiers): ReportSection[] {
  // Picks the sections that the movement tables and the scope line name, so both speak of the same
  // ones.
  const { left, listed, arrivals, departures, index } = rows;
  const sections = modifiers.hideBudget ? stockSections(rows.sections, left) : rows.sections;
  const { shelfFilter, includeTokens, excludeTokens, parties } = modifiers;
  // Without a shelf, parties or words to narrow by, sections without movements are named as well.
  if (!shelfFilter && !parties && includeTokens.length + excludeTokens.length === 0) return sections;
  // Movements are matched by section name and listed items by section id, and either match keeps a
  // section. With arrivals in A and listed items in B, the sections A and B stay and C goes.
  const names = new Set([...arrivals, ...departures].map((event) => index.sectionNameOf(event)));
  const ids = new Set(listed.map(({ section_id }) => section_id));
  const shown = sections.filter(({ id, name }) => ids.has(id) || names.has(name));
  // Falling back to all sections keeps groupMovements from taking an empty list for a warehouse
  // without sections.
  return shown.length > 0 ? shown : sections;
}

/** Movements outside every section stand last, so that the tables add up to the figures on top. */
function groupMovements(events: ReportEvent[], sections: ReportSection[], index: AssetIndex): MovementGroup[] {
  // Without sections there is nothing to divide by, so all movements form one group with no name.
  if (sections.length === 0) return [{ name: '', events }];
  const names = new Set(sections.map(({ name }) => name));
  // A movement whose section is not among the named ones gets the key null instead of being
  // dropped.
  const bySection = groupBy(events, (event) => {
    const name = index.sectionNameOf(event);
    return names.has(name) ? name : null;
  });
  // The groups keep the order of the sections, and a section without movements gets an empty list.
  // For sections A and B and movements in A, A and X the result is A with 2, B with 0 and the last
  // group with 1, which again makes 3.
  const groups = Array.from(names, (name) => ({ name, events: bySection.get(name) ?? [] }));
  const others = bySection.get(null);
  return others ? [...groups, { name: tx('Без раздела'), events: others }] : groups;
}

/**
 * The fixed order in, out, left is also the order of cards, figures and summary. A hidden part
 * stays hidden even if onlySection names it, so the list can be empty.
 */
function visibleParts({ onlySection, hideIn, hideOut, hideLeft }: ReportModifiers): ReportPart[] {
  const hidden = { in: hideIn, out: hideOut, left: hideLeft };
  return (['in', 'out', 'left'] as const).filter((part) => !hidden[part] && (!onlySection || onlySection === part));
}

function describeScope(rows: StatementRows, modifiers: ReportModifiers, layout?: AnalyticsLayout): string {
  const parts = describeShelves(namedSections(rows, modifiers), rows.left, layout);
  // An empty filter is still a filter and gets its words; only a missing one is passed over.
  if (rows.eventTypes) parts.unshift(describeOperations(rows.eventTypes));
  return parts.join(' · ') || tx('Все полки');
}

function describeOperations(eventTypes: string[]): string {
  if (eventTypes.length === 0) return tx('Операции: нет');
  // The description comes as one text, so it is split for each label to be translated on its own.
  // This relies on no label containing a comma followed by a space.
  const labels = describeEventTypeFilter(eventTypes, INVENTORY_EVENT_LABELS).split(', ');
  return tx('Операции: {labs}', { labs: labels.map((label) => tx(label)).join(', ') });
}

const peopleBoxHtml = (line: string): string =>
  `<div style="border:1px solid #eadfd3;background:#fff;border-radius:10px;padding:8px 12px;margin:12px 0">` +
  `<div style="font-weight:700;text-transform:uppercase;color:${REPORT_COLORS.ink}">${tx('Люди и проблемы')}</div>` +
  `<p>${escapeHtml(line)}</p></div>`;

/**
 * Only the side that takes over the shift gets the place for a stamp added to its hint.
 */
function handoverSignaturesHtml(): string {
  const hint = tx('(должность, подпись, расшифровка Ф.И.О.)');
  return signaturesHtml(
    { role: tx('Сдал смену (Ответственное лицо):'), hint },
    { role: tx('Принял смену (Контролирующее лицо):'), hint: `${hint} · ${tx('М.П.')}` },
    reportFooterHtml(),
  );
}
