/*
 * Shows what an import would do before it is confirmed: totals per action, the rows with their
 * changed fields, and the confirm button. The totals and the button are worked out from all the
 * rows, even while the list shows just the first part. Whether the list is expanded is decided by
 * the parent through showsAll, so the component itself keeps no state.
 */
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { EXCHANGE_FIELD_LABELS, type ExchangeEntity, exchangeFields } from './csv/csvFields.ts';
import { EXCHANGE_ACTION_LABELS } from './exchangeVocabulary.ts';
import type { ExchangePreview } from './teamExchange.ts';

/**
 * With 21 rows the list stops at 20 and the "show all" button appears; with exactly 20 it does
 * not.
 */
const FIRST_ROWS = 20;

interface CsvPreviewProps {
  preview: ExchangePreview;
  entity: ExchangeEntity;
  showsAll: boolean;
  onShowAll: () => void;
  onConfirm: () => void;
}

/**
 * Confirming is all or nothing: one conflict disables the button, however many other rows are
 * ready. It is disabled as well when each row is unchanged, and for an empty preview, where 0
 * unchanged equals 0 rows.
 */
export function CsvPreview({ preview: { rows }, entity, showsAll, onShowAll, onConfirm }: CsvPreviewProps) {
  const { tx } = useLanguage();
  // Takes any string because Object.entries types the label keys as plain strings.
  const count = (action: string) => rows.filter((row) => row.action === action).length;
  const hasConflict = count('conflict') > 0;
  return (
    <>
      <ul className="grid grid-cols-2 gap-x-3 gap-y-1 font-semibold text-small">
        {Object.entries(EXCHANGE_ACTION_LABELS).map(([action, label]) => (
          <li key={action} className={action === 'conflict' && hasConflict ? 'text-warning' : undefined}>
            {tx(label)}: {count(action)}
          </li>
        ))}
      </ul>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: a keyboard can scroll only what takes the focus */}
      <ul tabIndex={0} className="max-h-80 divide-y divide-border overflow-y-auto rounded-control border border-border">
        {(showsAll ? rows : rows.slice(0, FIRST_ROWS)).map((row) => (
          <PreviewRow key={row.external_id} row={row} entity={entity} />
        ))}
      </ul>
      {!showsAll && rows.length > FIRST_ROWS && (
        <Button variant="secondary" onClick={onShowAll}>
          {tx('Показать все записи')}
        </Button>
      )}
      {hasConflict && (
        <p className="text-small text-warning">
          {tx(
            'Есть изменения с обеих сторон или удалённые записи. Согласуйте их: выгрузите актуальные данные Dudov, внесите нужные изменения в файл и проверьте снова.',
          )}
        </p>
      )}
      <Button disabled={hasConflict || count('unchanged') === rows.length} onClick={onConfirm}>
        {tx('Подтвердить импорт')}
      </Button>
    </>
  );
}

/**
 * The ?? keeps a zero and the || catches empty text: 0 is shown as "0", while null, undefined and
 * '' all become a dash.
 */
const shownValue = (value: string | number | null | undefined) => String(value ?? '') || '—';

function PreviewRow({ row, entity }: { row: ExchangePreview['rows'][number]; entity: ExchangeEntity }) {
  const { tx } = useLanguage();
  const { action, external_id, before, after } = row;
  // Compares the displayed text, not the raw values, so null against '' or 5 against '5' is no
  // change. A row without a before lists its filled fields as "— → value". The external ID is left
  // out because it has its own line below the title.
  const changed = exchangeFields(entity).filter(
    (field) =>
      action !== 'unchanged' && field !== 'external_id' && shownValue(before?.[field]) !== shownValue(after[field]),
  );
  return (
    <li className="px-3 py-2 text-small wrap-anywhere">
      <p className="font-semibold">
        {after.title ?? after.name} ·{' '}
        <span className={action === 'conflict' ? 'text-warning' : 'text-muted'}>
          {tx(EXCHANGE_ACTION_LABELS[action])}
        </span>
      </p>
      <p className="text-caption text-muted">ID: {external_id}</p>
      {changed.map((field) => (
        <p key={field}>
          {tx(EXCHANGE_FIELD_LABELS[field])}: {shownValue(before?.[field])} → {shownValue(after[field])}
        </p>
      ))}
    </li>
  );
}
