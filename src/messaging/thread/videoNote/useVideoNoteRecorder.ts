/*
 * Sets up the shared hold-to-record hook for video notes and turns its result into a file. The
 * medium tells the hook how to open the camera, build a recorder and limit the length. A finished
 * recording goes through `deliver`, which turns down empty or tiny ones, and otherwise plays the
 * feedback and hands the file on. Failures of the camera, the recording and the sending all end in
 * `onError` as a translated text.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { hapticSuccess } from '../../../ui/motion/haptics.ts';
import { playSound } from '../../../ui/sound/playSound.ts';
import type { Recording, RecordingFailure, RecordingMedium } from '../../../ui/voice/holdRecorder.ts';
import { useHoldRecorder } from '../../../ui/voice/useHoldRecorder.ts';
import { SPEECH_MICROPHONE } from '../../../ui/voice/useHoldToTalkRecorder.ts';
import { pickVideoNoteMime, videoFileExtension, videoMimeOf } from '../../data/mediaTypes.ts';

/**
 * Also the full circle of the overlay's progress ring, so the limit and the ring change together.
 */
export const VIDEO_NOTE_MAX_MS = 60_000;
/** A smaller file holds headers and no picture. */
const SMALLEST_BYTES = 2000;

const CAMERA_FAILURE_TEXTS: Partial<Record<RecordingFailure, string>> = {
  refused: 'Нужен доступ к камере и микрофону для кружка.',
  unavailable: 'Не удалось запустить камеру.',
  broken: 'Ошибка записи видео',
};

const VIDEO_NOTE: RecordingMedium = {
  open: () =>
    navigator.mediaDevices.getUserMedia({
      video: { facingMode: 'user', width: { ideal: 480 }, height: { ideal: 480 }, frameRate: { ideal: 30, max: 30 } },
      audio: SPEECH_MICROPHONE,
    }),
  createRecorder,
  sliceMs: 250,
  minMs: 350,
  maxMs: VIDEO_NOTE_MAX_MS,
  sendsAtLimit: true,
  cancelDistancePx: 65,
};

interface VideoNoteOptions {
  disabled: boolean;
  /**
   * Failure has to come as a rejected promise: its message is shown through `onError`, while an
   * exception thrown before the promise is returned would pass by the `catch`.
   */
  onVideoReady(file: File, durationSec: number): Promise<void>;
  onTap(): void;
  onError(text: string): void;
}

/** Records a round video note while the button that `bind` is spread on is held. */
export function useVideoNoteRecorder({ disabled, onVideoReady, onTap, onError }: VideoNoteOptions) {
  const deliver = ({ pieces, mimeType, elapsedMs }: Recording) => {
    // Checked before a File is built, since no pieces and a file that is too small call for
    // different advice to the user.
    if (pieces.length === 0) return onError(tx('Кружок не записался. Зажмите кнопку и подержите секунду.'));
    const type = videoMimeOf(mimeType);
    const file = new File(pieces, `videonote_${Date.now()}.${videoFileExtension(type)}`, { type });
    if (file.size < SMALLEST_BYTES) return onError(tx('Кружок пустой. Проверьте камеру и зажмите ещё раз.'));
    playSound('recordStop');
    hapticSuccess();
    // The length is in whole seconds and at least 1: 350 ms rounds to 0 and is raised to 1, and
    // 2,600 ms becomes 3.
    onVideoReady(file, Math.max(1, Math.round(elapsedMs / 1000))).catch((failure: Error) =>
      onError(tx(failure.message || 'Не удалось отправить кружок')),
    );
  };

  return useHoldRecorder(VIDEO_NOTE, {
    disabled,
    onTap,
    onRecorded: deliver,
    onFailure: (failure) => onError(tx(CAMERA_FAILURE_TEXTS[failure])),
  });
}

/** Some browsers refuse the bit rates, some even the type that they claim to support. */
function createRecorder(stream: MediaStream): MediaRecorder {
  const mimeType = pickVideoNoteMime((type) => MediaRecorder.isTypeSupported(type), navigator.userAgent);
  // From the most exact request to the loosest: type with bit rates, then the type alone. The
  // constructor throws on options it refuses, which moves the loop on.
  for (const options of [{ mimeType, videoBitsPerSecond: 900_000, audioBitsPerSecond: 64_000 }, { mimeType }]) {
    try {
      return new MediaRecorder(stream, options);
    } catch {
      // Next, with less.
    }
  }
  // The browser picks everything itself. This stands outside the `try`, so a refusal here reaches
  // the caller.
  return new MediaRecorder(stream);
}
