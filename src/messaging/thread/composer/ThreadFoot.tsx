/*
 * Decides what stands under the feed and where send failures are reported. The gate says whether
 * the user may write, edit or must answer a request, and a running selection takes precedence over
 * the request card, the closed note and the composer. The error and the editing flag are read from
 * the composer store that ThreadComposer also writes to. While the thread is active, errors appear
 * in the alert here; after that they go to a toast.
 */
import { type RefObject, useEffect, useSyncExternalStore } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { personDisplayName } from '../../../core/people/names.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import type { EncryptedChatThreadProps } from '../EncryptedChatThread.tsx';
import type { FeedHandle } from '../ThreadFeed.tsx';
import { useThread } from '../threadContext.ts';
import type { ChatGate } from '../useChatGate.ts';
import type { Selection } from '../useSelection.ts';
import { RequestCard } from './RequestCard.tsx';
import { SelectionBar } from './SelectionBar.tsx';
import { ThreadComposer } from './ThreadComposer.tsx';

interface ThreadFootProps
  extends Pick<EncryptedChatThreadProps, 'workspaceId' | 'placeholder' | 'onConversationClosed'> {
  /**
   * While true, failures are shown in place; turning false clears the shown error and routes later
   * ones to a toast.
   */
  active: boolean;
  /** Why the thread could not be read. */
  error: string | null;
  gate: ChatGate;
  selection: Selection;
  feed: RefObject<FeedHandle | null>;
}

/** What stands under the feed: the composer, or in its place the selection's actions or an open request. */
export function ThreadFoot({ workspaceId, active, gate, selection, feed, ...props }: ThreadFootProps) {
  const { tx } = useLanguage();
  const { user, profile } = useAuth();
  const { composer } = useThread();
  const { request, isDeclined, forgetRequest } = gate;
  // The composer's own error hides the read error, which shows again once the store's error is
  // null. The snapshot is a plain string or null, so typing in the draft doesn't render this
  // component again.
  const error = useSyncExternalStore(composer.subscribe, () => composer.getState().error) ?? props.error;
  const isEditing = useSyncExternalStore(composer.subscribe, () => composer.getState().editingId !== null);
  const toast = useToast();
  // An error that was seen doesn't wait for the next visit; one that comes after the user has left does.
  useEffect(() => {
    if (!active) return;
    // The alert above the composer shows errors now, so the toast handler left by an earlier
    // cleanup has to go.
    composer.onUnseenFailure = undefined;
    // Runs when the thread turns inactive, on unmount, and also when a dependency changes. In the
    // last case the effect body follows at once and removes the handler again.
    return () => {
      composer.set({ error: null });
      composer.onUnseenFailure = (reason) => toast.error(tx('Не удалось отправить'), reason);
    };
  }, [composer, active, toast, tx]);
  // Otherwise it would come back with the composer, and take the next message for its own.
  useEffect(() => {
    if (!gate.canEdit) composer.endEdit();
  }, [composer, gate.canEdit]);
  // A declined invitation wins over a pending one. If neither applies, the value is falsy and no
  // note is rendered.
  const closedNote = isDeclined
    ? tx('Собеседник отклонил приглашение.')
    : gate.outbound &&
      gate.lockComposer &&
      tx('Сообщение отправлено. Чат откроется, когда собеседник нажмёт «Принять».');
  // One selected message is enough to unmount the composer. The draft survives this because it is
  // kept in the store.
  const isSelecting = selection.selected.length > 0;
  const authorName = personDisplayName(profile, user?.email || undefined);

  // The composer appears for anyone who may write; someone who may only edit sees it just while an
  // edit is open.
  return (
    <div className="relative mx-auto flex w-full max-w-186 shrink-0 flex-col gap-1.5 px-3 pt-1 pb-[max(0.75rem,env(safe-area-inset-bottom))]">
      {error && (
        <p role="alert" className="rounded-control border border-danger/30 bg-card px-3 py-2 text-danger text-small">
          {error}
        </p>
      )}
      {isSelecting && <SelectionBar selection={selection} authorName={authorName} active={active} />}
      {!isSelecting && gate.inbound && request && (
        <RequestCard requestId={request.id} onAnswered={forgetRequest} onDeclined={props.onConversationClosed} />
      )}
      {!isSelecting && closedNote && (
        <p className="rounded-card border border-border bg-card px-4 py-3 text-center text-muted text-small">
          {closedNote}
        </p>
      )}
      {gate.allowOne && (
        <p className="text-center text-muted text-small">{tx('Можно отправить одно сообщение до принятия диалога.')}</p>
      )}
      {!isSelecting && (gate.canWrite || (gate.canEdit && isEditing)) && (
        <ThreadComposer sender={{ authorName, workspaceId }} placeholder={props.placeholder} feed={feed} />
      )}
    </div>
  );
}
