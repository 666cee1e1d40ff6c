import { muteAllSounds, playRecordStartCue } from '../sound/playSound.ts';

/** A press must last this long before the microphone is asked for. */
const HOLD_START_DELAY_MS = 180;
/** Some browsers never report that the recorder has stopped. */
const STOP_WAIT_MS = 1500;

/** What differs between a voice note and a video note. */
export interface RecordingMedium {
  open(): Promise<MediaStream>;
  createRecorder(stream: MediaStream): MediaRecorder;
  sliceMs: number;
  minMs: number;
  maxMs: number;
  /** At `maxMs` the recording is sent instead of discarded. */
  sendsAtLimit: boolean;
  cancelDistancePx: number;
}

export interface Recording {
  pieces: Blob[];
  mimeType: string;
  elapsedMs: number;
}

export type RecordingFailure = 'refused' | 'unavailable' | 'broken' | 'limit';

export interface RecorderView {
  /** Set from the real start of capture until its end. */
  capture: { stream: MediaStream; startedAt: number } | null;
  canceling: boolean;
}

export interface RecorderEvents {
  onChange(view: RecorderView): void;
  onRecorded(recording: Recording): void;
  onTap(): void;
  onFailure(failure: RecordingFailure): void;
}

interface Release {
  send: boolean;
  canceling: boolean;
  recorderReady: boolean;
  starting: boolean;
  elapsedMs: number;
  minMs: number;
}

/** A release while the permission prompt is open is no tap: the user did hold the button. */
function isTapRelease({ send, canceling, recorderReady, starting, elapsedMs, minMs }: Release): boolean {
  if (!send || canceling) return false;
  return recorderReady ? elapsedMs < minMs : !starting;
}

/** One press of the button. Every step that comes back from an await first checks that it is still the current one. */
interface Attempt {
  phase: 'holding' | 'starting' | 'recording' | 'finishing';
  canceling: boolean;
  timer: ReturnType<typeof setTimeout>;
  pieces: Blob[];
  stream?: MediaStream;
  recorder?: MediaRecorder;
  capture: RecorderView['capture'];
}

/** Records while a button is held. Whichever way a press ends, the devices are released and the sounds unmuted. */
export class HoldRecorder {
  private attempt: Attempt | null = null;

  constructor(
    private readonly medium: RecordingMedium,
    private readonly events: RecorderEvents,
  ) {}

  get isIdle(): boolean {
    return !this.attempt;
  }

  get isCapturing(): boolean {
    return Boolean(this.attempt?.recorder);
  }

  press(): void {
    if (this.attempt) return;
    const timer = setTimeout(() => void this.start(attempt), HOLD_START_DELAY_MS);
    const attempt: Attempt = { phase: 'holding', canceling: false, timer, pieces: [], capture: null };
    this.attempt = attempt;
  }

  /** `leftPx`: how far the finger is to the left of where it came down. */
  slide(leftPx: number): void {
    const canceling = leftPx > this.medium.cancelDistancePx;
    if (!this.attempt || this.attempt.phase === 'finishing' || this.attempt.canceling === canceling) return;
    this.attempt.canceling = canceling;
    this.report();
  }

  async release(): Promise<void> {
    const { attempt } = this;
    if (!attempt || attempt.phase === 'finishing') return;
    const { recorder, canceling, capture } = attempt;
    const elapsedMs = capture ? Date.now() - capture.startedAt : 0;
    const starting = attempt.phase === 'starting';
    const { minMs } = this.medium;
    const isTap = isTapRelease({ send: true, canceling, recorderReady: !!recorder, starting, elapsedMs, minMs });
    if (isTap || canceling || !recorder) {
      this.reset();
      if (isTap) this.events.onTap();
      return;
    }

    attempt.phase = 'finishing';
    clearTimeout(attempt.timer);
    await stopAndFlush(recorder);
    if (this.attempt !== attempt) return;
    this.reset();
    this.events.onRecorded({
      pieces: attempt.pieces,
      mimeType: recorder.mimeType || attempt.pieces[0]?.type || '',
      elapsedMs,
    });
  }

  /** Ends the press without sending. */
  reset(): void {
    const { attempt } = this;
    if (!attempt) return;
    this.attempt = null;
    clearTimeout(attempt.timer);
    if (attempt.recorder && attempt.recorder.state !== 'inactive') attempt.recorder.stop();
    if (attempt.stream) stopTracks(attempt.stream);
    if (attempt.capture) muteAllSounds(false);
    this.report();
  }

  private async start(attempt: Attempt): Promise<void> {
    attempt.phase = 'starting';
    try {
      const stream = await this.medium.open();
      if (this.attempt !== attempt) return stopTracks(stream);
      attempt.stream = stream;
      await playRecordStartCue();
      if (this.attempt === attempt) this.capture(attempt, stream);
    } catch (failure) {
      this.fail(
        attempt,
        /NotAllowed|Permission|denied|SecurityError/i.test(String(failure)) ? 'refused' : 'unavailable',
      );
    }
  }

  private capture(attempt: Attempt, stream: MediaStream): void {
    const recorder = this.medium.createRecorder(stream);
    recorder.ondataavailable = ({ data }) => data.size > 0 && attempt.pieces.push(data);
    recorder.onerror = () => this.fail(attempt, 'broken');
    recorder.start(this.medium.sliceMs);
    muteAllSounds(true);
    attempt.recorder = recorder;
    attempt.capture = { stream, startedAt: Date.now() };
    attempt.phase = 'recording';
    attempt.timer = setTimeout(
      () => (this.medium.sendsAtLimit ? void this.release() : this.fail(attempt, 'limit')),
      this.medium.maxMs,
    );
    this.report();
  }

  private fail(attempt: Attempt, failure: RecordingFailure): void {
    if (this.attempt !== attempt) return;
    this.reset();
    this.events.onFailure(failure);
  }

  private report(): void {
    this.events.onChange({ capture: this.attempt?.capture ?? null, canceling: this.attempt?.canceling ?? false });
  }
}

function stopAndFlush(recorder: MediaRecorder): Promise<void> {
  return new Promise((resolve) => {
    if (recorder.state === 'inactive') return resolve();
    recorder.onstop = () => resolve();
    setTimeout(resolve, STOP_WAIT_MS);
    recorder.stop();
  });
}

function stopTracks(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}
