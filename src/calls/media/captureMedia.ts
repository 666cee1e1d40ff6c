import type { CallKind } from '../../core/navigation/callContext.ts';

const AUDIO_CAPTURE_CONSTRAINTS = { echoCancellation: true, noiseSuppression: true, autoGainControl: true };
const VIDEO_CAPTURE_CONSTRAINTS = { facingMode: 'user', width: { ideal: 640 }, height: { ideal: 360 } };

/** A video call without a usable camera goes on with the microphone alone. */
export async function captureCallMedia(kind: CallKind): Promise<MediaStream> {
  const { mediaDevices } = navigator;
  if (!mediaDevices) throw new DOMException('Микрофон недоступен на этом устройстве', 'NotFoundError');
  // Some browsers list nothing until they have been allowed to capture.
  const devices = await mediaDevices.enumerateDevices().catch(() => []);
  if (devices.length > 0 && !devices.some((device) => device.kind === 'audioinput')) {
    throw new DOMException('Requested device not found', 'NotFoundError');
  }
  const audio = AUDIO_CAPTURE_CONSTRAINTS;
  const microphoneAlone = () => mediaDevices.getUserMedia({ audio });
  if (kind === 'audio') return microphoneAlone();
  return mediaDevices.getUserMedia({ audio, video: VIDEO_CAPTURE_CONSTRAINTS }).catch(microphoneAlone);
}

export function stopMediaStream(stream: MediaStream | null): void {
  for (const track of stream?.getTracks() ?? []) track.stop();
}
