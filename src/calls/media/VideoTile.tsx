import { mergeClassNames } from '../../ui/controls/classNames.ts';
import { usePlayedStream } from './usePlayedStream.ts';

interface VideoTileProps {
  stream: MediaStream | null;
  /** People expect to see themselves as in a mirror. */
  mirror?: boolean;
  className?: string;
}

/** Always muted: the other side is heard through `RemoteAudio`, and one's own voice would echo. */
export function VideoTile({ stream, mirror, className }: VideoTileProps) {
  const shown = stream?.getVideoTracks().length ? stream : null;
  const player = usePlayedStream<HTMLVideoElement>(shown);
  return (
    shown && (
      <video ref={player} autoPlay playsInline muted className={mergeClassNames(mirror && '-scale-x-100', className)} />
    )
  );
}
