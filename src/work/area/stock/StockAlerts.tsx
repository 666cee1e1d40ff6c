/*
 * Sums up the stock problems above the list: a warning panel with a filter toggle when items run
 * low, otherwise at most a line of tags. Both layouts share the same tags for broken and
 * written-off items. The filter itself belongs to the parent, which is told of each press.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { pluralForm } from '../../../core/text/plural.ts';
import { Tag } from '../../../ui/controls/Tag.tsx';
import { SURFACE_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { hapticSelection } from '../../../ui/motion/haptics.ts';
import type { countAlerts, StockFilter } from './stockGroups.ts';

export interface StockAlertsProps {
  counts: ReturnType<typeof countAlerts>;
  filter: StockFilter;
  onFilter: (filter: StockFilter) => void;
}

/** What runs low, is broken or written off, whatever is being searched. */
export function StockAlerts({ counts: { low, broken, writtenOff }, filter, onFilter }: StockAlertsProps) {
  // A count of zero gets no tag, so the paragraph can be empty inside the panel.
  const tags = (
    <p className="flex gap-1.5">
      {broken > 0 && <Tag tone="warning">{`${tx('Сломан')}: ${broken}`}</Tag>}
      {writtenOff > 0 && <Tag>{`${tx('Списан')}: ${writtenOff}`}</Tag>}
    </p>
  );
  // With 0 low and 1 broken just the tags appear. With all three at zero the result is false,
  // which React renders as nothing.
  if (low === 0) return broken + writtenOff > 0 && <div className="pt-1.5">{tags}</div>;

  const isOnlyLow = filter === 'low_stock';
  // Any filter other than low stock switches to low stock. The next press goes to 'all', not back
  // to the filter that was set before.
  const toggle = () => {
    hapticSelection();
    onFilter(isOnlyLow ? 'all' : 'low_stock');
  };
  return (
    <div className={`${SURFACE_CLASS} mt-1 flex flex-wrap items-center gap-x-4 px-3 text-small`}>
      <div className="min-w-0 grow-999 basis-80 pt-2.5 sm:pb-2.5">
        <p className="font-semibold text-warning">
          {tx('Внимание: {n} {items} ниже неснижаемого остатка', {
            n: low,
            items: pluralForm(low, 'позиция', 'позиции', 'позиций'),
          })}
        </p>
        <p className="text-muted">{tx('Рекомендуется пополнить склад или оформить закупку материалов')}</p>
      </div>
      <div className="flex grow items-center justify-between gap-4">
        {tags}
        <button type="button" onClick={toggle} className="min-h-11 font-semibold text-accent-text">
          {tx(isOnlyLow ? 'Показать все' : 'Показать дефицит')}
        </button>
      </div>
    </div>
  );
}
