/*
 * Checks which transcripts count as speech, and how `transcribeVoice` retries, gives up and
 * remembers a backend without speech recognition. Session, client and `fetch` are replaced, and
 * each request takes the next entry of `answers`, so a test scripts the backend's replies in
 * order.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { isMeaningfulTranscript } from './transcriptFilter.ts';

// Two letters are enough in Cyrillic, while Latin text needs six characters: «да» passes and «ok»
// doesn't.
test.each([
  ['да', true],
  ['Спиши 3 мешка цемента', true],
  ['okay then', true],
  ['ok', false],
  [' Thank  you. ', false],
  ['[музыка]', false],
  ['(аплодисменты)', false],
  ['Подпишись', false],
  ['uhhh', false],
  ['   ', false],
  [undefined, false],
])('«%s» is speech: %s', (text, isSpeech) => expect(isMeaningfulTranscript(text)).toBe(isSpeech));

describe('a recording becomes text', () => {
  const recording = new Blob(['звук']);
  const heard = () => Response.json({ text: ' спиши цемент ' });
  const refused = (status: number) => () => new Response('', { status });
  // Thrown inside the async `fetch` stub, this becomes a rejected promise, as a lost connection
  // does.
  const broken = () => {
    throw new TypeError('Failed to fetch');
  };
  const renewSession = vi.fn();
  let answers: (() => Response)[];
  let transcribeVoice: (recording: Blob) => Promise<string>;

  beforeEach(async () => {
    // The module remembers a 404 in a variable of its own; a fresh import for each test keeps that
    // from leaking into the next.
    vi.resetModules();
    renewSession.mockClear();
    vi.doMock('../../core/backend/session.ts', () => ({ getSessionAccessToken: async () => 'token' }));
    vi.doMock('../../core/backend/client.ts', () => ({ supabase: { auth: { refreshSession: renewSession } } }));
    vi.stubGlobal('fetch', async () => answers.shift()!());
    ({ transcribeVoice } = await import('./transcribeVoice.ts'));
  });

  test.each([
    ['at once', [heard], 'спиши цемент'],
    ['after a failure of the service', [refused(503), heard], 'спиши цемент'],
    ['after a broken connection', [broken, heard], 'спиши цемент'],
    ['or not, when the answer is no answer', [() => new Response('<html>')], ''],
    ['or not, when the service stays away', [refused(502), refused(503)], 'stt_503'],
    ['or not, when the recording is refused', [refused(413)], 'stt_413'],
    ['or not, without a connection', [broken, broken], 'Failed to fetch'],
  ])('%s', async (_, given, expected) => {
    // Copied because the stub empties the list with `shift`.
    answers = [...given];
    expect(await transcribeVoice(recording).catch((failure: Error) => failure.message)).toBe(expected);
    // Nothing left over means that every scripted request was made, including the second one after
    // a 502.
    expect(answers).toEqual([]);
  });

  test('after a sign-in that had run out was renewed', async () => {
    answers = [refused(401), heard];
    expect(await transcribeVoice(recording)).toBe('спиши цемент');
    expect(renewSession).toHaveBeenCalledOnce();
  });

  test('never again on a backend that cannot hear', async () => {
    answers = [refused(404)];
    await expect(transcribeVoice(recording)).rejects.toThrow('stt_missing');
    // No answer is left, so a second request would fail; the empty string shows that none was
    // sent.
    expect(await transcribeVoice(recording)).toBe('');
  });
});
