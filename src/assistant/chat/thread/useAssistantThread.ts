/*
 * Ties the thread and its unfinished jobs to the life of the screen. A full load runs on mount, on
 * a change of connectivity and on a live refresh, while a single inserted row goes straight into
 * the thread. The session must stay the same object between renders, since the effects start over
 * when it changes.
 */
import { useEffect, useSyncExternalStore } from 'react';
import { supabase } from '../../../core/backend/client.ts';
import { useWindowEvents } from '../../../core/events/useWindowEvents.ts';
import { openRowChannel } from '../../../core/live/openRowChannel.ts';
import { useLiveRefresh } from '../../../core/live/useLiveRefresh.ts';
import { onConnectivityChange } from '../../../core/offline/connectivity.ts';
import type { ChatSession } from '../chatSession.ts';
import { runAssistantJob } from '../jobs/runAssistantJob.ts';
import { warmupOrchestrator } from '../pipeline/orchestratorClient.ts';
import type { AssistantThread, ThreadMessage } from './assistantThread.ts';
import { loadChatHistory, takeArrivedRow } from './loadChatHistory.ts';

/** The thread's messages, in step with the backend. */
export function useAssistantThread(
  session: ChatSession,
  thread: AssistantThread,
  active: boolean,
): readonly ThreadMessage[] {
  const { userId, workspaceId } = thread;
  const filter = `workspace_id=eq.${workspaceId}`;

  useEffect(() => {
    if (!workspaceId) return;
    session.setError(null);
    // Started before the channel opens. A row that arrives during the load is kept by the merge
    // even if the read missed it.
    void loadChatHistory(session);
    const channel = openRowChannel(`doroz-chat-push-${workspaceId}`)
      .on('postgres_changes', { event: 'INSERT', schema: 'public', table: 'chat_messages', filter }, (change) =>
        takeArrivedRow(session, change.new),
      )
      .subscribe();
    return () => void supabase.removeChannel(channel);
  }, [session, workspaceId, filter]);

  // Also while another view is shown: what was written without a network must not wait for a visit.
  useEffect(() => onConnectivityChange(() => void loadChatHistory(session)), [session]);
  // Inserts already come through the channel above; this reload also covers changes to proposals,
  // and runs only while the view is active.
  useLiveRefresh({
    enabled: active && Boolean(workspaceId),
    intervalMs: 0,
    channelName: `doroz-live-${userId}-${workspaceId}`,
    tables: ['chat_messages', 'pending_actions'].map((table) => ({ table, filter })),
    onRefresh: () => loadChatHistory(session),
  });

  // React compares snapshots by identity, which is why the merge hands back the old list when
  // nothing changed.
  return useSyncExternalStore(thread.subscribe, () => thread.messages);
}

/** Wakes the service for the user, and goes on with work that was left unfinished in the workspace. */
export function useUnfinishedWork(session: ChatSession, workspaceId: string | undefined, active: boolean): void {
  useEffect(() => {
    if (active) warmupOrchestrator();
  }, [active]);
  useEffect(() => {
    if (active && workspaceId) void runAssistantJob(session);
  }, [session, workspaceId, active]);
  // Not tied to `active`, unlike the effect above: work that stopped without a network goes on
  // while another view is shown.
  useEffect(() => onConnectivityChange(() => void runAssistantJob(session)), [session]);
  useWindowEvents({ 'app-resume': () => void runAssistantJob(session) });
}
