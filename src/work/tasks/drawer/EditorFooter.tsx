/*
 * Draws the save and delete buttons of the task card and leaves the work to the card's own
 * handlers.
 */
import Trash2 from 'lucide-react/icons/trash-2';
import { tx } from '../../../core/i18n/translate.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import type { TaskCard } from './useTaskCard.ts';

export function EditorFooter({ card }: { card: TaskCard }) {
  // Either flag locks both buttons, so a delete can't be started during a save. Unsaved changes
  // affect only the look of the save button, which also works without them and then simply leads
  // to saveAndClose.
  const isSaving = card.isSaving || card.isBusy;
  return (
    <div className="flex gap-2">
      <Button
        variant={card.edit.isChanged ? 'primary' : 'secondary'}
        className="flex-1"
        disabled={isSaving}
        onClick={card.saveAndClose}
      >
        {isSaving ? <InlineLoader size={18} /> : tx('Сохранить')}
      </Button>
      <Button variant="dangerText" disabled={isSaving} onClick={card.onDeleteRequest}>
        <Trash2 size={16} aria-hidden />
        {tx('Удалить')}
      </Button>
    </div>
  );
}
