/*
 * Creates a section or renames an existing one, depending on whether a section is given. The typed
 * name is held by a card form with a draft, and both ways of saving read the same trimmed name.
 * Each way settles the draft before closing: a rename continues from the saved card, a creation
 * discards it.
 */
import { useAuth } from '../../../core/auth/authContext.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { cardDraftKey } from '../../../core/records/cardDraft.ts';
import { useCardForm } from '../../../core/records/useCardForm.ts';
import { saveWarehouseCard } from '../../../core/warehouse/saveWarehouseCard.ts';
import { addSection } from '../../../core/warehouse/sections.ts';
import type { AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { RestoredDraftNotice } from '../../../ui/cards/RestoredDraftNotice.tsx';
import { Field } from '../../../ui/controls/Field.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { StockSheet } from './StockSheet.tsx';

interface SectionEditorDialogProps {
  open: boolean;
  /** None for a new one. */
  section?: AssetSection;
  workspaceId: string;
  /**
   * Used for a new section only; a rename sends just the name and leaves the order alone.
   */
  nextSortOrder: number;
  onClose: () => void;
}

/**
 * The cast hides that only the name is filled in, so nothing else may be read from this card. As a
 * constant it is also the same object on each render.
 */
const NEW_SECTION = { name: '' } as AssetSection;

export function SectionEditorDialog({ open, section, workspaceId, nextSortOrder, onClose }: SectionEditorDialogProps) {
  const userId = useAuth().user?.id ?? '';
  const toast = useToast();
  const { isBusy, run } = useAction();
  // An existing section has a draft of its own by id, while new ones share a single draft per user
  // and space.
  const edit = useCardForm({
    card: section ?? NEW_SECTION,
    draftKey: cardDraftKey(userId, workspaceId, 'section', section?.id ?? 'new'),
    formOf: ({ name }) => ({ name }),
  });
  // Spaces at the ends are dropped for saving and for the submit button, but stay in the field
  // while typing.
  const name = edit.form.name.trim();

  // Also serves the notice about a restored draft, where dropping the draft closes the dialog too.
  const discard = () => {
    edit.discard();
    onClose();
  };
  // Saves against the baseline of the form, not the section passed in. If the save throws, the
  // lines after it do not run, so the dialog stays open and the form is kept.
  const rename = async () => {
    const saved = await saveWarehouseCard('sections', edit.baseline, { name });
    toast.success(tx('Раздел обновлён'), name);
    edit.continueFrom(saved);
    onClose();
  };
  // Discarding comes after the write: done earlier, a failed write would lose the name, and left
  // out, the shared draft could return in the next new section.
  const create = async () => {
    const { offline } = await addSection(workspaceId, name, nextSortOrder);
    toast.success(tx(offline ? 'Раздел в кэше' : 'Раздел создан'), name, undefined, 'create');
    discard();
  };

  const save = () =>
    section ? run(tx('Не удалось сохранить раздел'), rename) : run(tx('Не удалось создать раздел'), create);

  // A new section always counts as changed, an existing one only when its form does.
  return (
    <StockSheet
      open={open}
      onClose={onClose}
      workspaceId={workspaceId}
      title={tx(section ? 'Редактировать раздел' : 'Новый раздел')}
      submitLabel={tx(section ? 'Сохранить' : 'Создать')}
      canSubmit={name !== ''}
      isChanged={!section || edit.isChanged}
      busy={isBusy}
      onSubmit={save}
    >
      {edit.wasRestored && <RestoredDraftNotice replacesOthers={edit.replacesOthers} onDiscard={discard} />}
      <Field label={tx('Название шапки *')}>
        {(id) => (
          <TextInput
            id={id}
            value={edit.form.name}
            onChange={(typed) => edit.change({ name: typed })}
            placeholder={tx('Название раздела')}
          />
        )}
      </Field>
      <p className="text-muted text-small">{tx('Разделы общие для этого пространства.')}</p>
    </StockSheet>
  );
}
