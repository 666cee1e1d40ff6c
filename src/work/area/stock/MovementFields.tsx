/*
 * Draws the part of a movement form that says what happens, to which item and how much. The values
 * come from the form and each change goes back as a partial one, so the caller owns the state. The
 * picker's options are the goods in the order of their sections, with a choice of no item in
 * front.
 */
import { type ReactNode, useCallback, useMemo } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { formatQuantity } from '../../../core/text/formatQuantity.ts';
import { parseQuantityText } from '../../../core/text/quantityText.ts';
import { eventTypeLabel, INVENTORY_EVENT_TYPES, normalizeUnit } from '../../../core/warehouse/stockVocabulary.ts';
import type { Asset, AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { FieldLabel } from '../../../ui/controls/FieldLabel.tsx';
import { SearchablePicker } from '../../../ui/controls/SearchablePicker.tsx';
import { Segments } from '../../../ui/controls/Segments.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import type { MovementForm } from './movementForm.ts';
import { groupItems } from './stockGroups.ts';

interface MovementFieldsProps {
  form: MovementForm;
  onChange: (fields: Partial<MovementForm>) => void;
  /** The goods to choose from. */
  assets: readonly Asset[];
  sections: readonly AssetSection[];
  itemLabel: string;
  /** The movement was begun at this item, so there is nothing to choose. */
  givenItem?: Asset;
  unit?: string;
  /** Stands beside the quantity. */
  children?: ReactNode;
}

/**
 * Has nothing but an id, so the id must be tested before its name or quantity is read.
 */
const NO_ITEM = { id: '' } as Asset;

/** What happens, to which item, and to how much of it. */
export function MovementFields(props: MovementFieldsProps) {
  const { form, onChange, assets, sections, itemLabel, givenItem, unit, children } = props;
  // Spreading the groups into concat flattens them: groups of two and three items give six
  // options, the empty one included. Memoised because typing a quantity renders this again while
  // the goods stay the same.
  const options = useMemo(
    () => [NO_ITEM].concat(...groupItems(assets, sections, false).map(({ items }) => items)),
    [assets, sections],
  );
  // Finds a section's name by id without searching the sections again for each option.
  const shelves = useMemo(() => new Map(sections.map(({ id, name }) => [id, name])), [sections]);
  // Keeps its identity until the sections change. The empty option takes its own wording, and an
  // item without a section gets no shelf name.
  const labelOf = useCallback(
    (item: Asset) => (item.id ? optionLabel(item, shelves.get(item.section_id ?? '')) : tx('— без актива —')),
    [shelves],
  );

  // With a given item there is no picker, and nothing here writes its id into the form: the caller
  // must have put it there. The quantity stays as text, so a half-typed number is not altered. The
  // unit follows the typed amount, with 1 as the fallback, and its place stays blank when the unit
  // is undefined.
  return (
    <>
      <FieldLabel>{tx('Тип операции')}</FieldLabel>
      {/* A phone's keyboard leaves little room: what is being booked stays in view while the rest is typed. */}
      <div data-stays className="sticky -top-1 z-10 -mx-4 -mt-3 bg-bg px-4 py-1 sm:-mx-5 sm:px-5">
        <Segments<string>
          tall
          label={tx('Тип операции')}
          options={INVENTORY_EVENT_TYPES.map((value) => ({ value, label: eventTypeLabel(value) }))}
          value={form.type}
          onChange={(type) => onChange({ type })}
        />
      </div>
      <div>
        <FieldLabel>{itemLabel}</FieldLabel>
        {givenItem ? (
          <p className="font-semibold wrap-anywhere">{givenItem.name}</p>
        ) : (
          <SearchablePicker
            label={itemLabel}
            options={options}
            labelOf={labelOf}
            value={form.assetId}
            onChange={(assetId) => onChange({ assetId })}
          />
        )}
      </div>
      <div className="grid grid-cols-[repeat(auto-fit,minmax(9.5rem,1fr))] items-end gap-2">
        <Field label={tx('Количество')}>
          {(id) => (
            <span className="relative block">
              <TextInput
                id={id}
                inputMode="decimal"
                value={form.quantity}
                onChange={(quantity) => onChange({ quantity })}
                className="pr-20"
              />
              <span className="pointer-events-none absolute top-1/2 right-2.5 max-w-17 -translate-y-1/2 truncate text-muted text-small">
                {unit !== undefined && normalizeUnit(unit, parseQuantityText(form.quantity, 1))}
              </span>
            </span>
          )}
        </Field>
        {children}
      </div>
    </>
  );
}

/**
 * Joins shelf, name and amount. Without a shelf the first part drops out together with its
 * separator, leaving name and amount.
 */
function optionLabel({ name, quantity, unit }: Asset, shelf: string | undefined): string {
  const amount = `${formatQuantity(quantity)} ${normalizeUnit(unit, quantity)}`;
  return [shelf, name, amount].filter(Boolean).join(' · ');
}
