import type { RealtimeChannel } from '@supabase/supabase-js';
import { supabase } from '../../core/backend/client.ts';

export const teamChatChannelName = (conversationId: string): string => `team-chat-${conversationId}`;
export const inboxChannelName = (userId: string): string => `inbox-${userId}`;

/** On a public channel anybody who knows an id could listen and forge; on a private one the backend checks both. */
export const PRIVATE_CHANNEL = { private: true } as const;

export type ChannelStatus = 'SUBSCRIBED' | 'CHANNEL_ERROR' | 'TIMED_OUT' | 'CLOSED';

export interface ChannelListener {
  /** The payload is whatever another member sent. A page doesn't hear what it sent on a channel that it has joined. */
  onBroadcast(event: string, payload: Record<string, unknown>): void;
  /** "SUBSCRIBED" comes again after each reconnect; what was sent in between is lost. */
  onStatus?(status: ChannelStatus): void;
}

/** The client has one object per topic, so all who listen to a topic share it. */
const joined = new Map<string, { channel: RealtimeChannel; listeners: Set<ChannelListener> }>();

/** Joins a private broadcast channel; returns the function that leaves it. */
export function listenToChannel(name: string, listener: ChannelListener): () => void {
  const { channel, listeners } = joined.get(name) ?? join(name);
  listeners.add(listener);
  if (channel.state === 'joined') listener.onStatus?.('SUBSCRIBED');
  return () => {
    if (!listeners.delete(listener) || listeners.size > 0) return;
    joined.delete(name);
    void supabase.removeChannel(channel);
  };
}

function join(name: string) {
  const listeners = new Set<ChannelListener>();
  const channel = supabase
    .channel(name, { config: PRIVATE_CHANNEL })
    .on('broadcast', { event: '*' }, ({ event, payload }) => {
      for (const listener of listeners) listener.onBroadcast(event, typeof payload === 'object' ? { ...payload } : {});
    })
    .subscribe((status) => {
      for (const listener of listeners) listener.onStatus?.(status);
    });
  const entry = { channel, listeners };
  joined.set(name, entry);
  return entry;
}

/** Best effort, never fails. */
export async function broadcastToChannel(name: string, event: string, payload: object): Promise<void> {
  try {
    const held = joined.get(name)?.channel;
    if (held?.state === 'joined') await held.send({ type: 'broadcast', event, payload });
    else await broadcastWithoutJoining(name, event, payload);
  } catch {
    // Receivers also watch the row changes, so a lost broadcast only delays an update.
  }
}

/** Joining takes the right to listen, which nobody has for another person's inbox; HTTP asks only for that to send. */
async function broadcastWithoutJoining(name: string, event: string, payload: object): Promise<void> {
  await supabase.realtime.setAuth();
  const channel = supabase.channel(name, { config: PRIVATE_CHANNEL });
  const sent = channel.httpSend(event, payload);
  // Removed before anything else runs, so that a thread that opens meanwhile is not handed this object.
  if (!joined.has(name)) void supabase.removeChannel(channel);
  await sent;
}

/**
 * Finds out soon whether the channels still work, and connects anew. By itself the client notices a lost network within a
 * minute, tries ever more rarely, and not at all while nobody looks at the page. Call it every few seconds while a call
 * needs them.
 */
export function checkChannels(): void {
  const { realtime } = supabase;
  // A second one before the first was answered gives the connection up.
  if (realtime.isConnected()) return void realtime.sendHeartbeat();
  realtime.connect();
  if (realtime.isConnecting()) return;
  realtime.reconnectTimer.reset();
  realtime.reconnectTimer.scheduleTimeout();
}

/** How long a working connection may take to answer. */
const PROOF_MS = 4000;

/** After a change of network or a sleep the connection may look alive and bring nothing more. */
export function reviveChannels(): void {
  if (proof) return;
  checkChannels();
  proof = setTimeout(() => {
    proof = undefined;
    checkChannels();
  }, PROOF_MS);
}
let proof: ReturnType<typeof setTimeout> | undefined;

export async function broadcastToConversation(conversationId: string, event: string, payload: object): Promise<void> {
  if (conversationId) await broadcastToChannel(teamChatChannelName(conversationId), event, payload);
}
