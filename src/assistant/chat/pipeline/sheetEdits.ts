/*
 * Changes the last report sheet as the user asks. A new format delivers the same sheet again and a
 * new column is added to its HTML, while other wishes about shelves, goods or days rebuild it from
 * the stock. `editSheet` picks the way; null hands the message on to the next shortcut or the
 * model. Filters and period are read on top of those of the current sheet, so earlier edits stay
 * in force.
 */
import { inRussian } from '../../../core/i18n/language.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { readWarehouse } from '../../../core/warehouse/readWarehouse.ts';
import { addReportColumn, requestedReportColumn } from '../../../reports/modifiers/columns.ts';
import { EVERYTHING_AGAIN, SHELF_RESET } from '../../../reports/modifiers/fromText.ts';
import { BRING_BACK, parseReportModifiers } from '../../../reports/modifiers/merge.ts';
import { REPORT_REBUILD_HINT } from '../../../reports/modifiers/modifierRecord.ts';
import { noMovementsText } from '../../../reports/noMovements.ts';
import { parseReportPeriod } from '../../../reports/period/parsePeriod.ts';
import { formatPeriodLabel, forPeriod } from '../../../reports/period/periodLabels.ts';
import {
  isAddColumnRequest,
  isOtherFormatRequest,
  isPdfRequest,
  isReportEditRequest,
} from '../../../reports/requests/sheetEditRequests.ts';
import { unreadWords } from '../../../reports/requests/unreadWords.ts';
import { reachesModel } from './connectedModel.ts';
import { buildAndDeliver, deliverSheet } from './deliverSheet.ts';
import { currentReportSheet, joinColumnKeys, type ReportSheetState } from './reportSheetState.ts';
import type { LocalReply, Turn } from './turn.ts';

const AS_SPREADSHEET = russian`\<[эе]ксел|\<(?:excel|xlsx?)\>|таблиц`;
/**
 * Searched in order, and PDF is taken when neither is named.
 */
const OTHER_FORMATS = [
  { said: AS_SPREADSHEET, format: 'xlsx', name: 'Excel' },
  { said: russian`\<(?:ворд|word|docx?\>)`, format: 'docx', name: 'Word' },
];
const AS_PDF = russian`пдф|\<(?:pdf|a4)\>|на лист`;
/**
 * Beside one of these words a mention of PDF is not just a change of format: «только полку Витрина
 * в pdf» must also narrow the sheet.
 */
const OTHER_WISHES = russian`убери|верни|только|полк|раздел|колонк|бюджет|пришл|ушл|остал|таблиц|excel|[эе]ксел|xlsx`;

const sheetFirst = (wish: string): LocalReply => ({
  text: `Сначала лист — потом ${wish}. Или скажи: «выгрузи аналитику за сегодня».`,
});

/** Rebuilt from the stock like the other sheets, it would tell of goods. */
const FINANCES_ARE_WHOLE =
  'Финансовый отчёт собираю только целиком. За другой период скажите, например: «финансовый отчёт за неделю в excel».';

/** A wish about the last sheet: another column, another format, other parts. */
export async function editSheet(turn: Turn): Promise<LocalReply | null> {
  const { session, text, earlier } = turn;
  if (!isReportEditRequest(text)) return null;
  const sheet = currentReportSheet(session.memory, earlier);
  // Comes before the checks on the kind of sheet, so letters and financial reports can change
  // their format too.
  if (sheet && (isOtherFormatRequest(text) || (isPdfRequest(text) && !says(text, OTHER_WISHES)))) {
    const { format, name } = OTHER_FORMATS.find(({ said }) => says(text, said)) ?? { format: 'pdf', name: 'PDF' };
    return deliverSheet(turn, { ...sheet, format }, `${sheet.kind ? 'Лист' : `«${sheet.title}»`} в ${name}.`);
  }
  // A letter has no columns, shelves and days: what else is to change there is the language model's to write.
  if (sheet && !sheet.kind) return null;
  // Precedes the financial check, so a column can be added to a financial report, whose HTML is
  // extended and not rebuilt.
  if (sheet && isAddColumnRequest(text)) return addColumn(turn, sheet);
  if (sheet?.kind === 'financial') return { text: FINANCES_ARE_WHOLE };
  // Offline a missing sheet is built from nothing but this message. Online the user is asked for a
  // sheet first, or the message is passed on.
  if (sheet || isBrowserOffline()) return rebuild(turn, sheet);
  if (isAddColumnRequest(text)) return sheetFirst('колонку');
  return isPdfRequest(text) ? sheetFirst('PDF') : null;
}

