import { Suspense, useEffect, useEffectEvent } from 'react';
import { lazyPart } from '../layout/lazyPart.tsx';
import { Presence } from '../motion/Presence.tsx';
import type { EmojiPickerProps } from './EmojiPicker.tsx';

const EmojiPicker = lazyPart(async () => ({ default: (await import('./EmojiPicker.tsx')).EmojiPicker }));

interface EmojiStickerPanelProps extends EmojiPickerProps {
  open: boolean;
  /** A reaction is always an emoji. */
  variant?: 'compose' | 'reactions';
}

/** Takes the place of the on-screen keyboard. It starts afresh each time it opens. */
export function EmojiStickerPanel({ open, variant = 'compose', onSelectSticker, ...picker }: EmojiStickerPanelProps) {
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
          <EmojiPicker {...picker} onSelectSticker={variant === 'compose' ? onSelectSticker : undefined} />
        </Suspense>
      </div>
    </Presence>
  );
}
