/*
 * Sets the hold gesture up for voice notes and turns each finished recording into a file for
 * `onVoiceReady`. `VOICE` tells the recorder how to open the microphone and within which limits to
 * work; `deliver` then checks length and size before it plays the stop sound and hands the file
 * over. Failures of recording and of saving both reach the user through `onError`, and the stream
 * becomes meter levels instead of being returned.
 */
import { tx } from '../../core/i18n/translate.ts';
import { hapticSuccess } from '../motion/haptics.ts';
import { playSound } from '../sound/playSound.ts';
import type { Recording, RecordingFailure, RecordingMedium } from './holdRecorder.ts';
import { useHoldRecorder } from './useHoldRecorder.ts';
import { useVoiceLevels } from './useVoiceLevels.ts';

const VOICE_MAX_MS = 90_000;
const LARGEST_BYTES = 3_400_000;
/** A smaller file holds headers and no sound. */
const SMALLEST_BYTES = 800;
/**
 * In order of preference. When none is supported, `find` gives undefined and the browser picks its
 * own format.
 */
const FORMATS = ['audio/mp4', 'audio/webm;codecs=opus', 'audio/webm'];

/**
 * Plain values are wishes and not demands, so a microphone without these features still opens.
 */
export const SPEECH_MICROPHONE = { echoCancellation: true, noiseSuppression: true, autoGainControl: true };

const VOICE_FAILURE_TEXTS: Record<RecordingFailure, string> = {
  refused: 'Нужен доступ к микрофону. Разрешите во всплывающем окне или в настройках: Приложения → Duroz → Микрофон.',
  unavailable: 'Не удалось начать запись. Проверьте разрешение микрофона.',
  broken: 'Ошибка записи микрофона',
  limit: 'Достигнут лимит 1,5 мин — голосовое остановлено. Отправьте короче или файлом.',
};

const VOICE: RecordingMedium = {
  open: () => navigator.mediaDevices.getUserMedia({ audio: SPEECH_MICROPHONE }),
  createRecorder: (stream) =>
    new MediaRecorder(stream, { mimeType: FORMATS.find((format) => MediaRecorder.isTypeSupported(format)) }),
  sliceMs: 100,
  minMs: 350,
  maxMs: VOICE_MAX_MS,
  sendsAtLimit: false,
  cancelDistancePx: 72,
};

interface HoldToTalkOptions {
  disabled: boolean;
  onVoiceReady(file: File): unknown;
  /** A press too short to record. */
  onTap?(): void;
  /** Gets a text in the user's language. */
  onError(text: string): void;
}

/** Records a voice note while the button that `bind` is spread on is held. */
export function useHoldToTalkRecorder({ disabled, onVoiceReady, onTap, onError }: HoldToTalkOptions) {
  const deliver = async (recording: Recording) => {
    // The limit itself is too long: 89,999 ms passes, 90,000 doesn't.
    if (recording.elapsedMs >= VOICE_MAX_MS) {
      return onError(tx('Голосовое слишком длинное (макс. 1,5 мин). Запишите короче или отправьте файлом.'));
    }
    const file = voiceFile(recording);
    // Dropped without a sound or a message; exactly 800 bytes still pass.
    if (file.size < SMALLEST_BYTES) return;
    if (file.size > LARGEST_BYTES) return onError(tx('Голосовое превышает 3,4 МБ — отправьте короче.'));
    playSound('recordStop');
    hapticSuccess();
    try {
      // Awaited so that a rejected promise, and not just a direct throw, lands in the catch below.
      await onVoiceReady(file);
    } catch (failure) {
      onError(tx((failure as Error | null)?.message || 'Не удалось сохранить голосовое'));
    }
  };

  const { stream, ...recorder } = useHoldRecorder(VOICE, {
    disabled,
    onTap,
    onRecorded: deliver,
    onFailure: (failure) => onError(tx(VOICE_FAILURE_TEXTS[failure])),
  });
  return { ...recorder, levels: useVoiceLevels(stream) };
}

/**
 * The extension follows the type: `audio/mp4` gives m4a, while `audio/webm;codecs=opus` or an
 * empty type gives webm.
 */
function voiceFile({ pieces, mimeType }: Recording): File {
  const type = mimeType || 'audio/webm';
  return new File(pieces, `voice_${Date.now()}.${type.includes('mp4') ? 'm4a' : 'webm'}`, { type });
}
