/*
 * Builds the card's state once with `useTaskCard` and hands that one object to the body, the
 * footer and the assistant's part. `card.mode` picks the body from `MODES`, and `footerOf` picks
 * the matching footer. A trashed task keeps its body, so its text can still be copied, under a
 * notice and without a footer.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { DeletedCardNotice } from '../../../ui/cards/DeletedCardNotice.tsx';
import { DetailDrawer } from '../../../ui/cards/DetailDrawer.tsx';
import { WorkspaceKindLine } from '../../../ui/layout/WorkspaceKindLine.tsx';
import { AssistantTalk } from './AssistantButton.tsx';
import { ClosedMode } from './ClosedMode.tsx';
import { EditorFooter } from './EditorFooter.tsx';
import { EditorMode } from './EditorMode.tsx';
import { InviteMode } from './InviteMode.tsx';
import type { TaskDrawerProps } from './taskDrawerProps.ts';
import { type TaskCard, useTaskCard } from './useTaskCard.ts';
import { ViewerFooter } from './ViewerFooter.tsx';
import { ViewerMode } from './ViewerMode.tsx';

/**
 * The keys are the values of `card.mode`; a new mode needs an entry here, and `footerOf` gives it
 * no footer unless it is named there too.
 */
const MODES = { invite: InviteMode, closed: ClosedMode, editor: EditorMode, viewer: ViewerMode };

/** One task, as its state and the person's part in it ask for. Created anew for each task. */
export function TaskDrawer(props: TaskDrawerProps) {
  const card = useTaskCard(props);
  const Mode = MODES[card.mode];
  return (
    <DetailDrawer
      open
      beside
      onClose={card.close}
      title={tx('Задача')}
      subtitle={<WorkspaceKindLine workspaceId={card.task.workspace_id} />}
      footer={footerOf(card)}
    >
      <div className="flex flex-col gap-3">
        {card.isTrashed && (
          <DeletedCardNotice>
            {tx('Эту задачу только что убрали в корзину, поэтому сохранить её нельзя. Нужный текст можно скопировать.')}
          </DeletedCardNotice>
        )}
        <Mode card={card} />
      </div>
      <AssistantTalk card={card} />
    </DetailDrawer>
  );
}

function footerOf(card: TaskCard) {
  // Checked before the mode, so that a trashed task loses its footer in the editor as well.
  if (card.isTrashed) return null;
  if (card.mode === 'editor') return <EditorFooter card={card} />;
  return card.mode === 'viewer' && card.mainAction ? <ViewerFooter card={card} /> : null;
}
