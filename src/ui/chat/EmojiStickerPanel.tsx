import { Suspense, useEffect, useEffectEvent } from 'react';
import { lazyPart } from '../layout/lazyPart.tsx';
import { Presence } from '../motion/Presence.tsx';
import type { EmojiPickerProps } from './EmojiPicker.tsx';

const EmojiPicker = lazyPart(async () => ({ default: (await import('./EmojiPicker.tsx')).EmojiPicker }));

/** Takes the place of the on-screen keyboard. It starts afresh each time it opens. */
export function EmojiStickerPanel({ open, ...picker }: EmojiPickerProps & { open: boolean }) {
  const closeByEscape = useEffectEvent((event: KeyboardEvent) => event.key === 'Escape' && picker.onClose());
  useEffect(() => {
    if (!open) return;
    const listener = (event: KeyboardEvent) => closeByEscape(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, [open]);

  return (
    <Presence open={open}>
      <div data-composer-panel tabIndex={-1} className="chat-emoji-panel outline-none">
        <Suspense>
          <EmojiPicker {...picker} />
        </Suspense>
      </div>
    </Presence>
  );
}
