/*
 * Shows the card of one stock item, as plain facts for readers and as an editable form with a
 * draft for those who may edit. Edits gather in the card form, and saving sends the difference
 * from its baseline as a patch, after which the form continues from the saved card. Label and
 * delete requests are handed to the parent. If the item is deleted meanwhile, the text stays on
 * screen but the footer with its buttons goes.
 */
import TagIcon from 'lucide-react/icons/tag';
import Trash2 from 'lucide-react/icons/trash-2';
import { useAuth } from '../../../core/auth/authContext.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { cardDraftKey } from '../../../core/records/cardDraft.ts';
import { useCardForm } from '../../../core/records/useCardForm.ts';
import type { Asset, AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { DeletedCardNotice } from '../../../ui/cards/DeletedCardNotice.tsx';
import { DetailDrawer } from '../../../ui/cards/DetailDrawer.tsx';
import { RestoredDraftNotice } from '../../../ui/cards/RestoredDraftNotice.tsx';
import { Button } from '../../../ui/controls/Button.tsx';
import { InlineEdit } from '../../../ui/controls/InlineEdit.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { WorkspaceKindLine } from '../../../ui/layout/WorkspaceKindLine.tsx';
import { useToast } from '../../../ui/toast/useToast.ts';
import { ItemFacts } from './ItemFacts.tsx';
import { ItemHistory } from './ItemHistory.tsx';
import { RightsNotice } from './RightsNotice.tsx';
import { StockItemFields } from './StockItemFields.tsx';
import { saveStockItem } from './saveStockItem.ts';
import { findItemFault, formOfItem, itemPatch, placedLast } from './stockItemForm.ts';
import type { StockRights } from './stockListProps.ts';

interface StockItemDrawerProps {
  asset: Asset;
  /** By somebody else, while the card was open. */
  isDeleted: boolean;
  /** All items of the space. */
  assets: readonly Asset[];
  sections: readonly AssetSection[];
  rights: StockRights;
  /**
   * Told which item was closed, so the parent can tell this card from another one.
   */
  onClose: (itemId: string) => void;
  onDeleteRequest: (item: Asset) => void;
  onLabelRequest: (item: Asset) => void;
}

/** The card of an item. Created anew for each one. */
export function StockItemDrawer(props: StockItemDrawerProps) {
  const { asset, isDeleted, assets, sections, rights, onDeleteRequest, onLabelRequest } = props;
  const onClose = () => props.onClose(asset.id);
  const readOnly = !rights.canEdit;
  const userId = useAuth().user?.id ?? '';
  const toast = useToast();
  const { isBusy, run } = useAction();
  // The draft belongs to one user, space and item, so cards do not mix.
  const edit = useCardForm({
    card: asset,
    draftKey: cardDraftKey(userId, asset.workspace_id, 'asset', asset.id),
    formOf: formOfItem,
    // A form counts as changed when it yields a patch, not when its text differs. Typing that
    // leads to the same columns therefore leaves nothing to save.
    isChanged: (form, baseline) => Object.keys(itemPatch(form, baseline)).length > 0,
    canEdit: !readOnly,
  });
  // The baseline is the card the form is compared with and saved over. It can differ from the
  // asset, which comes anew from the parent.
  const { form, baseline, change } = edit;
  const setName = (name: string) => change({ name });

  /** False when the form could not be saved, which has been told. */
  const save = async (): Promise<boolean> => {
    // The action gives true after a save and false after a fault. A failed run gives neither,
    // hence the strict comparison with true at the end.
    const isSaved = await run(tx('Не удалось сохранить позицию'), async () => {
      // Only the changed fields are checked and sent, so an old value that was not touched cannot
      // block the save.
      const patch = itemPatch(form, baseline);
      const fault = findItemFault(patch);
      if (fault) {
        toast.error(fault);
        return false;
      }
      // The item is left out of its own neighbours; otherwise its present place would count when
      // it is placed last.
      const others = assets.filter(({ id }) => id !== asset.id);
      // The form moves on to the saved card once the write has succeeded. Without this the next
      // patch would still be measured from the old baseline and carry the same changes again.
      edit.continueFrom(await saveStockItem(baseline, placedLast(patch, others), sections));
      toast.success(tx('Позиция обновлена'));
      return true;
    });
    return isSaved === true;
  };
  // The footer button closes the card after a save, while the inline name field calls save alone
  // and leaves it open. After a fault or a failure the card stays open with the typed text.
  const saveAndClose = async () => {
    if (await save()) onClose();
  };
  // The draft goes first, then the card closes, so the dropped text is not offered again when the
  // item is next opened.
  const discard = () => {
    edit.discard();
    onClose();
  };

  // Readers keep the label button, stretched over the full width. Saving and deleting are disabled
  // during a save, so neither can start in the middle of it.
  const footer = (
    <div className="flex flex-wrap gap-2">
      {!readOnly && (
        <Button
          variant={edit.isChanged ? 'primary' : 'secondary'}
          className="flex-1"
          disabled={isBusy}
          onClick={saveAndClose}
        >
          {isBusy ? <InlineLoader size={18} /> : tx('Сохранить')}
        </Button>
      )}
      <Button variant="secondary" className={readOnly ? 'flex-1' : 'px-3'} onClick={() => onLabelRequest(asset)}>
        <TagIcon size={16} aria-hidden />
        {tx('Этикетка')}
      </Button>
      {!readOnly && (
        <Button variant="dangerText" className="px-2" disabled={isBusy} onClick={() => onDeleteRequest(asset)}>
          <Trash2 size={16} aria-hidden />
          {tx('Удалить')}
        </Button>
      )}
    </div>
  );

  // Closing by the drawer is ignored during a save, so the outcome reaches an open card. Saving
  // and closing calls onClose directly, once the action is over.
  return (
    <DetailDrawer
      open
      beside
      onClose={() => !isBusy && onClose()}
      title={tx('Ресурс')}
      subtitle={<WorkspaceKindLine workspaceId={asset.workspace_id} />}
      footer={!isDeleted && footer}
    >
      <div className="flex flex-col gap-3">
        {isDeleted && (
          <DeletedCardNotice>
            {tx('Эту позицию только что удалили, поэтому сохранить её нельзя. Нужный текст можно скопировать.')}
          </DeletedCardNotice>
        )}
        {readOnly ? (
          <ItemFacts item={asset} sections={sections} />
        ) : (
          <>
            {edit.wasRestored && <RestoredDraftNotice replacesOthers={edit.replacesOthers} onDiscard={discard} />}
            <InlineEdit prominent label={tx('Название')} value={form.name} onType={setName} onSave={save} />
            <StockItemFields
              form={form}
              start={formOfItem(baseline)}
              onChange={change}
              sections={sections}
              sectionLabel={tx('Раздел')}
            />
          </>
        )}
        <ItemHistory item={asset} />
        <RightsNotice {...rights} />
      </div>
    </DetailDrawer>
  );
}
