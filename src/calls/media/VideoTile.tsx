import { useEffect } from 'react';
import { mergeClassNames } from '../../ui/controls/classNames.ts';
import { isBlack } from './isBlack.ts';
import { usePlayedStream } from './usePlayedStream.ts';

const LOOK_EVERY_MS = 500;

interface VideoTileProps {
  stream: MediaStream | null;
  /** People expect to see themselves as in a mirror. */
  mirror?: boolean;
  /** Hears again and again whether there is anything to see. */
  onLook?(hasPicture: boolean): void;
  className?: string;
}

/** Always muted: the other side is heard through `RemoteAudio`, and nobody wants to hear himself. */
export function VideoTile({ stream, mirror, onLook, className }: VideoTileProps) {
  const shown = stream?.getVideoTracks().length ? stream : null;
  const player = usePlayedStream<HTMLVideoElement>(shown);

  useEffect(() => {
    if (!onLook) return;
    const clock = setInterval(() => onLook(player.current !== null && !isBlack(player.current)), LOOK_EVERY_MS);
    return () => clearInterval(clock);
  }, [onLook, player]);

  return (
    shown && (
      <video ref={player} autoPlay playsInline muted className={mergeClassNames(mirror && '-scale-x-100', className)} />
    )
  );
}
