/*
 * Puts the reports tab together: the period filter feeds the data hook, and its book feeds the
 * summary, while the same period and the warehouse go to the file export. The history of the space
 * opens from a card between the two. Failure, loading and content exclude each other, but the
 * history dialog stands outside that choice and stays through a change between them.
 */
import ChevronRight from 'lucide-react/icons/chevron-right';
import History from 'lucide-react/icons/history';
import { useLayoutEffect } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { Loader } from '../../../ui/controls/Loader.tsx';
import { PeriodFilterButton } from '../../../ui/controls/PeriodFilterButton.tsx';
import { usePeriodFilter } from '../../../ui/controls/usePeriodFilter.ts';
import { useOpenedDialog } from '../../../ui/dialogs/useOpenedDialog.ts';
import { FrameSlot } from '../../../ui/layout/FrameSlot.tsx';
import { TAPPABLE_CARD_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { TotalsUnavailable } from '../TotalsUnavailable.tsx';
import type { WorkTabProps } from '../WorkAreaRoot.tsx';
import { PeriodSummary } from './PeriodSummary.tsx';
import { ReportDownloads } from './ReportDownloads.tsx';
import { useReportData } from './useReportData.ts';
import { useReportExport } from './useReportExport.ts';
import { WorkspaceHistoryDialog } from './WorkspaceHistoryDialog.tsx';

/** A period at a glance, the history of the space, and its reports as files. */
export function ReportsTab({ active, onChrome }: WorkTabProps) {
  useLanguage();
  const { currentWorkspaceId, currentWorkspace } = useWorkspace();
  // Hooks have to run on every render, so a missing id gets a fallback here instead of an early
  // return.
  const workspaceId = currentWorkspaceId ?? '';
  const period = usePeriodFilter();
  // Whatever is left in `summary` goes to `PeriodSummary` under the same names, so a field renamed
  // in the hook must be renamed in those props too.
  const { warehouse, book, hasFailed, reload, ...summary } = useReportData(workspaceId, period.range, active);
  // While `missingDay` is set, the warehouse is held back and the export gets no data from here.
  // Balances counted from part of the movements would be wrong.
  const reports = useReportExport({
    workspaceId,
    data: warehouse.missingDay ? undefined : warehouse,
    period: period.range,
  });
  // Its `asked.number` is the dialog's key: a new number makes React drop the old dialog along
  // with its search and its unfolded row.
  const history = useOpenedDialog<void>();
  // A layout effect runs before the browser paints, so the tab isn't first painted without this
  // request having been made.
  useLayoutEffect(() => onChrome({ hideSearch: true }), [onChrome]);

  // A failure wins even over a book that is already counted. The loader shows only while there is
  // no book at all, so an existing one stays visible during later counting.
  return (
    <>
      {hasFailed ? (
        <TotalsUnavailable text={tx('Не удалось загрузить отчёт. Итоги временно недоступны.')} onRetry={reload} />
      ) : (
        <FrameSlot name="chips">
          <PeriodFilterButton filter={period} />
        </FrameSlot>
      )}
      {!hasFailed && !book && (
        <div className="py-12">
          <Loader compact />
        </div>
      )}
      {!hasFailed && book && (
        <div data-tour="analytics-reports" className="mt-2 flex max-w-3xl flex-col gap-3">
          <PeriodSummary book={book} {...summary} />
          <HistoryEntry onOpen={() => history.show()} />
          <ReportDownloads reports={reports} active={active} />
        </div>
      )}
      {history.asked && (
        <WorkspaceHistoryDialog
          key={history.asked.number}
          open={history.asked.isOpen && active}
          onClose={history.close}
          workspaceId={workspaceId}
          workspaceName={currentWorkspace?.name || tx('Пространство')}
        />
      )}
    </>
  );
}

function HistoryEntry({ onOpen }: { onOpen: () => void }) {
  // A button may hold only phrasing content, hence spans styled as blocks. The explicit space
  // keeps the two texts from running together where they are read without the layout.
  return (
    <button type="button" onClick={onOpen} className={`${TAPPABLE_CARD_CLASS} flex items-center gap-3 p-3`}>
      <span aria-hidden className="grid size-11 shrink-0 place-items-center rounded-control bg-sunken text-muted">
        <History size={20} />
      </span>
      <span className="min-w-0 flex-1">
        <span className="block font-semibold">{tx('История пространства')}</span>{' '}
        <span className="block text-muted text-small">{tx('Кто, когда и что изменил — включая действия Dudov')}</span>
      </span>
      <ChevronRight size={18} aria-hidden className="shrink-0 text-muted" />
    </button>
  );
}
