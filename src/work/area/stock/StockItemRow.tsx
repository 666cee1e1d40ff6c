/*
 * Draws one stock item as a row of a section: name, category, status, quantity and a menu of
 * actions. The row decides nothing about the stock itself; clicks and menu choices go to the
 * callbacks, and a missing callback takes its action away. A single tone, worked out from the
 * stock level, drives the coloured edge, the warning text and the colour of the quantity, so the
 * three can't disagree. The marks spread on the outer element are what `itemDropTargetAt` later
 * reads to find where a dragged item would land.
 */
import TriangleAlert from 'lucide-react/icons/triangle-alert';
import { tx } from '../../../core/i18n/translate.ts';
import { formatQuantity } from '../../../core/text/formatQuantity.ts';
import { isLowStock } from '../../../core/warehouse/stockItems.ts';
import { normalizeUnit } from '../../../core/warehouse/stockVocabulary.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { mergeClassNames } from '../../../ui/controls/classNames.ts';
import { RowMenu } from '../../../ui/controls/RowMenu.tsx';
import { Tag, TONE_TEXT_CLASS } from '../../../ui/controls/Tag.tsx';
import { CHOSEN_ROW_CLASS, ROW_TITLE_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { itemMarks } from './itemDropTarget.ts';
import { categoryLabel, isLongName, statusLabel } from './itemLabels.ts';
import { RowEdge } from './RowEdge.tsx';

interface StockItemRowProps {
  asset: Asset;
  sectionKey: string;
  /**
   * Undefined for the last row of a section. A drop on the lower half of a row goes before this
   * item, or to the end of the section when there is none.
   */
  nextId?: string;
  /** Its card is open. */
  isOpen: boolean;
  dragging: boolean;
  /** None for an item of a past day that is deleted by now. */
  onClick?: () => void;
  /**
   * Called with 'received' or 'written_off' from the menu. Without it neither of these two actions
   * is offered.
   */
  onQuick?: (eventType: string) => void;
  onDelete?: () => void;
}

export function StockItemRow(props: StockItemRowProps) {
  const { asset, sectionKey, nextId, isOpen, dragging, onClick, onQuick, onDelete } = props;
  // Being low comes first, then the quantity picks the degree: a low item with 0 left gets
  // 'danger', one with 2 left gets 'warning'. An item that isn't low gets null even at 0, and then
  // the edge, the warning text and the colour all drop out.
  const tone = isLowStock(asset) ? (asset.quantity <= 0 ? 'danger' : 'warning') : null;
  // Null along with the tone. The template string that uses it below is drawn only when there is a
  // tone, so the word "null" can't end up among the classes.
  const toneClass = tone && TONE_TEXT_CLASS[tone];
  // `touch-pan-y` leaves vertical scrolling to the browser while sideways moves reach the page's
  // own handlers, and `select-none` with the callout rule keeps a long press from selecting text
  // or opening the system menu. The menu sits under `data-no-drag`, apart from the part of the row
  // that can be dragged.
  return (
    <article
      {...itemMarks(sectionKey, asset.id, nextId)}
      className={mergeClassNames(
        '@container relative flex touch-pan-y select-none items-center gap-3 pl-3 [-webkit-touch-callout:none] hover:bg-accent/4',
        (isOpen || dragging) && CHOSEN_ROW_CLASS,
        dragging && 'opacity-45',
      )}
    >
      {tone && <RowEdge tone={tone} />}
      <div
        className={mergeClassNames(
          'flex min-w-0 flex-1 items-center gap-x-3 py-2',
          isLongName(asset.name) && '@max-xs:flex-col @max-xs:items-stretch',
        )}
      >
        <div className="grid min-w-0 flex-1 items-center gap-x-4 @2xl:grid-cols-2">
          <h3>
            <button
              type="button"
              aria-current={isOpen || undefined}
              disabled={!onClick}
              onClick={onClick}
              className={ROW_TITLE_CLASS}
            >
              {asset.name}
            </button>
          </h3>
          <p className="flex flex-wrap items-center gap-x-2 text-muted text-small">
            <span className="@2xl:min-w-24">{categoryLabel(asset.category)}</span>
            {asset.status !== 'available' && (
              <Tag tone={asset.status === 'maintenance' ? 'warning' : 'quiet'}>{statusLabel(asset.status)}</Tag>
            )}
            {tone && (
              <span className={`flex items-center gap-1 whitespace-nowrap font-medium ${toneClass}`}>
                <TriangleAlert size={13} aria-hidden />
                {tx(tone === 'danger' ? 'Закончились (0)' : 'Ниже минимума')}
              </span>
            )}
          </p>
        </div>
        <p className="shrink-0 whitespace-nowrap text-right @2xl:min-w-32">
          <span className={mergeClassNames('font-semibold text-title', toneClass)}>
            {formatQuantity(asset.quantity)}
          </span>{' '}
          <span className="inline-block text-left text-muted text-small @2xl:min-w-16">
            {normalizeUnit(asset.unit, asset.quantity)}
          </span>
        </p>
      </div>
      <div data-no-drag className="relative -ml-3 min-w-3">
        <RowMenu
          label={tx('Действия с позицией {name}', { name: asset.name })}
          actions={[
            onQuick && { label: tx('Приход'), onClick: () => onQuick('received') },
            onQuick && { label: tx('Списание'), onClick: () => onQuick('written_off') },
            onDelete && { label: tx('Удалить'), danger: true, onClick: onDelete },
          ]}
        />
      </div>
    </article>
  );
}
