/*
 * Lets a movement be corrected in a sheet. The event becomes a form of editable fields, the field
 * components send partial changes back, and saving turns the form into a movement again. That
 * movement is checked against the balances, and then the columns that differ are written. The log
 * entry, the message and the closing follow in that order, once the write has succeeded.
 */
import { useState } from 'react';
import { logActivity } from '../../../core/activity/logActivity.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isSameValue } from '../../../core/records/sameValue.ts';
import { quantityOrDefault } from '../../../core/text/quantityText.ts';
import { saveWarehouseCard } from '../../../core/warehouse/saveWarehouseCard.ts';
import type { Asset, AssetSection, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { useAction } from '../../../ui/controls/useAction.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { EventRouteFields } from './EventRouteFields.tsx';
import { MovementFields } from './MovementFields.tsx';
import { MovementNoteField } from './MovementNoteField.tsx';
import { changedColumns, formOfMovement, type MovementForm, movementOf } from './movementForm.ts';
import { StockSheet } from './StockSheet.tsx';
import { useMovementCheck } from './useMovementCheck.ts';

interface EditMovementDialogProps {
  open: boolean;
  onClose: () => void;
  /** As it was read: a change that somebody else has made since is not overwritten. */
  event: InventoryEvent;
  /** As the balances count it now, which after a lost answer is the corrected one already. */
  current?: InventoryEvent;
  /** The goods of the space. */
  assets: readonly Asset[];
  sections: readonly AssetSection[];
  /** A link or a notice opens a movement for everybody. */
  readOnly?: boolean;
}

/** Corrects a movement; the backend corrects the balances by the difference. */
export function EditMovementDialog(props: EditMovementDialogProps) {
  const { open, onClose, event, current = event, assets, sections, readOnly = false } = props;
  const workspaceId = event.workspace_id;
  const toast = useToast();
  const { isBusy, run } = useAction();
  const check = useMovementCheck(tx('Не удалось сохранить'));
  // Built once, when the dialog mounts. A later change of the event does not reset what has been
  // typed.
  const [form, setForm] = useState(() => formOfMovement(event));
  // Starts from the form of the last render, so fields that change together belong in one call.
  const change = (fields: Partial<MovementForm>) => setForm({ ...form, ...fields });
  const itemOf = (assetId: string | null) => assets.find(({ id }) => id === assetId);
  // Undefined when no item is chosen or the chosen one is not among the goods. The sheet still
  // opens then, without a unit, but saving is refused.
  const item = itemOf(form.assetId);

  // Works from the saved row, not the form. If the correction moved the operation to another item,
  // the unit in the log is that of the new item.
  const announce = (saved: InventoryEvent) => {
    const { event_type, quantity_change } = saved;
    const details = { event_type, quantity_change, unit: itemOf(saved.asset_id)?.unit };
    void logActivity('inventory_event', 'updated', event.id, event.asset_name || 'Операция', details);
  };

  const save = () =>
    run(tx('Не удалось сохранить'), async () => {
      // This return ends the action without an error, so the sheet stays open for a choice.
      if (!item) return toast.error(tx('Выберите позицию этого пространства'));
      const movement = movementOf(form, item, quantityOrDefault(form.quantity, 0), event);
      // Compared with the movement as the balances count it now, while the write below is compared
      // with the event as it was read. Swapping the two would measure the correction from the
      // wrong quantity. A movement that does not pass is not sent.
      if (!check.passes(movement, item, current)) return;
      // Sends the differences from the event alone, so columns that the user left alone are not
      // written.
      const saved = await saveWarehouseCard('events', event, changedColumns(movement, event));
      announce(saved);
      toast.success(tx('Операция обновлена'));
      onClose();
    });

  // The form is compared with one made afresh from the event, so typing something and undoing it
  // counts as no change. For a reader the submit is off and the fieldset disables the fields
  // inside it, which keeps the values visible.
  return (
    <StockSheet
      open={open}
      onClose={onClose}
      workspaceId={workspaceId}
      title={tx('Редактировать операцию')}
      submitLabel={tx('Сохранить')}
      canSubmit={!readOnly}
      isChanged={!isSameValue(form, formOfMovement(event))}
      busy={isBusy}
      onSubmit={save}
    >
      {readOnly && (
        <p className="rounded-control bg-sunken px-3.5 py-3 text-muted text-small">
          {tx('У вас нет прав для изменения операций')}
        </p>
      )}
      <fieldset disabled={readOnly} className="flex min-w-0 flex-col gap-3">
        <MovementFields
          form={form}
          onChange={change}
          assets={assets}
          sections={sections}
          itemLabel={tx('Позиция')}
          unit={item?.unit}
        />
        <EventRouteFields form={form} onChange={change} error={check.question} />
        <MovementNoteField label={tx('Примечание')} form={form} onChange={change} />
      </fieldset>
    </StockSheet>
  );
}
