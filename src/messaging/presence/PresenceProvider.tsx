/*
 * Joins the presence channel, a board of what is known about people, and the user's own setting
 * into one context value. The board lives outside React state and reports a visible change through
 * `redraw`, which raises the revision and so renews the value for its readers.
 */
import { type ReactNode, useMemo, useReducer, useState } from 'react';
import { type Profile, useAuth } from '../../core/auth/authContext.ts';
import { supabase } from '../../core/backend/client.ts';
import { createPresenceBoard } from './presenceBoard.ts';
import { PresenceContext, type PresenceContextValue } from './presenceContext.ts';
import { describePresence, NOBODY } from './presenceStatus.ts';
import { usePresenceChannel } from './usePresenceChannel.ts';

/** Who is online, for one signed-in user: mount it anew for another. */
export function PresenceProvider({ profile, children }: { profile: Profile; children: ReactNode }) {
  const { applyProfilePatch } = useAuth();
  const { id: userId, hide_online } = profile;
  const hideOnline = hide_online === true;
  const [revision, redraw] = useReducer((count: number) => count + 1, 0);
  const [board] = useState(() => createPresenceBoard(redraw));
  // Kept in state so that its identity survives redraws; otherwise effects that depend on it would
  // run again at each one.
  const [ensurePresence] = useState(
    (): PresenceContextValue['ensurePresence'] => (ids) => void board.readProfiles(ids),
  );
  // The heartbeat redraws too, since «5 мин. назад» ages by itself.
  usePresenceChannel({ userId, hideOnline: hide_online, onState: board.showChannel, onHeartbeat: redraw });

  // biome-ignore lint/correctness/useExhaustiveDependencies: the revision stands for what the board holds
  const value = useMemo<PresenceContextValue>(
    () => ({
      hideOnline,
      ensurePresence,
      infoFor(id) {
        if (!id) return NOBODY;
        // For the user's own id the spread comes last, so the current setting wins over what the
        // board holds.
        return describePresence({ ...board.personOf(id), ...(id === userId && { online: true, hidden: hideOnline }) });
      },
      async setHideOnline(hidden) {
        // Applied before the request, so the screen follows at once; on an error the opposite
        // value is put back before the throw.
        applyProfilePatch({ hide_online: hidden });
        const { error } = await supabase.from('profiles').update({ hide_online: hidden }).eq('id', userId);
        if (!error) return;
        applyProfilePatch({ hide_online: !hidden });
        throw new Error(error.message);
      },
    }),
    [revision, board, ensurePresence, userId, hideOnline, applyProfilePatch],
  );
  return <PresenceContext value={value}>{children}</PresenceContext>;
}
