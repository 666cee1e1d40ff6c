/*
 * Lets a person match the columns of a chosen file to the fields of the exchanged entity. The
 * mapping belongs to the parent and arrives inside file, keyed by field with a column heading as
 * the value; each select shows its own entry and reports a change through onChange.
 */
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Field } from '../../ui/controls/Field.tsx';
import { Select } from '../../ui/controls/Select.tsx';
import { Hint } from '../ProfileCard.tsx';
import {
  type ColumnMapping,
  EXCHANGE_FIELD_LABELS,
  type ExchangeEntity,
  exchangeFields,
  isRequiredField,
} from './csv/csvFields.ts';
import type { ChosenFile } from './useCsvExchange.ts';

interface CsvColumnsProps {
  file: ChosenFile;
  entity: ExchangeEntity;
  /**
   * Receives only the field that changed, so the parent has to merge it into the mapping;
   * replacing the mapping would drop the other fields.
   */
  onChange: (changes: ColumnMapping) => void;
}

export function CsvColumns({ file, entity, onChange }: CsvColumnsProps) {
  const { tx } = useLanguage();
  // The first option has the same value as the fallback used below for a field absent from the
  // mapping, so such a field shows as not loaded. A column is chosen by its heading text and not
  // by its position.
  const options = [{ value: '', label: tx('Не загружать') }, ...file.headers.map((value) => ({ value, label: value }))];
  return (
    <>
      <div>
        <p className="font-semibold wrap-anywhere">
          {file.name} · {file.records.length}
        </p>
        <Hint>{tx('Сопоставьте колонки. Несопоставленные поля существующих записей сохранятся.')}</Hint>
      </div>
      <div className="grid grid-cols-2 items-end gap-3">
        {exchangeFields(entity).map((field) => (
          <Field key={field} label={tx(EXCHANGE_FIELD_LABELS[field]) + (isRequiredField(field) ? ' *' : '')}>
            {(id) => (
              <Select
                id={id}
                value={file.mapping[field] ?? ''}
                options={options}
                onChange={(heading) => onChange({ [field]: heading })}
              />
            )}
          </Field>
        ))}
      </div>
    </>
  );
}
