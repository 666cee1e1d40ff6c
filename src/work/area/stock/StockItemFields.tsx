/*
 * Draws the inputs of a stock item's form and holds no state of its own. Values are read from
 * `form`, and each edit goes straight up through `onChange` as a partial form with the one changed
 * field, to come back down as a new `form`. Two local helpers build the selects and the number
 * inputs, so these share one way of binding a field by its name. `start` serves just to build the
 * option lists, which therefore stay the same while the user edits.
 */
import { tx } from '../../../core/i18n/translate.ts';
import type { SelectOption } from '../../../core/text/selectOptions.ts';
import { sectionOptions } from '../../../core/warehouse/stockItems.ts';
import type { AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { Select } from '../../../ui/controls/Select.tsx';
import { TextArea } from '../../../ui/controls/TextArea.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import { CollapsibleSection } from '../../../ui/layout/CollapsibleSection.tsx';
import { categoryOptions, statusOptions, unitOptions } from './itemLabels.ts';
import { SerialNumbersEditor } from './SerialNumbersEditor.tsx';
import type { StockItemForm } from './stockItemForm.ts';

interface StockItemFieldsProps {
  form: StockItemForm;
  /** What the form began with. */
  start: StockItemForm;
  /**
   * Gets only the field that changed, so the receiver has to merge it into the form and not
   * replace the form with it.
   */
  onChange: (fields: Partial<StockItemForm>) => void;
  /**
   * With an empty list the section select isn't drawn at all.
   */
  sections: readonly AssetSection[];
  sectionLabel: string;
}

/** Everything about an item but its name. */
export function StockItemFields({ form, start, onChange, sections, sectionLabel }: StockItemFieldsProps) {
  // The unit, status and category options are built from `start`, not from `form`. An unusual
  // stored unit such as «мешок» thus stays on offer after another one is picked; built from the
  // current value, the list would lose it at the first change.
  const select = (label: string, field: 'unit' | 'sectionId' | 'status' | 'category', options: SelectOption[]) => (
    <Field label={label}>
      {(id) => (
        <Select id={id} value={form[field]} options={options} onChange={(value) => onChange({ [field]: value })} />
      )}
    </Field>
  );
  // The text goes into the form as typed, without parsing, so a half-written number isn't altered
  // under the cursor. `inputMode` merely suggests a keyboard and rejects nothing.
  const number = (label: string, field: 'quantity' | 'minQuantity', placeholder?: string) => (
    <Field label={label}>
      {(id) => (
        <TextInput
          id={id}
          inputMode="decimal"
          value={form[field]}
          onChange={(text) => onChange({ [field]: text })}
          placeholder={placeholder}
        />
      )}
    </Field>
  );

  return (
    <>
      <div className="grid grid-cols-2 gap-x-2 gap-y-3">
        {number(tx('Количество'), 'quantity')}
        {select(tx('Ед. измерения'), 'unit', unitOptions(start.unit))}
        {sections.length > 0 && (
          <div className="col-span-full">{select(sectionLabel, 'sectionId', sectionOptions(sections))}</div>
        )}
      </div>
      <CollapsibleSection title={tx('Описание и характеристики')}>
        <div className="flex flex-col gap-3">
          <Field label={tx('Описание')}>
            {(id) => (
              <TextArea
                id={id}
                rows={2}
                value={form.description}
                onChange={(description) => onChange({ description })}
                placeholder={tx('Что стоит знать об этой вещи')}
              />
            )}
          </Field>
          <div className="grid grid-cols-[repeat(auto-fit,minmax(10rem,1fr))] gap-x-2 gap-y-3">
            {select(tx('Статус'), 'status', statusOptions(start.status))}
            {select(tx('Категория'), 'category', categoryOptions(start.category))}
          </div>
          {number(tx('Предупредить, если осталось меньше'), 'minQuantity', tx('Не задано'))}
          <SerialNumbersEditor values={form.serials} onChange={(serials) => onChange({ serials })} />
        </div>
      </CollapsibleSection>
    </>
  );
}
