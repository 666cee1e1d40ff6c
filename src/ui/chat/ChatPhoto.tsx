import { type ReactNode, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';

interface PhotoSize {
  width: number;
  height: number;
}

interface ChatPhotoProps {
  /** Empty while it is being fetched. */
  url: string;
  /** Keeps the feed still until the photo has arrived. */
  size?: PhotoSize;
  /** One of several, which stand in equal squares. */
  inAlbum?: boolean;
  disabled?: boolean;
  onClick: () => void;
  onError?: () => void;
  children?: ReactNode;
}

/** A photo between messages, with all its edges. A press opens it. */
export function ChatPhoto({ url, size, inAlbum, onError, children, ...button }: ChatPhotoProps) {
  const [shownSize, setShownSize] = useState(size ?? UNKNOWN_SIZE);
  return (
    <button
      type="button"
      aria-label={tx('Фото')}
      style={inAlbum ? undefined : photoFrame(shownSize)}
      className="relative block max-w-full overflow-hidden rounded-card bg-sunken text-muted text-small"
      {...button}
    >
      {url && (
        <img
          src={url}
          alt={tx('Фото')}
          decoding="async"
          draggable={false}
          onLoad={({ currentTarget: { naturalWidth: width, naturalHeight: height } }) =>
            // A drawing may have no size of its own.
            width && height && setShownSize({ width, height })
          }
          onError={onError}
          className={`size-full ${inAlbum ? 'object-cover' : 'object-scale-down'}`}
        />
      )}
      {children}
    </button>
  );
}

const UNKNOWN_SIZE = { width: 210, height: 210 };
const LONGEST_PX = 280;
/** A finger has to hit it, and the time to fit on it. */
const SHORTEST_PX = 132;
const NARROWEST = 1 / 3;
const WIDEST = 4;

/** The proportions of the photo. Only a strip, such as a long screenshot, gets a frame that it doesn't fill. */
function photoFrame({ width, height }: PhotoSize): { width: number; aspectRatio: number } {
  const aspectRatio = Math.min(Math.max(width / height, NARROWEST), WIDEST);
  const longest = Math.min(Math.max(width, height, SHORTEST_PX), LONGEST_PX);
  return { width: longest * Math.min(aspectRatio, 1), aspectRatio };
}
