/*
 * Turns an uploaded voice note into text by asking the speech service. Settings, sign-in, size and
 * form are checked in this order, then the use is counted, and only then is the service asked.
 */
import { answering, Refusal } from '../_shared/answers.ts';
import { signedInCaller } from '../_shared/backend.ts';
import { countUse } from '../_shared/countUse.ts';
import { modelService } from '../_shared/modelServices.ts';
import { readBody } from '../_shared/readBody.ts';
import { transcribe } from '../_shared/transcribe.ts';

/**
 * Counts the whole body, so the form around the recording takes a little of it.
 */
const SIZE_LIMIT = 5 * 1024 * 1024;
/** A page sends one. Reading tens of thousands would hold up everybody for seconds. */
const PARTS_LIMIT = 10;

/** A voice note as text. */
export const handle = answering(async (request) => {
  const service = modelService('SPEECH');
  // The client takes this status for "never ask again", so it stands for nothing else.
  if (!service) throw new Refusal(404, 'speech_not_configured');
  const caller = await signedInCaller(request);
  if (!caller) throw new Refusal(401, 'Войдите в аккаунт, чтобы надиктовать сообщение.');
  // Read before the use is counted, so a request without a usable recording costs the caller
  // nothing.
  const recording = await readRecording(request);
  if (!(await countUse(caller, 'SPEECH'))) {
    throw new Refusal(429, 'Вы надиктовали очень много сообщений. Продолжите через час или завтра.');
  }
  try {
    return Response.json({ text: await transcribe(service, recording) });
  } catch (failure) {
    console.error(`speech: ${(failure as Error).message}`);
    throw new Refusal(502, 'Речь не распозналась. Попробуйте ещё раз.');
  }
});

async function readRecording(request: Request): Promise<Blob> {
  const body = await readBody(request, SIZE_LIMIT);
  if (!body) throw new Refusal(413, 'Запись слишком длинная.');
  // In latin1 each byte is one character, so sound data can be searched as text and the parts are
  // counted without parsing them.
  const parts = body.toString('latin1').match(/content-disposition/gi) ?? [];
  const headers = { 'Content-Type': request.headers.get('Content-Type') ?? '' };
  const isModest = parts.length <= PARTS_LIMIT;
  // The content type carries the boundary between the parts. A broken form becomes null and gets
  // the same 400 as a missing recording.
  const form = isModest ? await new Response(body as BodyInit, { headers }).formData().catch(() => null) : null;
  const file = form?.get('file');
  if (!(file instanceof Blob) || file.size === 0) throw new Refusal(400, 'В запросе нет записи.');
  return file;
}
