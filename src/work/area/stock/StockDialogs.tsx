/*
 * Turns a description of a stock dialog into the dialog itself. The kind picks the component and
 * carries the data it needs, while the lists come from the current stock. Deletions are run here,
 * inside a shared question, and their toasts follow the awaited call, so a failed one is not
 * reported as done.
 */
import { tx } from '../../../core/i18n/translate.ts';
import type { Asset, AssetSection, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { QuickStartTemplatesDialog } from '../../../onboarding/templates/QuickStartTemplatesDialog.tsx';
import { useToast } from '../../../ui/toast/useToast.ts';
import { DeleteMovementDialog } from './DeleteMovementDialog.tsx';
import { DeleteQuestion } from './DeleteQuestion.tsx';
import { EditMovementDialog } from './EditMovementDialog.tsx';
import { ItemLabelDialog } from './labels/ItemLabelDialog.tsx';
import { NewStockItemDialog } from './NewStockItemDialog.tsx';
import { SectionEditorDialog } from './SectionEditorDialog.tsx';
import { type MovementPreset, StockMovementDialog } from './StockMovementDialog.tsx';
import { deleteItem, deleteSection, nextSortOrder } from './stockActions.ts';
import type { StockData } from './useStockData.ts';

/** What the stock tab can ask or show, one at a time. */
export type StockDialog =
  | { kind: 'newItem' | 'templates' }
  | { kind: 'label' | 'deleteItem'; item: Asset }
  | { kind: 'section'; section?: AssetSection }
  | { kind: 'deleteSection'; section: AssetSection }
  | { kind: 'movement'; preset?: MovementPreset }
  | { kind: 'editMovement' | 'deleteMovement'; event: InventoryEvent };

interface StockDialogsProps {
  dialog: StockDialog;
  /**
   * Separate from the dialog, so a closed one still has a kind and data to render with.
   */
  open: boolean;
  onClose: () => void;
  stock: StockData;
  canEdit: boolean;
  /** By the user, in one of these dialogs. */
  onItemDeleted: (itemId: string) => void;
}

/**
 * The frame is whatever is not named here, now open and onClose, and is spread into each dialog. A
 * prop added to the interface but not taken out here would reach them all.
 */
export function StockDialogs({ dialog, stock, canEdit, onItemDeleted, ...frame }: StockDialogsProps) {
  const toast = useToast();
  const isTeam = useWorkspace().currentWorkspace?.type === 'team';
  const { workspaceId, goods: assets, sections } = stock;
  // What the dialogs about items and movements have in common. Only the goods of the stock are
  // passed on as assets.
  const space = { workspaceId, isTeam, assets, sections };

  // There is no default, so a new kind of dialog needs its own case or nothing is returned for it.
  switch (dialog.kind) {
    case 'newItem':
      return <NewStockItemDialog {...frame} {...space} />;
    case 'templates':
      return <QuickStartTemplatesDialog {...frame} workspaceId={workspaceId} />;
    case 'label':
      return <ItemLabelDialog {...frame} asset={dialog.item} />;
    case 'movement':
      return <StockMovementDialog {...frame} {...space} preset={dialog.preset} />;
    // The event is the one the dialog was opened with; current is looked up by id in the stock of
    // this render and is undefined when no such movement is held.
    case 'editMovement':
      return (
        <EditMovementDialog
          {...frame}
          {...space}
          event={dialog.event}
          current={stock.events.find(({ id }) => id === dialog.event.id)}
          readOnly={!canEdit}
        />
      );
    case 'deleteMovement':
      return <DeleteMovementDialog {...frame} event={dialog.event} />;
    // The next order is worked out from the sections of this render, and matters just when no
    // section is given.
    case 'section':
      return (
        <SectionEditorDialog
          {...frame}
          workspaceId={workspaceId}
          section={dialog.section}
          nextSortOrder={nextSortOrder(sections)}
        />
      );
    case 'deleteSection':
      return (
        <DeleteQuestion
          {...frame}
          title={tx('Удалить раздел?')}
          description={tx('Позиции раздела «{name}» останутся без раздела.', { name: dialog.section.name })}
          failureTitle={tx('Не удалось удалить раздел')}
          onDelete={async () => {
            await deleteSection(dialog.section);
            toast.info(tx('Раздел удалён'), dialog.section.name);
          }}
        />
      );
    // The parent hears of the deletion after it has gone through and before the toast. A deletion
    // stored offline counts as done as well; only the message differs.
    case 'deleteItem':
      return (
        <DeleteQuestion
          {...frame}
          title={tx('Удалить безвозвратно?')}
          description={tx('«{name}» будет удалён навсегда. Отменить нельзя.', { name: dialog.item.name })}
          onDelete={async () => {
            const { offline } = await deleteItem(dialog.item);
            onItemDeleted(dialog.item.id);
            toast.info(
              tx(offline ? 'Удаление сохранено на устройстве. Отправим после подключения.' : 'Позиция удалена'),
              dialog.item.name,
            );
          }}
        />
      );
  }
}
