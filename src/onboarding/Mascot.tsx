import { stickerById } from '../ui/stickers/catalogue.ts';
import { Sticker } from '../ui/stickers/Sticker.tsx';
import './onboarding.css';

/** One of the assistant's own stickers; it pops in anew whenever it changes. */
export function Mascot({ id = 'hello', size }: { id?: string; size: number }) {
  return (
    <span key={id} className="tour-sticker-pop inline-flex shrink-0">
      <Sticker sticker={stickerById(id)!} size={size} />
    </span>
  );
}
