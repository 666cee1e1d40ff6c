/*
 * Plays a video or video note in a chat, including one that burns after viewing. CircleVideoPlayer
 * holds the stage: sealed media shows a button until onReveal agrees, then OpenVideo plays it, and
 * its onBurned callback swaps the player for a placeholder. OpenVideo keeps the video element in
 * state and shares it with the playback and active player hooks, while useBurningMedia supplies
 * the countdown and the burn call. The helpers at the end deal with the preview frame and with
 * autoplay refusals.
 */
import Flame from 'lucide-react/icons/flame';
import Play from 'lucide-react/icons/play';
import { useEffect, useState } from 'react';
import { isEphemeralMedia } from '../../../core/files/kinds.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { useBurningMedia } from '../../../ui/media/useBurningMedia.ts';
import { useSecureScreen } from '../../../ui/media/useSecureScreen.ts';
import { hapticConfirm } from '../../../ui/motion/haptics.ts';
import { useActivePlayer } from '../../../ui/voice/useActivePlayer.ts';
import { usePlayback } from '../../../ui/voice/usePlayback.ts';
import { withFirstFrameHint } from '../../data/mediaTypes.ts';
import { burnedMediaLabel } from '../../data/messageDecode.ts';
import { BurnTimerIcon } from './BurnTimerIcon.tsx';
import { burnTimerLabel, VIEW_ONCE } from './burnTimer.ts';
import { EphemeralMediaButton } from './EphemeralMediaButton.tsx';
import { ProgressRing } from './ProgressRing.tsx';

interface CircleVideoPlayerProps {
  /** Empty while it is being fetched. */
  src: string;
  author: string;
  /** A video note; otherwise a 16:9 frame. */
  circular: boolean;
  mine: boolean;
  viewOnce?: boolean;
  timerSec?: number;
  expiresAt: number | null;
  /** Answers whether sealed media may be shown. */
  onReveal?: () => Promise<boolean>;
  onBurn: () => void;
}

const frameOf = (circular: boolean) =>
  circular ? 'aspect-square w-[min(260px,70vw)] rounded-full' : 'aspect-video w-64 rounded-card';

/** A video or a video note. One that burns goes from sealed to open to burned, and never back. */
export function CircleVideoPlayer(props: CircleVideoPlayerProps) {
  const { circular, mine, viewOnce, timerSec, onReveal } = props;
  // Evaluated on mount only: later changes of viewOnce or timerSec don't seal an open video again.
  const [stage, setStage] = useState<'sealed' | 'open' | 'burned'>(
    isEphemeralMedia(viewOnce, timerSec) ? 'sealed' : 'open',
  );

  if (stage === 'sealed') {
    // Without onReveal the media opens at once. If the answer is false, the stage stays sealed and
    // the button can be tapped again.
    const reveal = async () => (!onReveal || (await onReveal())) && setStage('open');
    return <EphemeralMediaButton mine={mine} viewOnce={viewOnce} timerSec={timerSec} onClick={reveal} />;
  }
  // Reaching the burned stage unmounts OpenVideo and its video element with it.
  if (stage === 'open') return <OpenVideo {...props} onBurned={() => setStage('burned')} />;
  return (
    <p
      className={`${frameOf(circular)} flex max-w-full items-center justify-center gap-2 border border-muted border-dashed text-muted`}
    >
      <Flame size={18} aria-hidden />
      {burnedMediaLabel(circular ? 'video_note' : 'video')}
    </p>
  );
}

