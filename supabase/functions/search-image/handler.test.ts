/*
 * Calls the picture function as signed-in people and compares the status and body that come back.
 * Tests queue the answers of the picture service in model.replies before calling draw, one reply
 * for each request the function is expected to make. What the service received collects in
 * model.received. The first test compares that whole list, so no requests may be made before it.
 */
import { expect, test, vi } from 'vitest';
import { dataOf, makeTeam, type Person, signUp } from '../../tests/people.ts';
import { answerJson, type ModelReply, refuse } from '../_shared/testing/modelPeer.ts';
import { serverWithModels } from '../_shared/testing/serverWithModels.ts';

const { server, model } = await serverWithModels(({ address }) => ({
  IMAGE_API_URL: address,
  IMAGE_MODEL: 'quick, fine',
}));
const { Анна: anna, Борис: boris } = await signUp(server, 'Анна', 'Борис');
const team = await makeTeam(anna, boris);

const PICTURE = 'iVBORw0KGgoAAAANSUhEUg==';
const DRAWN = { images: [{ url: `data:image/png;base64,${PICTURE}`, source: 'generated' }] };
const NOT_DRAWN = { images: [], error: 'generation_failed' };

/**
 * `more` is spread last, so a test can replace any field, the query too. A refused call carries no
 * data, which is why the refusal tests look at the status alone.
 */
async function draw(more = {}, person: Person = anna) {
  const body = { query: 'кот в каске', workspace_id: team, mood: 'happy', ...more };
  const { data, response } = await person.client.functions.invoke('search-image', { body });
  return [response?.status, data];
}

test('a picture comes as data, from the wished model when it is one of ours', async () => {
  model.replies.push(answerJson({ data: [{ b64_json: PICTURE }] }));
  expect(await draw({ image_model: 'fine' })).toEqual([200, DRAWN]);
  // A reply with a link costs two requests: one for the order and one to fetch the picture, so two
  // replies are queued in that order.
  model.replies.push(answerJson({ data: [{ url: `${model.address}/1.png` }] }), (response) =>
    response.end(Buffer.from(PICTURE, 'base64')),
  );
  expect(await draw({ image_model: 'dearest' })).toEqual([200, DRAWN]);
  // Fetching the picture sends no body. Its length 0 stays in the list as it is, because
  // JSON.parse would throw on empty text.
  const orders = model.received.map(({ path, body }) => [path, body.length && JSON.parse(body.toString())]);
  const order = { prompt: 'кот в каске', n: 1 };
  expect(orders).toEqual([
    ['/v1/images/generations', { ...order, model: 'fine' }],
    ['/v1/images/generations', { ...order, model: 'quick' }],
    ['/v1/1.png', 0],
  ]);
});

test.each<[string, ModelReply]>([
  ['refuses', refuse(400)],
  ['sends no picture', answerJson({ data: [{ b64_json: Buffer.from('<script>').toString('base64') }] })],
  ['sends nothing', answerJson({})],
  ['points into our own network', answerJson({ data: [{ url: 'https://127.0.0.1/1.png' }] })],
  ['points to a file', answerJson({ data: [{ url: 'file:///etc/passwd' }] })],
])('a service that %s has not drawn', async (_what, reply) => {
  model.replies.push(reply);
  expect(await draw()).toEqual([200, NOT_DRAWN]);
});

test('without a picture model nothing is drawn', async () => {
  vi.stubEnv('IMAGE_MODEL', '');
  expect(await draw()).toEqual([200, NOT_DRAWN]);
});

test('only who may edit the space has pictures drawn', async () => {
  const { Глеб: stranger } = await signUp(server, 'Глеб');
  expect((await draw({}, boris))[0]).toBe(403);
  expect((await draw({}, stranger))[0]).toBe(403);
  // Anna may edit, so the blank query is the sole reason for this refusal: it is trimmed to
  // nothing and gets 400.
  expect((await draw({ query: ' ' }))[0]).toBe(400);
  await dataOf(anna.client.from('team_members').update({ can_edit: true }).eq('member_id', boris.id).select('id'));
  model.replies.push(answerJson({ data: [{ b64_json: PICTURE }] }));
  expect(await draw({}, boris)).toEqual([200, DRAWN]);
});
