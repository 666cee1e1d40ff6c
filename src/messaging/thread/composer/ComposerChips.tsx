/*
 * Shows what the composer holds besides the text and lets each part be taken back. The chips are
 * drawn from `state` alone, and cancelling one changes the thread's `composer`, so a chip goes
 * away once the changed state is passed in. The reply, the edit and the timer share the frame of
 * `Chip`, while the files get a scrolling row of their own.
 */
import Pencil from 'lucide-react/icons/pencil';
import Reply from 'lucide-react/icons/reply';
import X from 'lucide-react/icons/x';
import type { ReactNode } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { hapticSelection } from '../../../ui/motion/haptics.ts';
import { messagePreviewText } from '../../data/messagePreview.ts';
import { BurnTimerIcon } from '../ephemeral/BurnTimerIcon.tsx';
import { burnTimerLabel, VIEW_ONCE } from '../ephemeral/burnTimer.ts';
import type { ComposerState } from '../state/composerStore.ts';
import { replyReference } from '../state/optimisticMessage.ts';
import { useThread } from '../threadContext.ts';
import { PendingAttachmentChip } from './PendingAttachmentChip.tsx';

/** What goes out with the text: the reply or the edit, the timer, the picked files. */
export function ComposerChips({ state, onOpenTimer }: { state: ComposerState; onOpenTimer: () => void }) {
  const { composer } = useThread();
  // One timer serves the whole message: it has its own chip and is also passed to each picked
  // file, and `onOpenTimer` can be reached from both places.
  const { replyTarget, editingId, timer, files } = state;
  // The chip takes the author's name and the text from this reference and not from the message
  // directly.
  const reply = replyTarget && replyReference(replyTarget);
  const removeTimer = () => {
    hapticSelection();
    // Zero stands for no timer and hides the chip. `VIEW_ONCE` is a special value of the same
    // field with its own wording; other values are worded as a time.
    composer.set({ timer: 0 });
  };

  // A file is removed by its place, since the same one may be listed twice: taking place 1 out of
  // a, a, b leaves a, b. `filter` makes a new array, so the one in `state` is not changed.
  return (
    <>
      {reply && (
        <Chip
          icon={<Reply size={20} aria-hidden />}
          cancelLabel={tx('Отменить ответ')}
          onCancel={() => composer.set({ replyTarget: null })}
        >
          <p className="truncate font-semibold">{tx('Ответ для {name}', { name: reply.authorName })}</p>
          <p className="truncate text-muted">{messagePreviewText({ text: reply.text })}</p>
        </Chip>
      )}
      {editingId && (
        <Chip
          icon={<Pencil size={18} aria-hidden />}
          cancelLabel={tx('Отменить', { context: 'edit' })}
          onCancel={() => composer.endEdit()}
        >
          <p className="font-semibold">{tx('Редактирование сообщения')}</p>
        </Chip>
      )}
      {timer !== 0 && (
        <Chip icon={<BurnTimerIcon sec={timer} size={20} />} cancelLabel={tx('Снять таймер')} onCancel={removeTimer}>
          <button type="button" onClick={onOpenTimer} className="h-11 w-full text-left font-semibold">
            {timer === VIEW_ONCE ? tx('1 просмотр') : tx('Сгорит через {label}', { label: burnTimerLabel(timer) })}
          </button>
        </Chip>
      )}
      {files.length > 0 && (
        <div className="no-scrollbar flex gap-1.5 overflow-x-auto p-2">
          {files.map((file, index) => (
            <PendingAttachmentChip
              // biome-ignore lint/suspicious/noArrayIndexKey: the same file may be picked twice
              key={index}
              file={file}
              disappearingSec={timer}
              onToggleTimer={onOpenTimer}
              onRemove={() => composer.set({ files: files.filter((_, at) => at !== index) })}
            />
          ))}
        </div>
      )}
    </>
  );
}

interface ChipProps {
  icon: ReactNode;
  cancelLabel: string;
  onCancel: () => void;
  children: ReactNode;
}

/**
 * The cancel button stands beside the children and not around them, so a chip may hold a button of
 * its own, as the timer's does.
 */
function Chip({ icon, cancelLabel, onCancel, children }: ChipProps) {
  return (
    <div className="flex items-center border-border/60 border-b text-accent-text text-small">
      <span className="grid size-11 shrink-0 place-items-center">{icon}</span>
      <div className="min-w-0 flex-1 leading-4.5">{children}</div>
      <IconButton hint label={cancelLabel} onClick={onCancel}>
        <X size={18} aria-hidden />
      </IconButton>
    </div>
  );
}
