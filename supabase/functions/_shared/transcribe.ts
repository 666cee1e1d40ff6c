import { askService, type ModelService, ServiceFailure } from './modelServices.ts';

const TIME_LIMIT = 30_000;

/** The spoken words of a recording; empty when there are none. */
export async function transcribe(service: ModelService, recording: Blob): Promise<string> {
  const form = new FormData();
  // Services tell the format by the name.
  form.set('file', recording, /mp4|m4a|aac/.test(recording.type) ? 'voice.m4a' : 'voice.webm');
  form.set('model', service.model);
  form.set('language', 'ru');
  const answer = await askService(service, '/audio/transcriptions', form, AbortSignal.timeout(TIME_LIMIT));
  const text = (answer as { text?: unknown } | null)?.text;
  if (typeof text !== 'string') throw new ServiceFailure('the answer holds no text');
  return text.trim();
}
