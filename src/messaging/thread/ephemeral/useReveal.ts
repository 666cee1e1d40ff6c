import { useRef, useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { useAction } from '../../../ui/controls/useAction.ts';
import type { EphemeralOpening } from '../../data/ephemeralMedia.ts';
import type { ChatMessage } from '../../data/messageTypes.ts';
import { burnEphemeralMedia, openEphemeralMedia } from '../state/changeMessages.ts';
import { useThread } from '../threadContext.ts';

/**
 * Opens timed or view-once media of somebody else. `reveal` answers whether it may be shown now; `resolve` fetches
 * its file, which the backend gives out only after the opening.
 */
export function useReveal(message: ChatMessage, resolve: () => Promise<string>) {
  const { thread } = useThread();
  const { run } = useAction();
  const [expiresAt, setExpiresAt] = useState<number | null>(null);
  /** Nobody had opened it before the user's first tap: neither a lost answer nor a failed download uses it up. */
  const isOwed = useRef<boolean>(undefined);
  const burn = () => void burnEphemeralMedia(thread, message.id);

  const open = async (): Promise<boolean> => {
    isOwed.current ??= !message.ephemeral_opened_at;
    const opening = await openEphemeralMedia(thread, message.id);
    if (opening.consumed_at) return false;
    if (!opening.first_open && isSpent(opening, message.viewOnce === true && !isOwed.current)) {
      burn();
      return false;
    }
    if (!(await resolve())) return false;
    isOwed.current = false;
    // The first viewer gets the whole time, however slow the download and however wrong the device's clock.
    const wholeTime = opening.first_open && message.timerSec ? currentTime().getTime() + message.timerSec * 1000 : null;
    setExpiresAt(wholeTime ?? (opening.expires_at ? Date.parse(opening.expires_at) : null));
    return true;
  };

  return { expiresAt, burn, reveal: async () => (await run(tx('Не удалось открыть временное медиа'), open)) === true };
}

function isSpent({ expires_at }: EphemeralOpening, wasSeenOnce: boolean): boolean {
  return wasSeenOnce || (expires_at !== null && Date.parse(expires_at) <= currentTime().getTime());
}
