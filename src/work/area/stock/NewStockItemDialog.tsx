/*
 * Collects the fields of a new stock item and adds it to the space as goods. The form lives in
 * local state and is shared by the name field and the common item fields, which both change it
 * through one function. On submit it becomes columns, is checked, placed after the existing items
 * and written; the dialog closes only after the write has succeeded.
 */
import { useState } from 'react';
import { logActivity } from '../../../core/activity/logActivity.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { addAsset } from '../../../core/warehouse/assets.ts';
import type { Asset, AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { hapticSuccess } from '../../../ui/motion/haptics.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { StockItemFields } from './StockItemFields.tsx';
import { StockSheet } from './StockSheet.tsx';
import { findItemFault, itemColumns, NEW_ITEM, placedLast, type StockItemForm } from './stockItemForm.ts';
import { useIsBusiness } from './useIsBusiness.ts';

interface NewStockItemDialogProps {
  open: boolean;
  onClose: () => void;
  workspaceId: string;
  /** The space is shared, by a team or a family. */
  isTeam: boolean;
  /**
   * Needed just to place the new item after these.
   */
  assets: readonly Asset[];
  sections: readonly AssetSection[];
}

export function NewStockItemDialog({ open, onClose, workspaceId, isTeam, assets, sections }: NewStockItemDialogProps) {
  const isBusiness = useIsBusiness();
  const toast = useToast();
  const { isBusy, run } = useAction();
  const [form, setForm] = useState(NEW_ITEM);
  // Merges into the form of the current render, so fields that change together must come in one
  // call.
  const change = (fields: Partial<StockItemForm>) => setForm({ ...form, ...fields });

  const create = () =>
    run(tx('Не удалось создать позицию'), async () => {
      // The check reads the converted columns, not the typed text. A fault is told in a toast and
      // ends the action before the write, with the dialog open and the form intact.
      const columns = itemColumns(form);
      const fault = findItemFault(columns);
      if (fault) return toast.error(fault);
      // The zero comes before the columns, so a sort order among them would win, and placedLast
      // works on the result. The kind is set last, so nothing spread before it can replace it.
      const { id, offline } = await addAsset(workspaceId, {
        ...placedLast({ sort_order: 0, ...columns }, assets),
        kind: 'goods',
      });
      const { name, category, quantity, unit } = columns;
      hapticSuccess();
      // An item kept on the device gets its own message and no activity entry here. After an
      // online write the entry is not awaited, so the dialog closes without waiting for it.
      if (offline) {
        toast.success(
          tx(isTeam ? 'Позиция в кэше. В команду — после подтверждения в задачах' : 'Позиция сохранена на устройстве'),
          name,
        );
      } else {
        toast.success(tx('Позиция создана'), name, undefined, 'create');
        void logActivity('asset', 'created', id, name, { category, quantity, unit });
      }
      onClose();
    });

  return (
    <StockSheet
      open={open}
      onClose={onClose}
      workspaceId={workspaceId}
      title={tx(isBusiness ? 'Новая позиция' : 'Новая вещь')}
      submitLabel={tx('Добавить')}
      canSubmit={form.name.trim() !== ''}
      busy={isBusy}
      onSubmit={create}
    >
      <Field label={tx('Название *')}>
        {(id) => (
          <TextInput
            id={id}
            value={form.name}
            onChange={(name) => change({ name })}
            placeholder={tx(isBusiness ? 'Например: Кабель ВВГ-Пнг 3х2.5' : 'Например: Чемодан, запас батареек')}
          />
        )}
      </Field>
      <StockItemFields
        form={form}
        start={NEW_ITEM}
        onChange={change}
        sections={sections}
        sectionLabel={tx(isBusiness ? 'Раздел склада' : 'Где хранится')}
      />
    </StockSheet>
  );
}
