/*
 * Lays out the manual CSV exchange of one workspace as a single form: scope, export and template,
 * file, columns, preview, outcome, help and history. The component has no useState of its own.
 * useCsvExchange supplies the values and the handlers, and the controls hand their events back to
 * it. Later steps appear when their data exists: column mapping and the check button need a file,
 * the confirmation needs a preview, and the history list needs loaded entries.
 */
import Upload from 'lucide-react/icons/upload';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { FilePicker } from '../../ui/files/FilePicker.tsx';
import { Hint } from '../ProfileCard.tsx';
import { CsvColumns } from './CsvColumns.tsx';
import { CsvHelp } from './CsvHelp.tsx';
import { CsvHistory } from './CsvHistory.tsx';
import { CsvPreview } from './CsvPreview.tsx';
import { CsvScopeFields } from './CsvScopeFields.tsx';
import { OutcomeLines } from './OutcomeLines.tsx';
import { downloadExchangeCsv, TEMPLATE_RECORDS } from './teamExchange.ts';
import { useCsvExchange } from './useCsvExchange.ts';

/**
 * ExchangeSection mounts this under a key built from the team id, so choosing another team starts
 * the hook afresh instead of carrying over state from the previous team.
 */
export function CsvExchangePanel({ workspaceId }: { workspaceId: string }) {
  const { tx } = useLanguage();
  // One flight serves the whole panel: isBusy disables the fieldset, and with it the native
  // controls inside, while OutcomeLines reads the same object for its text.
  const exchange = useCsvExchange(workspaceId);
  const { flight, scope, file, preview, history } = exchange;
  // A source made of spaces counts as missing and blocks export, file picking, checking and
  // history. The template button ignores this flag, since it downloads a fixed sample record for
  // the chosen entity.
  const lacksSource = !scope.source.trim();

  // The file picker passes on just the first picked file. The check button is primary until a
  // preview exists, then turns secondary.
  return (
    <fieldset disabled={flight.isBusy} className="flex min-w-0 flex-col gap-3">
      <CsvScopeFields scope={scope} onChange={exchange.changeScope} />
      <div className="grid gap-2 sm:grid-cols-2">
        <Button variant="secondary" disabled={lacksSource} onClick={exchange.exportRecords}>
          {tx('Выгрузить из Dudov')}
        </Button>
        <Button variant="secondary" onClick={() => downloadExchangeCsv(scope, [TEMPLATE_RECORDS[scope.entity]], true)}>
          {tx('Скачать шаблон')}
        </Button>
      </div>
      <Hint>
        {tx(
          'Выгружаются все активные записи выбранного типа в этой команде, до 500 записей. Служебную колонку _doroz_csv не сопоставляйте с полями внешней системы.',
        )}
      </Hint>
      <FilePicker
        label={tx('Файл для обмена')}
        accept=".csv,.tsv,text/csv,text/tab-separated-values"
        onFiles={([picked]) => exchange.pickFile(picked)}
      >
        {(open) => (
          <button
            type="button"
            disabled={lacksSource}
            onClick={open}
            className="flex flex-col items-center gap-1 rounded-card border border-border border-dashed p-4 enabled:hover:border-accent disabled:opacity-40"
          >
            <Upload size={20} aria-hidden className="text-accent-text" />
            <span className="font-semibold">{tx('Загрузить в Dirud')}</span>
            <span className="text-muted text-small">{tx('CSV / TSV · UTF-8 · до 2 МБ и 500 записей')}</span>
          </button>
        )}
      </FilePicker>
      {file && (
        <>
          <CsvColumns file={file} entity={scope.entity} onChange={exchange.mapColumns} />
          <Button variant={preview ? 'secondary' : 'primary'} disabled={lacksSource} onClick={exchange.check}>
            {tx('Проверить изменения')}
          </Button>
        </>
      )}
      {preview && (
        <CsvPreview
          preview={preview}
          entity={scope.entity}
          showsAll={exchange.showsAll}
          onShowAll={exchange.showAll}
          onConfirm={exchange.confirm}
        />
      )}
      <OutcomeLines flight={flight} />
      <CsvHelp provider={scope.provider} />
      <Button variant="secondary" disabled={lacksSource} onClick={exchange.loadHistory}>
        {tx('Журнал завершённых обменов')}
      </Button>
      {history && <CsvHistory entries={history} />}
    </fieldset>
  );
}
