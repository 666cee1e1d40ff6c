/*
 * Plays one voice note inside a chat bubble, with a button, a seekable waveform and a clock. The
 * audio element is the source of truth: the button and the waveform act on it, and what is drawn
 * comes back through `usePlayback`. The same element is handed to `useActivePlayer` with the
 * source and a title.
 */
import Pause from 'lucide-react/icons/pause';
import Play from 'lucide-react/icons/play';
import { type ReactNode, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { mergeClassNames } from '../controls/classNames.ts';
import { IconButton } from '../controls/IconButton.tsx';
import { hapticConfirm } from '../motion/haptics.ts';
import { formatClock } from './formatClock.ts';
import { useActivePlayer } from './useActivePlayer.ts';
import { discoverDuration, usePlayback } from './usePlayback.ts';
import { Waveform } from './Waveform.tsx';

interface VoiceNotePlayerProps {
  /** Empty while the note is being fetched. */
  src: string;
  mine?: boolean;
  /** Names the note in the player bar. */
  author?: string;
  /** The message's time and ticks, for the lower right corner. */
  stamp?: ReactNode;
  className?: string;
}

export function VoiceNotePlayer({ src, mine, author, stamp, className }: VoiceNotePlayerProps) {
  // State instead of a ref: the element exists only after the first render, and setting it renders
  // again, so that both hooks receive it.
  const [audio, setAudio] = useState<HTMLAudioElement | null>(null);
  const { isPlaying, position, duration, played } = usePlayback(audio);
  // `||` rather than `??`, so an empty author gets the general title, too.
  useActivePlayer(audio, src, author || tx('Голосовое'));

  const toggle = () => {
    hapticConfirm();
    // `play()` returns a promise that rejects when playback is blocked or interrupted by a pause.
    // Without the catch that would be an unhandled rejection.
    if (isPlaying) audio?.pause();
    else audio?.play().catch(() => {});
  };
  const seek = (share: number) => {
    // With a duration of 80 seconds a share of 0.25 goes to second 20. While the duration is 0 or
    // NaN a seek is ignored.
    if (audio && duration) audio.currentTime = share * duration;
  };
  const Icon = isPlaying ? Pause : Play;

  return (
    <div
      className={mergeClassNames(
        mine ? 'chat-bubble-mine' : 'chat-bubble-theirs',
        'flex min-h-18 w-64 max-w-full items-center gap-3',
        className,
      )}
    >
      <IconButton
        label={isPlaying ? tx('Пауза') : tx('Слушать')}
        disabled={!src}
        onClick={toggle}
        className="bg-accent text-on-accent hover:bg-accent"
      >
        <Icon size={18} aria-hidden className="fill-current" />
      </IconButton>
      <div className="min-w-0 flex-1">
        <Waveform seed={src || 'default-voice-seed'} played={played} onSeek={seek} />
        <div className="flex items-baseline justify-between gap-2">
          <span className="text-muted text-small tabular-nums">
            {formatClock(isPlaying || position > 0.04 ? position : duration)}
          </span>
          {stamp}
        </div>
      </div>
      {/* biome-ignore lint/a11y/useMediaCaption: a voice note has none */}
      <audio
        ref={setAudio}
        hidden
        preload="metadata"
        src={src || undefined}
        onLoadedMetadata={(event) => discoverDuration(event.currentTarget)}
      />
    </div>
  );
}
