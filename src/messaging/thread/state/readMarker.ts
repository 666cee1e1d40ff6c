import { withTimeout } from '../../../core/backend/withTimeout.ts';
import { emit, onWindowEvent } from '../../../core/events/windowEvents.ts';
import { createRefreshRunner } from '../../../core/live/refreshRunner.ts';
import { clearDeliveredNotifications } from '../../../core/native/deliveredNotifications.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { vudoConversationRead } from '../../data/readMarks.ts';
import type { ThreadStore } from './threadStore.ts';

const RETRY_MS = 5000;
/** Each mark costs the backend as much as a message, and in a lively team everybody makes them. */
const REST_MS = 1000;

/** Marks the conversation read up to its newest message, for as long as the user looks at it. Returns the end. */
export function keepMarkingRead(thread: ThreadStore): () => void {
  const { conversationId } = thread;
  let isStopped = false;
  let notices = 0;
  let lastMark = '';

  const announce = (createdAt?: string) => {
    const readAt = new Date(Math.max(currentTime().getTime(), Date.parse(createdAt ?? '') || 0)).toISOString();
    emit('doroz-chat-read', { conversationId, readAt });
    void clearDeliveredNotifications(conversationId);
  };

  const markNewest = async (): Promise<boolean> => {
    const newestId = thread.getState().newestRow?.id;
    const wanted = `${newestId}:${notices}`;
    if (!newestId || wanted === lastMark) return false;
    announce();
    await withTimeout(vudoConversationRead(conversationId, newestId));
    lastMark = wanted;
    emit('direct-chats-changed', { conversationId });
    return true;
  };
  const mark = createRefreshRunner(
    async () => {
      if (await markNewest()) await new Promise((rested) => setTimeout(rested, REST_MS));
    },
    () => !isStopped,
  );

  const retries = setInterval(mark, RETRY_MS);
  const unsubscribe = thread.subscribe(mark);
  const stopListening = onWindowEvent('doroz-chat-notice', (notice) => {
    if (notice.conversationId !== conversationId) return;
    notices += 1;
    announce(notice.createdAt);
    void mark();
  });
  void mark();

  return () => {
    isStopped = true;
    clearInterval(retries);
    unsubscribe();
    stopListening();
    // What came during a rest was seen too.
    markNewest().catch(() => undefined);
  };
}
