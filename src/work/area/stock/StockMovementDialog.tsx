/*
 * Lets the user record a receipt, a write-off or another movement of one item, and shows the
 * balance it would leave. The preset fills the form once; after that each edit passes through
 * `change`, which also works out the places anew when the type or the item changes. `submit`
 * builds the movement from the form, has it checked, writes it, and only then tells the user and
 * closes. The parsed quantity is shared by the preview and the written movement, so both rest on
 * the same number.
 */
import { useState } from 'react';
import { logActivity } from '../../../core/activity/logActivity.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { formatQuantity } from '../../../core/text/formatQuantity.ts';
import { quantityOrDefault } from '../../../core/text/quantityText.ts';
import { countedElsewhere } from '../../../core/warehouse/countedElsewhere.ts';
import { assetSectionName } from '../../../core/warehouse/eventRoute.ts';
import { addMovement } from '../../../core/warehouse/movements.ts';
import { normalizeUnit } from '../../../core/warehouse/stockVocabulary.ts';
import type { Asset, AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { CheckRow } from '../../../ui/controls/CheckRow.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { CollapsibleSection } from '../../../ui/layout/CollapsibleSection.tsx';
import { hapticSuccess } from '../../../ui/motion/haptics.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { EventRouteFields } from './EventRouteFields.tsx';
import { MovementFields } from './MovementFields.tsx';
import { MovementNoteField } from './MovementNoteField.tsx';
import { balanceAfter, type MovementForm, movementOf, placesFor } from './movementForm.ts';
import { StockSheet } from './StockSheet.tsx';
import { useIsBusiness } from './useIsBusiness.ts';
import { useMovementCheck } from './useMovementCheck.ts';

/**
 * Both fields are optional: without them the form starts as a receipt with no item chosen.
 */
export interface MovementPreset {
  assetId?: string;
  eventType?: string;
}

interface StockMovementDialogProps {
  open: boolean;
  onClose: () => void;
  /** The goods of the space. */
  assets: readonly Asset[];
  sections: readonly AssetSection[];
  workspaceId: string;
  /** The space is shared, by a team or a family. */
  isTeam: boolean;
  preset?: MovementPreset;
}

/** Records one movement by hand. Created anew for each opening. */
export function StockMovementDialog(props: StockMovementDialogProps) {
  const { open, onClose, assets, sections, workspaceId, isTeam, preset = {} } = props;
  const isBusiness = useIsBusiness();
  const toast = useToast();
  const { isBusy, run } = useAction();
  const check = useMovementCheck(tx('Не удалось создать операцию'));

  const itemOf = (assetId: string) => assets.find(({ id }) => id === assetId);
  const shelfOf = ({ assetId }: MovementForm) => assetSectionName(itemOf(assetId), sections);
  // Kept here and not inside the collapsible section, which is built anew when the type turns into
  // or from a write-off; the tick would be lost with it.
  const [notifies, setNotifies] = useState(false);
  // Runs on the first render only, so a later change of `preset` has no effect on a dialog that is
  // already mounted. The places are spread last, over the blank source and target, and there is no
  // former shelf yet, hence the empty string.
  const [form, setForm] = useState<MovementForm>(() => {
    const { eventType: type = 'received', assetId = '' } = preset;
    const empty = { type, assetId, quantity: '1', source: '', target: '', note: '' };
    return { ...empty, ...placesFor(empty, shelfOf(empty), '') };
  });
  const item = itemOf(form.assetId);
  // Set only if the preset names an item that is among `assets`. If the item isn't found, the
  // dialog asks for one as though none were given, and submitting stays off until one is chosen.
  const givenItem = preset.assetId ? item : undefined;
  // Can be NaN for text that isn't a number; the preview shows a dash then.
  const quantity = quantityOrDefault(form.quantity, 1);
  const isWriteOff = form.type === 'written_off';

  // Merges into the form of the current render, so fields that change together must come in one
  // call: a second call in the same event would start from the old form and drop the first.
  const change = (fields: Partial<MovementForm>) => {
    const next = { ...form, ...fields };
    // Only a new type or item recomputes the places. Editing the quantity, the note or a place
    // itself must leave them alone, or the user's own source and target would be overwritten as
    // they type.
    const isRerouted = next.type !== form.type || next.assetId !== form.assetId;
    // A question asked about the former type or item no longer fits the new one.
    if (isRerouted) check.forgetQuestion();
    // `shelfOf(next)` and `shelfOf(form)` give the sections of the new and the former item, so the
    // places can be worked out from both.
    setForm(isRerouted ? { ...next, ...placesFor(next, shelfOf(next), shelfOf(form)) } : next);
  };

  const submit = () =>
    run(tx('Не удалось создать операцию'), async () => {
      // Repeats the condition of `canSubmit`, and narrows the type for the lines below.
      if (!item) return;
      const movement = movementOf(form, item, quantity);
      // A refusal ends here with nothing written and the sheet still open; `check.question` then
      // appears at the route fields.
      if (!check.passes(movement, item)) return;
      // For a shared space, unticked gives true and ticked gives false. In a personal space it is
      // false whatever the tick.
      const written = { ...movement, silent: isTeam && !notifies };
      // Passes the quantity from before the movement, not the balance after it.
      const { id, offline } = await addMovement(workspaceId, written, item.quantity);
      // The answer only adds a line to the toast: without an `own` section `place` is falsy and
      // the toast carries its title alone.
      const elsewhere = await countedElsewhere(workspaceId, written);
      const place =
        elsewhere?.own &&
        tx(
          '«{name}» по-прежнему на учёте в разделе «{own}». Чтобы вести отдельно, добавьте такую же позицию в раздел «{shelf}».',
          { ...elsewhere, name: item.name },
        );
      hapticSuccess();
      if (offline) {
        toast.success(
          tx(
            isTeam ? 'Операция в кэше. В команду — после подтверждения в задачах' : 'Операция сохранена на устройстве',
          ),
          place,
        );
      } else {
        toast.success(tx('Операция создана'), place, undefined, 'create');
        const { event_type, asset_name } = movement;
        // Not awaited, so the dialog closes without waiting for the log. The offline branch above
        // writes no such entry.
        void logActivity('inventory_event', 'created', id, asset_name, { event_type, quantity, unit: item.unit });
      }
      // Reached only after the write; an early return or a failure leaves the sheet open with what
      // was typed. It calls the prop directly because the sheet ignores its own close requests
      // while busy.
      onClose();
    });

  // The key of the collapsible section flips with the write-off type. That remounts the section,
  // which is needed because `defaultOpen` counts only at mounting: choosing a write-off unfolds
  // the note.
  return (
    <StockSheet
      open={open}
      onClose={onClose}
      workspaceId={workspaceId}
      title={tx(isBusiness ? 'Движение на складе' : 'Движение вещей')}
      submitLabel={tx('Провести операцию')}
      canSubmit={item !== undefined}
      busy={isBusy}
      onSubmit={submit}
    >
      <MovementFields
        form={form}
        onChange={change}
        assets={assets}
        sections={sections}
        itemLabel={tx(givenItem ? 'Позиция' : 'Позиция *')}
        givenItem={givenItem}
        unit={item?.unit}
      >
        {item && (
          <BalancePreview
            item={item}
            isNamed={!givenItem}
            after={Number.isNaN(quantity) ? null : balanceAfter(item, form.type, quantity)}
          />
        )}
      </MovementFields>
      <EventRouteFields form={form} onChange={change} error={check.question} />
      {/* A write-off needs its reason, which goes into the note. */}
      <CollapsibleSection key={String(isWriteOff)} defaultOpen={isWriteOff} title={tx('Примечание и уведомления')}>
        <MovementNoteField label={tx('Примечание / Основание')} form={form} onChange={change} />
        {isTeam && (
          <CheckRow checked={notifies} onChange={setNotifies} className="mt-1 -mb-1.5">
            {tx(isBusiness ? 'Уведомлять команду в общем чате' : 'Уведомить семью в общем чате')}
          </CheckRow>
        )}
      </CollapsibleSection>
    </StockSheet>
  );
}

interface BalancePreviewProps {
  item: Asset;
  /** A search in the list above may hide the chosen item. */
  isNamed: boolean;
  /** Null while the typed quantity can't be read. */
  after: number | null;
}

/**
 * Three states: null gives a dash on the plain background, 0 or more gives the new balance in the
 * success colour, and a negative one, say -2, turns the box red and adds the words about a
 * shortage.
 */
function BalancePreview({ item, isNamed, after }: BalancePreviewProps) {
  const isShort = after !== null && after < 0;
  // The unit is worked out for the same number it stands beside, so the two lines may show
  // different forms of it.
  const amount = (quantity: number) => `${formatQuantity(quantity)} ${normalizeUnit(item.unit, quantity)}`;
  return (
    <div className={`min-w-0 rounded-control px-2 py-2 text-small ${isShort ? 'bg-danger/8' : 'bg-sunken'}`}>
      {isNamed && <p className="line-clamp-2 wrap-anywhere font-semibold">{item.name}</p>}
      <p className="flex flex-wrap justify-between gap-x-1">
        <span className="text-muted">{tx('Текущий остаток:')}</span> <b className="ml-auto">{amount(item.quantity)}</b>
      </p>
      <p className="flex flex-wrap justify-between gap-x-1">
        <span className="text-muted">{tx('Остаток после операции:')}</span>{' '}
        <b className={`ml-auto text-right ${isShort ? 'text-danger' : 'text-success'}`}>
          {after === null ? '—' : amount(after)} {isShort && tx('(Дефицит на складе!)')}
        </b>
      </p>
    </div>
  );
}
