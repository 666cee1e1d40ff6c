/*
 * Shows deleted rows as one hairlined surface through `LongList`, with a button beside the title
 * that hands its row to `onRestore`. Without `onRestore` the titles stand alone.
 */
import { tx } from '../../core/i18n/translate.ts';
import { Button } from '../controls/Button.tsx';
import { LongList } from './LongList.tsx';
import { CARD_TITLE_CLASS } from './surfaceClasses.ts';

interface TrashedRowsProps<Row> {
  rows: readonly Row[];
  /** Missing for those who may only read. */
  onRestore?: (row: Row) => void;
  busy: boolean;
}

export function TrashedRows<Row extends { id: string; title: string }>({
  rows,
  onRestore,
  busy,
}: TrashedRowsProps<Row>) {
  // The estimate of 57 is the row's least height, the 56 pixels of `min-h-14`, and the one pixel
  // of `SurfaceRow`'s top border.
  return (
    <LongList surface rows={rows} rowHeight={57}>
      {(row) => (
        <div className="flex min-h-14 items-center gap-3 px-3 py-2">
          <h3 className={`${CARD_TITLE_CLASS} min-w-0 flex-1`}>{row.title}</h3>
          {onRestore && (
            <Button size="sm" variant="secondary" disabled={busy} onClick={() => onRestore(row)}>
              {tx('Восстановить')}
            </Button>
          )}
        </div>
      )}
    </LongList>
  );
}
