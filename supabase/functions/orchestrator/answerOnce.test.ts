/*
 * Tests through the running assistant function that a request is answered and stored once, however
 * often it arrives and whatever the model does. The model is a local peer that works through
 * queued replies, so a test queues its reply before it asks. Results are read back with the
 * person's own rights from the chat, the pending actions and `doroz_requests`. Server and person
 * are shared by all tests, and the thread grows from one to the next, so the first test relies on
 * finding it empty.
 */
import { randomUUID } from 'node:crypto';
import { beforeAll, expect, test, vi } from 'vitest';
import { finishBackgroundWork } from '../../../server/functions/runtime.ts';
import { dataOf, type Person, signUp } from '../../tests/people.ts';
import { answerJson, type ModelReply, refuse } from '../_shared/testing/modelPeer.ts';
import { serverWithModels } from '../_shared/testing/serverWithModels.ts';
import { ask, chatRequest } from './testing/askAssistant.ts';

const { server, model } = await serverWithModels(({ address }) => ({
  ASSISTANT_API_URL: address,
  ASSISTANT_MODEL: 'small',
}));

let anna: Person;
let home: string;
beforeAll(async () => {
  ({ Анна: anna } = await signUp(server, 'Анна'));
  // The workspace that comes with signing up; `single` fails if there is any other number than
  // one.
  home = (await dataOf(anna.client.from('workspaces').select('id').single())).id;
});

/**
 * Each call makes a new request. To send the same one again, keep the result and pass it twice.
 */
const request = (more: { request_id?: string; original_message?: string } = {}) => ({
  ...chatRequest({ original_message: 'Создай задачу «Крыша»', message: 'Создай задачу «Крыша»', workspace_id: home }),
  request_id: randomUUID() as string,
  user_message_id: randomUUID(),
  ...more,
});

const task = {
  choices: [
    {
      message: {
        content: null,
        tool_calls: [{ function: { name: 'CREATE_TASK_DRAFT', arguments: '{"title":"Крыша"}' } }],
      },
    },
  ],
};
/** The model has the task ready when the test says so. */
function holdModel(): () => void {
  // Does nothing until the model has been asked, so a test must first make sure that the request
  // got there. The returned function looks `answer` up when it is called; returning `answer`
  // itself would hand out this empty one.
  let answer = () => {};
  model.replies.push((response) => {
    answer = () => answerJson(task)(response);
  });
  return () => answer();
}

const thread = () =>
  dataOf(anna.client.from('chat_messages').select('id, role, content').eq('workspace_id', home).order('created_at'));
/**
 * Null as long as the answer is not ready, because people can't see the row before that.
 */
const polled = async (id: string) =>
  (await anna.client.from('doroz_requests').select('response, status').eq('id', id).maybeSingle()).data;

test('one request, sent many times, is answered and stored once', async () => {
  const letModelAnswer = holdModel();
  const body = request();
  let answered = 0;
  const asked = [1, 2, 3].map(() => ask(server, anna, body).finally(() => answered++));
  // Two of the three are told to look later while the accepted one still waits for the model,
  // which was asked once. The model has to be released within the 8 seconds of PATIENCE, or the
  // third would get no full answer either.
  await vi.waitFor(() => expect([answered, model.received.length]).toEqual([2, 1]));
  letModelAnswer();
  const answers = await Promise.all(asked);
  await finishBackgroundWork();
  const again = await ask(server, anna, body);

  expect(model.received).toHaveLength(1);
  const accepted = { request_id: body.request_id };
  const full = answers.filter(({ answer }) => !answer.request_id);
  expect(answers.filter(({ answer }) => answer.request_id).map(({ answer }) => answer)).toEqual([accepted, accepted]);
  expect(full.map(({ answer }) => answer)).toEqual([again.answer]);

  const { server_message_id, proposed_actions } = again.answer;
  const rows = await thread();
  expect(rows).toEqual([
    { id: body.user_message_id, role: 'user', content: 'Создай задачу «Крыша»' },
    {
      id: server_message_id,
      role: 'assistant',
      content: 'Я подготовила изменение. Проверьте детали и подтвердите.',
    },
  ]);
  const stored = await dataOf(
    anna.client.from('pending_actions').select('id, type, payload, status, message_id, result'),
  );
  expect(stored).toEqual([
    {
      id: proposed_actions[0].id,
      type: 'CREATE_TASK_DRAFT',
      payload: { title: 'Крыша' },
      status: 'pending',
      message_id: server_message_id,
      result: { target_workspace_id: home, awaiting_client: true },
    },
  ]);
});

