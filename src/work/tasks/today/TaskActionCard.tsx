/*
 * Lays out a task's title above two equal buttons and keeps no state: the parent says when an
 * answer is under way and what each button does. The avatar is drawn only beside meta, so without
 * meta the name and picture passed in are not shown.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { Avatar } from '../../../ui/avatar/Avatar.tsx';
import { Button } from '../../../ui/controls/Button.tsx';
import { InlineAction } from '../../../ui/controls/InlineAction.tsx';
import { CARD_TITLE_CLASS } from '../../../ui/layout/surfaceClasses.ts';

interface TaskActionCardProps {
  title: string;
  /** When the invitation came; with it the person is shown. */
  meta?: string;
  avatarUrl?: string | null;
  avatarName: string;
  /**
   * Blocks declining while it is true and shows the accept button as loading.
   */
  busy: boolean;
  /**
   * Both callbacks may return a promise. The decline button drops it, so a callback has to deal
   * with its own failures.
   */
  onAccept: () => unknown;
  onDecline: () => unknown;
}

/** A task that waits for the person's answer. */
export function TaskActionCard(props: TaskActionCardProps) {
  const { title, meta, avatarUrl, avatarName, busy, onAccept, onDecline } = props;
  return (
    <article className="flex flex-col gap-3 rounded-card border border-border bg-card p-4 shadow-card">
      <h2 className={CARD_TITLE_CLASS}>{title}</h2>
      {meta && (
        <p className="flex items-center gap-2 text-muted text-small">
          <Avatar name={avatarName} url={avatarUrl} size={22} />
          {meta}
        </p>
      )}
      <div className="grid grid-cols-2 gap-2 *:h-11 *:w-full *:rounded-control *:text-body">
        <InlineAction actionText={tx('Принять')} status={busy ? 'loading' : 'idle'} onAction={onAccept} />
        <Button variant="secondary" disabled={busy} onClick={() => void onDecline()}>
          {tx('Отказаться')}
        </Button>
      </div>
    </article>
  );
}
