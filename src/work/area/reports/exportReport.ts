/*
 * Builds a report, turns it into a PDF or Excel file, saves it on the device and then tries to put
 * a copy into the document library. The order matters: an error before the download rejects the
 * whole export, while trouble with the library afterwards only changes the answer to false. The
 * kind of report picks the builder, and the ticked parts matter to the stock statement alone.
 */
import { downloadBlob } from '../../../core/files/downloadBlob.ts';
import { uploadWorkspaceFile } from '../../../core/files/uploadWorkspaceFile.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { newUuid } from '../../../core/records/ids.ts';
import type { ReportPeriod } from '../../../core/time/moscowDays.ts';
import type { GeneratedDocumentFile } from '../../../reports/export/documentBlocks.ts';
import { generateDocumentFile } from '../../../reports/export/generateDocumentFile.ts';
import { buildFinancialReport } from '../../../reports/financialReport.ts';
import { defaultReportModifiers, type ReportPart } from '../../../reports/modifiers/modifierRecord.ts';
import { formatPeriodLabel } from '../../../reports/period/periodLabels.ts';
import type { ReportDocument } from '../../../reports/reportDocument.ts';
import { buildStockSheet } from '../../../reports/stockSheet.ts';
import type { ReportWarehouse } from '../../../reports/warehouseRows.ts';
import { buildWarehouseStatement } from '../../../reports/warehouseStatement.ts';
import { insertDocument } from '../documents/insertDocument.ts';

export interface ReportSource {
  /**
   * Tells the builders whose data to report, and the library where the copy belongs.
   */
  workspaceId: string;
  /** Not cut to the period: balances of a past day need the movements after it. Read anew when it is missing. */
  data?: ReportWarehouse;
  period: ReportPeriod;
}

export interface ReportChoice {
  /**
   * Also written into the library record as part of its source.
   */
  kind: 'financial' | 'shift' | 'stock';
  /** What a statement of the stock shows. */
  parts: Record<ReportPart, boolean>;
}

export type ReportFormat = 'pdf' | 'xlsx';

/** Saves a report on the device. Says whether the document library has it too. */
export async function exportReport(source: ReportSource, choice: ReportChoice, format: ReportFormat): Promise<boolean> {
  const report = await buildReport(source, choice);
  // A missing report and one without content both end here, before a file is made, so a failed
  // build leaves nothing on the device or in the library.
  if (!report?.content) throw new Error(tx('Не удалось сформировать отчёт — нет данных.'));
  const file = await generateDocumentFile(report.title, format, report.content);
  downloadBlob(file.blob, `${report.filename}.${file.ext}`);
  // Without a network no upload is tried, and the saved file is all there is.
  if (isBrowserOffline()) return false;
  // By now the user has the file, so a failed upload or insert must not look like a failed export.
  // False means only that the library has no copy.
  return storeInLibrary(source.workspaceId, report.title, file, choice).catch(() => false);
}

function buildReport(source: ReportSource, { kind, parts }: ReportChoice): Promise<ReportDocument | null> {
  const period = formatPeriodLabel(source.period);
  // The common base for the stock sheet and the statement; the financial report is built from the
  // source alone. Spreading the defaults makes a new object, so the override doesn't touch them.
  const modifiers = { ...defaultReportModifiers(), hideBudget: true };
  switch (kind) {
    case 'financial':
      return buildFinancialReport(source);
    case 'stock': {
      const title = tx('Инвентаризационная опись остатков · {period}', { period });
      return buildStockSheet({ ...source, message: 'остатки', title, modifiers });
    }
    // The ticks say what to show and the modifiers what to hide, hence the negations. With `in`
    // and `left` ticked and `out` not, `hideOut` is true and the other two are false.
    case 'shift':
      return buildWarehouseStatement({
        ...source,
        message: 'выписка',
        title: tx('Складская выписка · {period}', { period }),
        modifiers: { ...modifiers, hideIn: !parts.in, hideOut: !parts.out, hideLeft: !parts.left },
      });
  }
}

/**
 * The upload has to come first, because the record stores the path it gives. Without a path no
 * record is written, so the library doesn't list a document that has no file.
 */
async function storeInLibrary(workspaceId: string, title: string, file: GeneratedDocumentFile, { kind }: ReportChoice) {
  const { path } = await uploadWorkspaceFile(file.blob, 'generated', file.file.name, workspaceId);
  if (!path) return false;
  await insertDocument({
    id: newUuid(),
    workspace_id: workspaceId,
    parent_id: null,
    title: title.trim(),
    format: file.ext,
    content: file.storedContent,
    file_url: path,
    file_size: file.blob.size,
    source_message: `аналитика: ${kind}`,
  });
  return true;
}
