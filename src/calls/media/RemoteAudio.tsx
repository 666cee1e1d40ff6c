import { usePlayedStream } from './usePlayedStream.ts';

export function RemoteAudio({ stream }: { stream: MediaStream | null }) {
  // biome-ignore lint/a11y/useMediaCaption: a live voice has no captions
  return <audio ref={usePlayedStream<HTMLAudioElement>(stream)} autoPlay playsInline hidden />;
}
