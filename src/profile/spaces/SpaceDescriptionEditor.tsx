/*
 * Shows the description of a space as a button and turns it into a text area when pressed. The
 * draft lives in `text`, apart from the stored description, so cancelling just drops it. Saving
 * checks the connection, stores the draft, refreshes the workspaces and closes the editor.
 */
import Pencil from 'lucide-react/icons/pencil';
import { useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { useWorkspace, type Workspace } from '../../core/workspace/workspaceContext.ts';
import { TextArea } from '../../ui/controls/TextArea.tsx';
import { useAction } from '../../ui/controls/useAction.ts';
import { FormButtons } from '../../ui/dialogs/FormButtons.tsx';
import { useToast } from '../../ui/toast/useToast.ts';
import { isOnlineFor } from './isOnlineFor.ts';
import { saveSpaceDescription } from './spaceActions.ts';

const DESCRIPTION_MAX = 500;

export function SpaceDescriptionEditor({ space }: { space: Workspace }) {
  const { tx } = useLanguage();
  const toast = useToast();
  const { refresh } = useWorkspace();
  const { isBusy, run } = useAction();
  /** Null while the editor is closed. A failed save leaves it open. */
  const [text, setText] = useState<string | null>(null);
  // Trimmed for display only: a description of mere spaces shows the prompt to add one, while the
  // editor still opens with the raw text.
  const stored = space.description?.trim();

  if (text === null) {
    return (
      <button
        type="button"
        onClick={() => setText(space.description ?? '')}
        className="flex min-h-11 items-center gap-2 text-left text-small"
      >
        <span className={`min-w-0 flex-1 whitespace-pre-line wrap-anywhere ${stored ? '' : 'text-muted italic'}`}>
          {stored || tx('+ Добавить описание пространства')}
        </span>
        <Pencil size={16} aria-hidden className="shrink-0 text-muted" />
      </button>
    );
  }

  // Offline, `isOnlineFor` shows its message and the action never starts, so the draft stays.
  const save = () =>
    isOnlineFor(space.id, toast) &&
    run(tx('Не удалось сохранить описание'), async () => {
      // The order matters: closing before `refresh` has finished would show the old description
      // for a moment. An error in either call skips the closing and keeps the draft.
      await saveSpaceDescription(space.id, text);
      await refresh();
      setText(null);
    });

  return (
    <div className="flex flex-col gap-2">
      <TextArea
        autoFocus
        rows={3}
        aria-label={tx('Описание')}
        maxLength={DESCRIPTION_MAX}
        placeholder={tx('Что важно знать участникам: планы, договорённости, расписание...')}
        value={text}
        onChange={setText}
      />
      <p className="-mt-1 text-right text-caption text-muted">
        {text.length} / {DESCRIPTION_MAX}
      </p>
      <FormButtons
        label={tx('Сохранить')}
        busy={isBusy}
        isChanged={text !== (space.description ?? '')}
        onSubmit={save}
        onCancel={() => setText(null)}
      />
    </div>
  );
}
