/*
 * Turns the chosen report and a format into a file and tells the outcome in a toast. The choice
 * lives in state here, the busy flag comes from the action, and the exporter receives the source,
 * the choice and the format together.
 */
import { useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { useAction } from '../../../ui/controls/useAction.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import type { ReportChoice, ReportFormat, ReportSource } from './exportReport.ts';

export type ReportExport = ReturnType<typeof useReportExport>;

/** The chosen report and its one running export. Both outlive the form, which goes while another period is counted. */
export function useReportExport(source: ReportSource) {
  const toast = useToast();
  const { isBusy, run } = useAction();
  const [choice, setChoice] = useState<ReportChoice>({ kind: 'financial', parts: { in: true, out: true, left: true } });

  const download = (format: ReportFormat) =>
    run(tx('Не удалось выгрузить отчёт'), async () => {
      // Loaded at the first download, so its code is not needed to show the form. As this happens
      // inside the action, a failed load is handled like a failed export.
      const { exportReport } = await import('./exportReport.ts');
      const isStored = await exportReport(source, choice, format);
      // Matters for a PDF alone: a spreadsheet has the same message whatever the exporter returns.
      const pdfText = isStored ? tx('PDF сформирован и сохранён в Документах') : tx('PDF скачан на устройство');
      const text = format === 'pdf' ? pdfText : tx('Таблица Excel (.xlsx) сформирована и скачана');
      toast.success(text, undefined, undefined, 'upload');
    });

  return { choice, setChoice, isBusy, download };
}
