/*
 * Joins one Supabase presence channel under the user's id and hands its state to onState on each
 * sync. A beat, run on joining and then every 30 seconds, touches last-seen, tracks the user's
 * entry in the channel and calls onHeartbeat. The callbacks go through effect events, so new props
 * are picked up without leaving the channel; a new userId makes it join again.
 */
import type { RealtimeChannel } from '@supabase/supabase-js';
import { useEffect, useEffectEvent, useRef } from 'react';
import { supabase } from '../../core/backend/client.ts';
import { onVisibilityChange } from '../../core/live/onVisibilityChange.ts';
import { currentTime } from '../../core/time/currentTime.ts';
import { PRIVATE_CHANNEL } from '../data/channels.ts';
import { touchLastSeen } from './lastSeen.ts';

const PRESENCE_CHANNEL = 'doroz-presence-v1';
const PRESENCE_HEARTBEAT_MS = 30_000;

interface PresenceChannelOptions {
  userId: string;
  /** Undefined until the person's own profile is known, which may say to hide. */
  hideOnline: boolean | undefined;
  onState(state: Record<string, object[]>): void;
  onHeartbeat(): void;
}

/** Keeps the user in the channel that all signed-in pages share, and the user's last-seen time fresh. */
export function usePresenceChannel({ userId, hideOnline, onState, onHeartbeat }: PresenceChannelOptions): void {
  const joined = useRef<RealtimeChannel>(null);
  const showState = useEffectEvent(onState);
  // Sends nothing while hideOnline is undefined, so no entry goes out without the person's choice.
  // The state check drops calls made before the join or after cleanup.
  const announce = useEffectEvent((hidden = hideOnline) => {
    if (hidden === undefined || joined.current?.state !== 'joined') return;
    const now = currentTime();
    void joined.current.track({ user_id: userId, hide_online: hidden, last_seen_at: now.toISOString(), at: +now });
  });
  const beat = useEffectEvent(() => {
    void touchLastSeen(userId);
    announce();
    onHeartbeat();
  });

  useEffect(() => {
    const channel = supabase.channel(PRESENCE_CHANNEL, { config: { ...PRIVATE_CHANNEL, presence: { key: userId } } });
    joined.current = channel;
    // "sync" follows every join and leave.
    channel
      .on('presence', { event: 'sync' }, () => showState(channel.presenceState()))
      .subscribe((status) => {
        if (status === 'SUBSCRIBED') beat();
      });

    const touch = () => void touchLastSeen(userId);
    const heartbeat = setInterval(() => beat(), PRESENCE_HEARTBEAT_MS);
    window.addEventListener('pagehide', touch);
    const stopWatching = onVisibilityChange(touch);
    return () => {
      clearInterval(heartbeat);
      window.removeEventListener('pagehide', touch);
      stopWatching();
      joined.current = null;
      void supabase.removeChannel(channel);
    };
  }, [userId]);

  // A changed setting goes out at once instead of waiting up to 30 seconds for the next beat. On
  // mount the channel has not joined yet, so the beat on SUBSCRIBED makes the first announcement.
  useEffect(() => announce(hideOnline), [hideOnline]);
}
