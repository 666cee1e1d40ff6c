/*
 * Shows the latest entries of a space's activity log with a search, domain chips, and exports to
 * CSV and JSON. Entries are loaded once, worded into lines, and then filtered in memory on each
 * render, so typing or choosing a chip asks nothing of the server. The list, the footer's count
 * and the CSV file share the filtered lines, while the archive is made from the space itself.
 * Search, chip and unfolded row are state of this dialog and end with it.
 */
import Download from 'lucide-react/icons/download';
import { useMemo, useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { SearchField } from '../../../ui/controls/SearchField.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';
import { ListSurface } from '../../../ui/layout/ListSurface.tsx';
import { CHIP_ACTIVE_CLASS, CHIP_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { RefreshButton } from '../RefreshButton.tsx';
import { HistoryRow } from './HistoryRow.tsx';
import { filterHistory, type HistoryLine, historyLine, readHistory } from './historyLines.ts';
import { ACTIVITY_DOMAINS } from './historyVocabulary.ts';
import { exportAuditCsv, exportWorkspaceArchive } from './workspaceExport.ts';

interface WorkspaceHistoryDialogProps {
  /**
   * The reports tab also sets this to false when it stops being active. The dialog stays mounted
   * then, so the search and the chosen chip are still there on return.
   */
  open: boolean;
  onClose: () => void;
  workspaceId: string;
  /**
   * Shown under the title and handed to the archive export.
   */
  workspaceName: string;
}

/** Who changed what and when. Created anew for each opening. */
export function WorkspaceHistoryDialog({ open, onClose, workspaceId, workspaceName }: WorkspaceHistoryDialogProps) {
  // Gets no more entries than `readHistory` asks for, and the search, the chips and the totals
  // below know only these.
  const history = useLoader({ key: workspaceId, read: () => readHistory(workspaceId) });
  const archive = useAction();
  // Kept apart from `history.trouble`, as the archive can fail while the loaded list stays usable.
  const [hasArchiveFailed, setHasArchiveFailed] = useState(false);
  const [search, setSearch] = useState('');
  // 'all' is no domain but a value that `filterHistory` knows, so no key in `ACTIVITY_DOMAINS` may
  // take it.
  const [domain, setDomain] = useState('all');
  // A single id means that at most one row is unfolded: opening another closes the first.
  // Filtering doesn't clear it, so a row that was hidden by the search comes back unfolded.
  const [openId, setOpenId] = useState<string | null>(null);
  // Wording every entry again at each keystroke would be wasted work, so it depends on the loaded
  // data alone.
  const lines = useMemo(() => history.data?.map(historyLine) ?? [], [history.data]);
  // With 100 lines loaded and 7 matching, the footer says 7 of 100 and the CSV file gets those 7.
  const shown = filterHistory(lines, domain, search);

  // The flag is cleared first, so that the alert of an earlier attempt doesn't stand beside a new
  // one. The first callback records a failure and the second does the work.
  const saveArchive = () => {
    setHasArchiveFailed(false);
    return archive.run(
      () => setHasArchiveFailed(true),
      () => exportWorkspaceArchive(workspaceId, workspaceName),
    );
  };
  // Both have to go back, since either the search or the chip alone can leave the list empty.
  const showAll = () => {
    setSearch('');
    setDomain('all');
  };
  // The reload is returned, which lets the refresh button have its result.
  const refresh = () => {
    setHasArchiveFailed(false);
    return history.reload();
  };

  // The note about an empty list waits for `history.data`, because `lines` is already an empty
  // array during the first load. Its button appears only when the filters hide something: 0 shown
  // of 40 offers it, 0 of 0 doesn't.
  return (
    <SheetDialog
      open={open}
      onClose={onClose}
      title={tx('История пространства')}
      subtitle={<p className="truncate text-muted text-small">{workspaceName}</p>}
      sheetClassName="h-[min(88dvh,48rem)] sm:max-w-2xl"
      footer={
        <div className="flex flex-wrap justify-between gap-x-4 text-caption text-muted">
          <p>{tx('Показано {shown} из {total} событий', { shown: shown.length, total: lines.length })}</p>
          <p>{tx('Последние 100 событий этого пространства')}</p>
        </div>
      }
    >
      <p className="text-muted text-small">{tx('Кто, когда и что изменил — включая действия Dudov')}</p>
      <div className="my-1 flex flex-wrap items-center gap-2">
        <Button
          size="sm"
          variant="secondary"
          disabled={archive.isBusy || shown.length === 0}
          onClick={() => exportAuditCsv(shown)}
        >
          <Download size={16} aria-hidden className="max-[359px]:hidden" />
          {tx('Экспорт CSV')}
        </Button>
        <Button
          size="sm"
          variant="secondary"
          className="mr-auto"
          title={tx('Полный архив данных организации')}
          disabled={archive.isBusy}
          onClick={saveArchive}
        >
          <Download size={16} aria-hidden className="max-[359px]:hidden" />
          {tx('Архив JSON')}
        </Button>
        <RefreshButton label={tx('Обновить')} onRefresh={refresh} />
      </div>
      <SearchField
        compact
        allTabs={false}
        value={search}
        onChange={setSearch}
        placeholder={tx('Поиск по автору, действию, объекту или деталям...')}
      />
      <DomainChips lines={lines} chosen={domain} onChoose={setDomain} />
      {(history.trouble || hasArchiveFailed) && (
        <p role="alert" className="mb-2 text-danger text-small">
          {tx('Не удалось загрузить историю. Повторите попытку.')}
        </p>
      )}
      {history.isLoading && (
        <p className="flex items-center justify-center gap-2 py-12 text-muted">
          <InlineLoader /> {tx('Загрузка журнала аудита...')}
        </p>
      )}
      {history.data && shown.length === 0 && (
        <div className="flex flex-col items-center gap-4 py-12 text-muted">
          <p>{tx('Записей в журнале не найдено')}</p>
          {shown.length < lines.length && (
            <Button variant="secondary" onClick={showAll}>
              {tx('Показать все записи')}
            </Button>
          )}
        </div>
      )}
      <ListSurface>
        {shown.map((line) => (
          <HistoryRow
            key={line.id}
            line={line}
            open={line.id === openId}
            onToggle={() => setOpenId(line.id === openId ? null : line.id)}
          />
        ))}
      </ListSurface>
    </SheetDialog>
  );
}

interface DomainChipsProps {
  /**
   * All loaded lines, not the filtered ones; otherwise the counts would change with each letter of
   * the search.
   */
  lines: readonly HistoryLine[];
  chosen: string;
  onChoose: (domain: string) => void;
}

function DomainChips({ lines, chosen, onChoose }: DomainChipsProps) {
  const domains = ACTIVITY_DOMAINS.map(({ key, label, context }) => ({ key, label: tx(label, { context }) }));
  // Each count is the size of the list that the chip would give without a search. Empty domains
  // are left out, but the chosen one stays even at 0, as after a refresh, so that the pressed chip
  // doesn't vanish. Lines of an unknown domain count under 'all' only: of 10 lines with 6 in
  // finance, 3 in tasks and 1 unknown, the chips say 10, 6 and 3.
  const chips = [{ key: 'all', label: tx('Все') }, ...domains]
    .map(({ key, label }) => ({ key, label, count: filterHistory(lines, key, '').length }))
    .filter(({ key, count }) => count > 0 || key === 'all' || key === chosen);
  return (
    <div className="-mx-4 flex gap-2 overflow-x-auto px-4 py-2 [scrollbar-width:none] sm:flex-wrap">
      {chips.map(({ key, label, count }) => (
        <button
          key={key}
          type="button"
          aria-pressed={key === chosen}
          onClick={() => onChoose(key)}
          className={`${CHIP_CLASS} ${key === chosen ? CHIP_ACTIVE_CLASS : ''}`}
        >
          {label} ({count})
        </button>
      ))}
    </div>
  );
}
