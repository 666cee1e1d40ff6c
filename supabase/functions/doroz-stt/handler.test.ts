/*
 * Sends recordings through the running server to the function, with a model peer in place of the
 * speech service. Each test queues the peer's replies before the call and reads what the peer
 * received after it; both lists are emptied and the settings set anew before every test.
 */
import { expect, test, vi } from 'vitest';
import { type Person, signUp } from '../../tests/people.ts';
import { answerJson, refuse } from '../_shared/testing/modelPeer.ts';
import { serverWithModels } from '../_shared/testing/serverWithModels.ts';

const { server, model } = await serverWithModels(({ address }) => ({
  ASSISTANT_API_URL: address,
  ASSISTANT_API_KEY: 'secret',
  SPEECH_MODEL: 'ears',
}));
const { Анна: anna } = await signUp(server, 'Анна');

/**
 * One letter is one byte, so `size` is the exact size; the default gives the `aaaaa` that the
 * first test looks for.
 */
const voice = (size = 5, type = 'audio/mp4') => new Blob(['a'.repeat(size)], { type });

/**
 * Null is not the same as leaving an argument out: a null file sends an empty form, a null person
 * the anonymous key, while a missing person means `anna`.
 */
async function send(file: Blob | null, person: Person | null = anna, times = 1) {
  const form = new FormData();
  for (let sent = 0; file && sent < times; sent += 1) form.append('file', file, 'voice');
  const token = (await person?.client.auth.getSession())?.data.session?.access_token ?? server.anonKey;
  const headers = { Authorization: `Bearer ${token}` };
  const response = await fetch(`${server.url}/functions/v1/doroz-stt`, { method: 'POST', headers, body: form });
  return [response.status, await response.json()];
}

test('a voice note comes back as text', async () => {
  model.replies.push(answerJson({ text: ' Купи цемент \n' }));
  expect(await send(voice())).toEqual([200, { text: 'Купи цемент' }]);
  const [{ path, authorization, body }] = model.received;
  expect([path, authorization]).toEqual(['/v1/audio/transcriptions', 'Bearer secret']);
  // The client named the file `voice`; the service gets a name that fits the type.
  expect(body.toString()).toMatch(/filename="voice\.m4a"[\s\S]*aaaaa[\s\S]*ears[\s\S]*ru/);
});

test('the key of one service never goes to another', async () => {
  // Only the address changes here. The assistant's key is still set and must not go along.
  vi.stubEnv('SPEECH_API_URL', model.address);
  model.replies.push(answerJson({ text: '' }));
  expect(await send(voice())).toEqual([200, { text: '' }]);
  expect(model.received.at(-1)?.authorization).toBeUndefined();
});

test('without a speech model the client hears it before anything else, and in no other case', async () => {
  vi.stubEnv('SPEECH_MODEL', '');
  // This request lacks a sign-in and a recording too, yet gets neither 401 nor 400.
  expect(await send(null, null)).toEqual([404, { error: 'speech_not_configured' }]);
  vi.stubEnv('SPEECH_MODEL', 'ears');
  // A 404 from the service itself must not reach the client as one.
  model.replies.push(refuse(404));
  expect((await send(voice()))[0]).toBe(502);
});

// An empty recording is still a part of the form, unlike a missing one. The large one has
// 5,347,737 bytes against a limit of 5,242,880.
test.each([
  ['no sign-in', 401, voice(), null],
  ['no recording', 400, null, anna],
  ['an empty recording', 400, voice(0), anna],
  ['more than 5 MB', 413, voice(5.1 * 1024 * 1024), anna],
])('refused: %s', async (_what, status, file, person) => {
  expect((await send(file, person))[0]).toBe(status);
});

test('a form of very many parts is not read', async () => {
  // Eleven is one more than the handler's limit.
  expect((await send(voice(), anna, 11))[0]).toBe(400);
});