function OpenVideo({ onBurned, ...props }: CircleVideoPlayerProps & { onBurned: () => void }) {
  const { src, circular, mine, viewOnce = false, timerSec } = props;
  const isEphemeral = isEphemeralMedia(viewOnce, timerSec);
  // State rather than a ref: setting it renders again, so the hooks and the effect below receive
  // the element once it is mounted.
  const [video, setVideo] = useState<HTMLVideoElement | null>(null);
  const [hasFrame, setHasFrame] = useState(false);
  const { isPlaying, played } = usePlayback(video);
  // The hook's close serves as burn here, and its onClose moves the parent to the burned stage.
  const { secondsLeft, close: burn } = useBurningMedia({ ...props, viewOnce, onClose: onBurned });
  useActivePlayer(video, src, props.author);
  // Ephemeral media asks for the secure screen even while paused; an ordinary video does so only
  // while it plays.
  useSecureScreen(isPlaying || isEphemeral);

  // The tap that revealed it also starts it.
  useEffect(() => {
    // Waits for both the element and a source, because src may still be empty on the first render.
    // The effect runs again when it arrives.
    if (isEphemeral && video && src) void play(video);
  }, [isEphemeral, video, src]);

  const toggle = () => {
    if (!video || !src) return;
    hapticConfirm();
    if (isPlaying) video.pause();
    else void play(video);
  };
  // Folds both kinds of limit into the one number that the icon and the label take: view-once
  // gives -1, no timer gives 0.
  const timer = viewOnce ? VIEW_ONCE : (timerSec ?? 0);

  // For view-once media of somebody else any pause burns it, whether by a tap or by reaching the
  // end; the author's own copy is spared. The pulse lasts until a frame can be shown, which either
  // canplay or the end of a seek reports. The badge shows the full timer for the author or while
  // no countdown runs, and the seconds left otherwise.
  return (
    <button
      type="button"
      aria-label={isPlaying ? tx('Пауза') : circular ? tx('Смотреть кружок') : tx('Смотреть видео')}
      onClick={toggle}
      className={`${frameOf(circular)} relative grid max-w-full place-items-center overflow-hidden bg-sunken ${hasFrame ? '' : 'animate-pulse'}`}
    >
      {/* biome-ignore lint/a11y/useMediaCaption: a message's video has none */}
      <video
        ref={setVideo}
        src={withFirstFrameHint(src) || undefined}
        preload="metadata"
        playsInline
        onLoadedMetadata={({ currentTarget }) => showFirstFrame(currentTarget)}
        onCanPlay={() => setHasFrame(true)}
        onSeeked={() => setHasFrame(true)}
        // The end of play is a pause too.
        onPause={viewOnce && !mine ? burn : undefined}
        className="absolute inset-0 size-full object-cover"
      />
      {circular && <ProgressRing share={isPlaying ? played : 0} className="stroke-white/85" />}
      {hasFrame && !isPlaying && (
        <span className="relative grid size-12 place-items-center rounded-full bg-black/55 text-white">
          <Play size={20} aria-hidden className="fill-current" />
        </span>
      )}
      {isEphemeral && (
        <span className="absolute top-4 flex items-center gap-1 rounded-chip bg-black/65 px-2 py-0.5 font-semibold text-caption text-white">
          <BurnTimerIcon sec={timer} size={12} />
          {secondsLeft === null || mine ? burnTimerLabel(timer) : tx('{n} с', { n: secondsLeft })}
        </span>
      )}
    </button>
  );
}

/** Phones show no picture of a video that stands at its very beginning. */
function showFirstFrame(video: HTMLVideoElement): void {
  // A small seek makes the frame appear: 0.08 s for a video longer than a second, 0.001 s for a
  // shorter one. A video that is playing or already further in is left alone.
  if (video.paused && video.currentTime < 0.05) video.currentTime = video.duration > 1 ? 0.08 : 0.001;
}

/** A browser that refuses to start with sound still starts without it. */
async function play(video: HTMLVideoElement): Promise<void> {
  // Undoes the preview seek, so that play starts at 0 instead of 0.08. A video paused at 3 s
  // resumes there.
  if (video.currentTime > 0 && video.currentTime < 0.2) video.currentTime = 0;
  // An earlier refusal may have left the element muted, so each start tries with sound again.
  video.muted = false;
  try {
    await video.play();
  } catch (refusal) {
    // Other failures, such as a pause that interrupts the start, end quietly without a second
    // attempt.
    if ((refusal as Error).name !== 'NotAllowedError') return;
    video.muted = true;
    await video.play().catch(() => {});
  }
}
