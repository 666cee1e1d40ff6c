/*
 * Draws one chosen material and warns when the stock cannot cover it. It keeps no state: the row
 * comes in, and each edit leaves as a patch with the one field that changed. From the quantity
 * text and what was taken before it works out what is still needed; that decides the colours of
 * the card and which form of stock chip is shown. The operation decides which route fields appear.
 */
import Trash2 from 'lucide-react/icons/trash-2';
import { tx } from '../../../core/i18n/translate.ts';
import type { MaterialRow } from '../../../core/tasks/materials/materialRows.ts';
import { resourceLineUnit } from '../../../core/tasks/materials/resourceGroups.ts';
import { formatQuantity } from '../../../core/text/formatQuantity.ts';
import { parseQuantityText } from '../../../core/text/quantityText.ts';
import { routeFieldLabels } from '../../../core/warehouse/eventRoute.ts';
import type { PickerItem } from '../../../core/warehouse/pickerItems.ts';
import { normalizeUnit } from '../../../core/warehouse/stockVocabulary.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { QuantityStepper } from '../../../ui/controls/QuantityStepper.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import { MaterialOpChooser } from './MaterialOpChooser.tsx';

interface MaterialRowFieldsProps {
  row: MaterialRow;
  assets: readonly PickerItem[];
  /**
   * Left out when the task has taken none of this item, which counts as 0.
   */
  taken?: number;
  disabled: boolean;
  /**
   * The patch is merged into the row by its key, so fields that it does not name keep their
   * values.
   */
  onChange: (patch: Partial<MaterialRow>) => void;
  /** Another item is wanted in this row. */
  onRename: () => void;
  onRemove: () => void;
}

/** One chosen material: how much of it, what happens to it, from where and to where. */
export function MaterialRowFields(props: MaterialRowFieldsProps) {
  const { row, assets, taken = 0, disabled, onChange, onRename, onRemove } = props;
  // Not found when the stock is not loaded or no longer lists the item; then there is neither chip
  // nor warning, since nothing is known to compare with.
  const item = assets.find(({ id }) => id === row.assetId);
  // The row holds the quantity as text, as it was typed, so it is parsed before any reckoning.
  const quantity = parseQuantityText(row.qty, 1);
  // Only the rest has to come from the stock: 25 wanted with 12 already taken leaves 13. It can be
  // zero or less when the task now wants no more than it took.
  const needed = quantity - taken;
  // Having exactly enough is no shortage: a stock of 10 covers a need of 10, but not one of 13.
  const isShort = item !== undefined && item.quantity < needed;
  // The captions follow the operation. Without a target caption the target field is not drawn, and
  // the reason is asked for only when the material is written off.
  const captions = routeFieldLabels(row.op);
  return (
    <div
      data-material={row.key}
      className={`rounded-card border p-3 ${isShort ? 'border-danger/40 bg-danger/6' : 'border-border bg-card'}`}
    >
      <div className="flex items-start gap-1">
        <div className="flex min-w-0 flex-1 flex-wrap items-center gap-x-2.5">
          <button
            type="button"
            disabled={disabled}
            onClick={onRename}
            className={`min-h-11 text-left font-semibold wrap-anywhere ${isShort ? 'text-danger' : ''}`}
          >
            {row.query}
          </button>
          {item && <StockChip item={item} needed={isShort ? formatQuantity(needed) : null} />}
        </div>
        {!disabled && (
          <IconButton label={tx('Убрать')} onClick={onRemove} className="-mt-0.5 -mr-1">
            <Trash2 size={18} aria-hidden />
          </IconButton>
        )}
      </div>
      <div className="mt-2 flex flex-wrap items-center justify-between gap-x-3 gap-y-2">
        <QuantityStepper
          value={row.qty}
          unit={normalizeUnit(resourceLineUnit(row.assetId, row.query, assets), quantity)}
          disabled={disabled}
          onChange={(qty) => onChange({ qty })}
        />
        <MaterialOpChooser value={row.op} onChange={(op) => onChange({ op })} disabled={disabled} />
      </div>
      <div className="mt-3 grid grid-cols-2 gap-2.5">
        <RouteField
          label={tx(captions.source)}
          value={row.source}
          onChange={(source) => onChange({ source })}
          disabled={disabled}
        />
        {captions.target && (
          <RouteField
            label={tx(captions.target)}
            value={row.target}
            onChange={(target) => onChange({ target })}
            disabled={disabled}
          />
        )}
        {row.op === 'written_off' && (
          <RouteField
            label={tx('Причина списания')}
            value={row.reason}
            onChange={(reason) => onChange({ reason })}
            disabled={disabled}
          />
        )}
      </div>
    </div>
  );
}

/**
 * A null need means that the stock suffices, and the chip then states just what is there.
 * Otherwise the text holds the rest still needed, already formatted, and not the full quantity of
 * the row.
 */
function StockChip({ item, needed }: { item: PickerItem; needed: string | null }) {
  // Formatted once, because both forms of the chip show it.
  const have = formatQuantity(item.quantity);
  if (needed === null) {
    return (
      <span title={tx('Остаток на складе')} className="text-muted text-small">
        {tx('Склад: {qty} {unit}', { qty: have, unit: normalizeUnit(item.unit, item.quantity) })}
      </span>
    );
  }
  // With 10 in stock and 13 still needed this reads «Дефицит: склад 10 (нужно 13)»; the title says
  // the same in full words.
  return (
    <span
      title={tx('Не хватает на складе: нужно {need}, в наличии {have}', { need: needed, have })}
      className="inline-block rounded-chip bg-warning/12 px-2 py-0.5 font-medium text-caption text-warning"
    >
      {tx('Дефицит: склад {have} (нужно {need})', { have, need: needed })}
    </span>
  );
}

interface RouteFieldProps {
  label: string;
  value: string;
  onChange: (text: string) => void;
  disabled: boolean;
}

/**
 * Field hands out an id that is set on the input, which ties the two together. Value, handler and
 * disabled state pass straight through.
 */
function RouteField({ label, ...field }: RouteFieldProps) {
  return <Field label={label}>{(id) => <TextInput id={id} {...field} className="px-3" />}</Field>;
}