function addColumn(turn: Turn, sheet: ReportSheetState): LocalReply {
  const column = requestedReportColumn(turn.text);
  if (!column) return { text: 'Какую колонку? Например: поставщик.' };
  // The column goes into the HTML for now and into `extraColumns` for later, so that a rebuild can
  // bring it back.
  const widened = {
    ...sheet,
    html: addReportColumn(sheet.html, column),
    extraColumns: joinColumnKeys(sheet.extraColumns, [column]),
    modifiers: parseReportModifiers(turn.text, {}, sheet.modifiers),
  };
  return deliverSheet(turn, widened, 'Колонка на месте.');
}

async function rebuild(turn: Turn, sheet: ReportSheetState | null): Promise<LocalReply | null> {
  const { text, workspaceId } = turn;
  const { sections } = await readWarehouse(workspaceId);
  const columns = { extra_columns: sheet?.extraColumns };
  // What the sheet shows now, read with an empty text so that it has the same form as the result
  // of `read` and can be compared with it.
  const shown = {
    modifiers: parseReportModifiers('', columns, sheet?.modifiers),
    period: sheet?.period ?? parseReportPeriod(sheet?.seedMessage ?? text),
  };
  // Also handed to `unreadWords`, which can thereby read other wordings by the same rules;
  // everything a word may change must therefore be in the result.
  const read = (said: string, now: Date) => {
    const modifiers = parseReportModifiers(said, columns, sheet?.modifiers, sections);
    // Fewer exclusions than before mean that something returns: from oil and sugar left out to
    // sugar alone is 1 < 2.
    const bringsBack = modifiers.excludeTokens.length < shown.modifiers.excludeTokens.length;
    return {
      modifiers,
      // «Верни масло» comes to the same as «верни масло сливочное», which leaves no word unread.
      broughtBack: bringsBack && said.match(BRING_BACK)?.[0],
      period: parseReportPeriod(said, now, shown.period),
      format: says(said, AS_SPREADSHEET) ? 'xlsx' : says(said, AS_PDF) ? 'pdf' : undefined,
      widens: [EVERYTHING_AGAIN, SHELF_RESET].some((words) => says(said, words)),
    };
  };
  const { modifiers, period, format, widens } = read(text, currentTime());
  const unread = [...(turn.unread ?? []), ...unreadWords(text, read)];
  // With a word not understood the model is the better reader. Without one the sheet is built all
  // the same, and the words go along in the turn.
  if (unread.length > 0 && reachesModel()) return null;
  // Nothing changed and no format named: a hint takes the place of the same sheet. «Верни всё» on
  // a whole sheet still passes, through `widens`.
  const isAsShown = JSON.stringify({ modifiers, period }) === JSON.stringify(shown);
  if (isAsShown && !widens && !format && !isPdfRequest(text)) return { text: REPORT_REBUILD_HINT };

  // `seedMessage` stays the first request, so edits do not pile up in it; their effect lives on in
  // the modifiers.
  const kept = {
    format: format ?? sheet?.format,
    extraColumns: modifiers.extraColumns,
    unread: sheet?.unread,
    seedMessage: sheet?.seedMessage,
  };
  // The first request and this edit, one per line; without a sheet it is the edit alone.
  const message = [sheet?.seedMessage, text].filter(Boolean).join('\n');
  if (sheet?.kind === 'catalog') {
    return buildAndDeliver(
      { ...turn, unread },
      {
        request: { kind: 'catalog', title: 'Остатки склада', message, period, modifiers },
        kept,
        empty: 'После правок лист пустой. Уточни полку или что вернуть.',
        ready: ({ summary }) => (summary ? `Обновила. ${summary}.` : 'Обновила остатки.'),
      },
    );
  }
  // The label is put into Russian whatever the language of the interface, since the sentences
  // around it are Russian.
  const label = inRussian(() => formatPeriodLabel(period));
  const title = sheet?.title ?? 'Сводка склада';
  // Once everything was asked for again, `ignoresLayout` is passed on from sheet to sheet, so a
  // later edit does not bring the saved layout back.
  return buildAndDeliver(
    { ...turn, unread },
    {
      request: {
        ...{ kind: 'shift', title, message, period, modifiers, handover: sheet?.handover },
        ignoresLayout: widens || sheet?.ignoresLayout,
      },
      kept,
      empty: sheet ? 'После правок лист пустой. Уточни период или фильтр полки.' : noMovementsText(label),
      ready: ({ summary }) => `${sheet ? 'Обновила' : 'Собрала'} сводку ${forPeriod(label)}: ${summary}.`,
    },
  );
}
