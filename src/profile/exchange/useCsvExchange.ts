/*
 * Keeps the state of a CSV exchange panel and the steps that change it. An import goes from a
 * picked file over column mapping and a check to a confirmation; export and history need no file.
 * The asynchronous steps run through the shared `flight`, which also keeps their outcome line.
 * Changing the scope, mapping or file drops the results that depended on it.
 */
import { useRef, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { newUuid } from '../../core/records/ids.ts';
import { autoMapExchangeColumns, type ColumnMapping, type ExchangeCsvRow, type ParsedCsv } from './csv/csvFields.ts';
import { readExchangeFile } from './csv/csvReader.ts';
import { validateExchangeRows } from './csv/csvValidate.ts';
import {
  callTeamExchange,
  downloadExchangeCsv,
  type ExchangeHistoryEntry,
  type ExchangePreview,
  type ExchangeScope,
} from './teamExchange.ts';
import { useSingleFlight } from './useSingleFlight.ts';

export type ChosenFile = ParsedCsv & { name: string; mapping: ColumnMapping };

/** A preview holds only for the scope, file and mapping that made it. Its id makes a repeated import harmless. */
interface Checked {
  rows: ExchangeCsvRow[];
  preview: ExchangePreview;
  requestId: string;
}

export function useCsvExchange(workspaceId: string) {
  const flight = useSingleFlight(tx('Не удалось завершить обмен. Повторите попытку.'));
  const [scope, setScope] = useState<ExchangeScope>({ workspaceId, provider: '1c', source: '', entity: 'assets' });
  const [file, setFile] = useState<ChosenFile | null>(null);
  const [checked, setChecked] = useState<Checked | null>(null);
  const [history, setHistory] = useState<ExchangeHistoryEntry[] | null>(null);
  const [showsAll, setShowsAll] = useState(false);
  /** Outlives a failed export, so that the next try is the same request. */
  const exportId = useRef<string | null>(null);

  // Forgetting the export id makes the next export a new request, which is right once the scope
  // has changed or an export has succeeded.
  function dropResults() {
    setChecked(null);
    setHistory(null);
    exportId.current = null;
  }

  function reset() {
    dropResults();
    setShowsAll(false);
    flight.clear();
  }

  return {
    flight,
    scope,
    file,
    preview: checked?.preview,
    history,
    showsAll,
    showAll: () => setShowsAll(true),

    changeScope(changes: Partial<ExchangeScope>) {
      reset();
      if (changes.provider || changes.entity) setFile(null);
      // The order matters: a new provider empties the source, but a source given in the same
      // change overrides that.
      setScope({ ...scope, ...(changes.provider && { source: '' }), ...changes });
    },

    mapColumns(changes: ColumnMapping) {
      reset();
      setFile(file && { ...file, mapping: { ...file.mapping, ...changes } });
    },

    pickFile: (picked: File) =>
      flight.run(async () => {
        reset();
        // Cleared before reading, so a file that can't be read leaves none chosen instead of the
        // previous one.
        setFile(null);
        const parsed = await readExchangeFile(picked);
        setFile({ ...parsed, name: picked.name, mapping: autoMapExchangeColumns(parsed.headers, scope.entity) });
      }),

    check: () =>
      flight.run(async () => {
        // A check that fails must not leave an older preview open to confirmation.
        setChecked(null);
        const rows = validateExchangeRows(file!, file!.mapping, scope.entity);
        setChecked({ rows, preview: await callTeamExchange(scope, 'preview', { p_rows: rows }), requestId: newUuid() });
      }),

    confirm: () =>
      flight.run(async () => {
        // Sends the very rows that were previewed. After a failure `checked` stays, so another try
        // repeats the same request id; it needs a finished check.
        const { rows, preview, requestId } = checked!;
        const { count } = await callTeamExchange(scope, 'apply', {
          p_rows: rows,
          p_token: preview.token,
          p_request_id: requestId,
        });
        dropResults();
        setFile(null);
        return tx('Импорт завершён: {n} записей обработано.', { n: count });
      }),

    exportRecords: () =>
      flight.run(async () => {
        // Draws an id only when none is left from a failed try.
        exportId.current ??= newUuid();
        const { rows } = await callTeamExchange(scope, 'export', { p_request_id: exportId.current });
        downloadExchangeCsv(scope, rows);
        dropResults();
        return tx('Выгрузка подготовлена: {n} записей. Импортируйте файл во внешней системе.', { n: rows.length });
      }),

    // `void` makes the work give undefined, so no success line appears.
    loadHistory: () => flight.run(async () => void setHistory(await callTeamExchange(scope, 'history'))),
  };
}
