/*
 * Shows the active player of the page and controls it from outside the note that started it. The
 * player comes from a store shared through `activeVoicePlayer.ts`, its progress from the media
 * element itself. Buttons call the store's functions, and the store's listeners bring the result
 * back as a new render; without an active player nothing is drawn.
 */
import Pause from 'lucide-react/icons/pause';
import Play from 'lucide-react/icons/play';
import X from 'lucide-react/icons/x';
import { useSyncExternalStore } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { IconButton } from '../controls/IconButton.tsx';
import {
  getActiveVoicePlayer,
  setActivePlayerSpeed,
  stopActivePlayer,
  subscribeVoicePlayer,
  toggleActivePlayer,
  VOICE_SPEEDS,
} from './activeVoicePlayer.ts';
import { formatClock } from './formatClock.ts';
import { usePlayback } from './usePlayback.ts';

/** The strip at the top of a chat that controls whichever note plays. */
export function VoicePlayerBar() {
  // Snapshots are compared by identity. A new speed shows up because the store replaces the player
  // object instead of changing it in place.
  const player = useSyncExternalStore(subscribeVoicePlayer, getActiveVoicePlayer);
  // Must stay above the early return, since hooks have to run in the same order on each render;
  // null stands for no player. `played` also scales the line at the bottom edge: 0.5 fills half of
  // it.
  const { isPlaying, position, duration, played } = usePlayback(player?.el ?? null);
  if (!player) return null;

  const Icon = isPlaying ? Pause : Play;
  return (
    <div className="relative z-10 flex h-11 shrink-0 items-center border-border border-b bg-card px-1">
      <IconButton
        label={isPlaying ? tx('Пауза') : tx('Слушать')}
        onClick={toggleActivePlayer}
        className="text-accent-text"
      >
        <Icon size={18} aria-hidden className="fill-current" />
      </IconButton>
      <div className="min-w-0 flex-1">
        <p className="truncate font-semibold text-small leading-tight">{player.title}</p>
        <p className="text-caption text-muted tabular-nums">{`${formatClock(position)} / ${formatClock(duration)}`}</p>
      </div>
      <fieldset aria-label={tx('Скорость')} className="flex">
        {VOICE_SPEEDS.map((speed) => (
          <button
            key={speed}
            type="button"
            aria-pressed={speed === player.speed}
            onClick={() => setActivePlayerSpeed(speed)}
            className="group grid size-11 place-items-center font-semibold text-muted text-small"
          >
            <span className="rounded-chip px-2 py-0.5 group-aria-pressed:bg-accent/14 group-aria-pressed:text-accent-text">
              {`${speed}x`}
            </span>
          </button>
        ))}
      </fieldset>
      <IconButton label={tx('Закрыть плеер')} onClick={stopActivePlayer}>
        <X size={18} aria-hidden />
      </IconButton>
      <div
        aria-hidden
        className="absolute inset-x-0 bottom-0 h-0.5 origin-left bg-accent"
        style={{ scale: `${played} 1` }}
      />
    </div>
  );
}