test('a slow answer is found in the table, where nobody else looks', async () => {
  const letModelAnswer = holdModel();
  const body = request();
  // Nobody releases the model here, so this comes back only when PATIENCE has run out.
  expect((await ask(server, anna, body)).answer).toEqual({ request_id: body.request_id });
  expect(await polled(body.request_id)).toBeNull();
  const { Борис: boris } = await signUp(server, 'Борис');
  const hisHome = (await dataOf(boris.client.from('workspaces').select('id').single())).id;
  // Boris uses his own workspace, so that the refusal is about the request, which belongs to Anna,
  // and not about access to her workspace.
  expect((await ask(server, boris, { ...body, workspace_id: hisHome })).status).toBe(403);

  letModelAnswer();
  await finishBackgroundWork();
  expect(await polled(body.request_id)).toMatchObject({
    status: 'done',
    response: { proposed_actions: [{ type: 'CREATE_TASK_DRAFT' }] },
  });
});

/**
 * Kept before it is replaced: the replacement calls it, and would otherwise call itself without
 * end.
 */
const { timeout } = AbortSignal;

test.each<[string, ModelReply]>([
  ['never answers', () => {}],
  ['refuses', refuse(503)],
  ['breaks off', (response) => response.write('{"choices":[{"mess', () => response.destroy())],
  ['stops halfway', (response) => response.end('{"choices":[{"message":{"content":"Соз')],
  ['says nothing', answerJson({ choices: [] })],
  ['talks nonsense', answerJson([null, 5])],
])('a model that %s leaves an answer all the same', async (_how, reply) => {
  // Makes time limits a hundred times shorter: 20 seconds become 200 milliseconds.
  vi.spyOn(AbortSignal, 'timeout').mockImplementation((ms) => timeout.call(AbortSignal, ms / 100));
  model.replies.push(reply);
  const body = request();
  const { status, answer } = await ask(server, anna, body);
  expect(status).toBe(200);
  expect(answer).toMatchObject({ user_message: 'Модель не ответила. Повтори ещё раз.', proposed_actions: [] });
  expect((await polled(body.request_id))?.status).toBe('failed');
  // No further reply is queued, so this answer comes from the table: a failure is final for its
  // request, too.
  expect((await ask(server, anna, body)).answer).toEqual(answer);
  expect((await thread()).at(-1)?.id).toBe(answer.server_message_id);

  // The first reply is used up. Without a request id the same failure comes as a plain 503 instead
  // of an answer.
  model.replies.push(reply);
  expect(await ask(server, anna, { ...request(), request_id: undefined })).toMatchObject({
    status: 503,
    text: 'Модель не ответила. Повтори ещё раз.',
  });
});

test('a chat that was cleared meanwhile stays empty', async () => {
  const body = request();
  model.replies.push((response) => {
    // Clears the chat while the model is still at work. The answer is stored only beside its
    // question, so the proposal gets no id and the thread no new message.
    void dataOf(anna.client.from('chat_messages').delete().eq('user_id', anna.id).select('id')).then(() =>
      answerJson(task)(response),
    );
  });
  const { answer } = await ask(server, anna, body);
  expect(answer.proposed_actions).toEqual([expect.not.objectContaining({ id: expect.anything() })]);
  expect(answer).not.toHaveProperty('server_message_id');
  expect(await thread()).toEqual([]);
});

test('characters that the database refuses are dropped, not the answer', async () => {
  // A zero character and half of a surrogate pair, neither of which PostgreSQL can store as text.
  // The space between them stays, and the message id proves that the rest was stored.
  model.replies.push(answerJson({ choices: [{ message: { content: 'Хорошо\u0000 \ud83d' } }] }));
  const { answer } = await ask(server, anna, request({ original_message: 'Привет\u0000\ud83d' }));
  expect(answer).toMatchObject({ user_message: 'Хорошо ', server_message_id: expect.any(String) });
});
