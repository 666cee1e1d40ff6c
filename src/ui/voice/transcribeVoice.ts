import { supabase } from '../../core/backend/client.ts';
import { getSessionAccessToken } from '../../core/backend/session.ts';
import { readSettings } from '../../core/backend/settings.ts';

/** Set once the backend has said that it can't hear; until the page is reloaded nobody asks it again. */
let sttUnavailable = false;

const RETRIED = [401, 502, 503];
/** The backend itself gives up after half a minute. */
const PATIENCE_MS = 40_000;

/**
 * The words of a recording, "" when there are none. Throws `stt_auth`, `stt_missing`, `stt_<status>` or the network's
 * own failure; a voice note is sent all the same, so callers take any of them for no words.
 */
export async function transcribeVoice(recording: Blob | null | undefined): Promise<string> {
  if (sttUnavailable || !recording?.size) return '';
  const first = await ask(recording, await getSessionAccessToken()).catch(() => null);
  if (first && !RETRIED.includes(first.status)) return readWords(first);
  if (first?.status === 401) await supabase.auth.refreshSession();
  return readWords(await ask(recording, await getSessionAccessToken()));
}

function ask(recording: Blob, token: string | null): Promise<Response> {
  if (!token) throw new Error('stt_auth');
  const { backendUrl, anonKey } = readSettings();
  const form = new FormData();
  form.append('file', recording, recording instanceof File ? recording.name : 'voice.webm');
  return fetch(`${backendUrl}/functions/v1/doroz-stt`, {
    method: 'POST',
    cache: 'no-store',
    headers: { Authorization: `Bearer ${token}`, apikey: anonKey },
    body: form,
    signal: AbortSignal.timeout(PATIENCE_MS),
  });
}

async function readWords(answer: Response): Promise<string> {
  if (answer.status === 404) {
    sttUnavailable = true;
    throw new Error('stt_missing');
  }
  if (!answer.ok) throw new Error(`stt_${answer.status}`);
  const reply = await answer.json().catch(() => null);
  return String(reply?.text ?? '').trim();
}
