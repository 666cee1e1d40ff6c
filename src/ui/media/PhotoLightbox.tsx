/*
 * Shows a photo over the whole screen, with zooming, and with a badge if it can be viewed once or
 * is timed. `useBurningMedia` receives the photo's terms together with `onBurn` and `onClose`, and
 * returns the seconds left and a `close`. The dialog, the tap beside the photo and the button all
 * use that `close`, so closing passes through the hook that handles the burning.
 * `isEphemeralMedia` decides both about the badge and about the protection of the screen.
 */
import Eye from 'lucide-react/icons/eye';
import Timer from 'lucide-react/icons/timer';
import { isEphemeralMedia } from '../../core/files/kinds.ts';
import { tx } from '../../core/i18n/translate.ts';
import { CloseButton } from '../dialogs/CloseButton.tsx';
import { DialogFrame } from '../dialogs/DialogFrame.tsx';
import { useBlockedTaps } from './useBlockedTaps.ts';
import { useBurningMedia } from './useBurningMedia.ts';
import { usePinchZoom } from './usePinchZoom.ts';
import { useSecureScreen } from './useSecureScreen.ts';
import { useStillPage } from './useStillPage.ts';

interface PhotoLightboxProps {
  src: string;
  alt: string;
  onClose: () => void;
  /** Seconds of a timed photo. */
  timerSec?: number | null;
  viewOnce?: boolean;
  expiresAt?: string | number | Date | null;
  /** Called once, when the photo has to be destroyed. */
  onBurn?: () => void;
  /** The signed-in person sent it. */
  mine?: boolean;
}

export function PhotoLightbox(props: PhotoLightboxProps) {
  const { src, alt, onClose, timerSec, viewOnce = false, expiresAt, onBurn, mine = false } = props;
  const { secondsLeft, close } = useBurningMedia({ viewOnce, timerSec, expiresAt, mine, onBurn, onClose });
  const zoom = usePinchZoom();
  const areTapsBlocked = useBlockedTaps();
  useSecureScreen(isEphemeralMedia(viewOnce, timerSec));
  useStillPage();

  return (
    <DialogFrame
      open
      onClose={close}
      backdrop={false}
      aria-label={tx('Просмотр фото')}
      onClick={(event) => {
        // A click on the photo bubbles up to here with the image as its target, so this closes
        // just for a click on the dialog itself. The block keeps the tap that opened the photo
        // from closing it too.
        if (event.target === event.currentTarget && !areTapsBlocked) close();
      }}
      className="lightbox size-full touch-none select-none items-center justify-center overflow-hidden bg-black text-white"
    >
      <img
        {...zoom.handlers}
        src={src}
        alt={alt}
        draggable={false}
        className="max-h-full max-w-full object-contain"
        style={zoom.style}
      />
      <EphemeralBadge viewOnce={viewOnce} timerSec={timerSec} secondsLeft={secondsLeft} />
      <div className="absolute top-[max(0.75rem,env(safe-area-inset-top))] right-3">
        <CloseButton onClick={close} className="bg-black/50 text-white hover:bg-black/70" />
      </div>
    </DialogFrame>
  );
}

interface EphemeralBadgeProps {
  viewOnce: boolean;
  timerSec?: number | null;
  /**
   * Null while there is no countdown value; the badge then shows the whole `timerSec`.
   */
  secondsLeft: number | null;
}

/**
 * Viewing once outranks a timer when both are set. With a `timerSec` of 3 and no countdown yet the
 * badge reads 3, while a `secondsLeft` of 0 is shown as 0, because `??` passes over null and
 * undefined alone.
 */
function EphemeralBadge({ viewOnce, timerSec, secondsLeft }: EphemeralBadgeProps) {
  if (!isEphemeralMedia(viewOnce, timerSec)) return null;
  return (
    <p className="pointer-events-none absolute top-[max(0.75rem,env(safe-area-inset-top))] left-3 flex min-h-11 items-center gap-2 rounded-chip bg-black/50 px-4 font-medium text-small">
      {viewOnce ? <Eye size={16} aria-hidden /> : <Timer size={16} aria-hidden className="avatar-pulse" />}
      {viewOnce ? tx('1 просмотр · закроете — сгорит') : tx('Сгорит через: {n}с', { n: secondsLeft ?? timerSec ?? 0 })}
    </p>
  );
}
