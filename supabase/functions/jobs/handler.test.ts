/*
 * Runs the background jobs against a test server with its own storage and database. It checks that
 * the files job removes what has lost its owner and nothing else, that a burst of calls leads to
 * one run, and that unknown names are refused. Most requests go through `run`, which waits for the
 * work and not just for the answer.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, expect, test, vi } from 'vitest';
import { finishBackgroundWork } from '../../../server/functions/runtime.ts';
import { connectClient, startTestServer } from '../../../server/testing/testServer.ts';
import { call, dataOf, makeTeam, type Person, signUp } from '../../tests/people.ts';
import { handle } from './handler.ts';

const server = await startTestServer();
afterAll(() => server.close());

/**
 * The function answers 204 before the job has even started, so results may be looked at only after
 * the wait. No sign-in is sent, as the jobs need none.
 */
async function run(job: unknown): Promise<number> {
  const body = JSON.stringify({ job });
  const { status } = await fetch(`${server.url}/functions/v1/jobs`, { method: 'POST', body });
  await finishBackgroundWork();
  return status;
}

test('files go when what they belonged to is gone, and no others', async () => {
  const { Анна: anna, Борис: boris } = await signUp(server, 'Анна', 'Борис');
  const team = await makeTeam(anna, boris);
  const teamChat = await call(anna, 'ensure_team_group_conversation', { p_workspace_id: team });
  const chat = await call(anna, 'open_or_create_direct_chat', { p_other: boris.id });
  const upload = async (folder: string) => {
    const path = `team-chat/${folder}/${randomUUID()}.txt`;
    await dataOf(anna.client.storage.from('chat-attachments').upload(path, new Blob(['text'])));
    return path;
  };
  // The team's chat lives on, while the direct chat is about to go. Two orphans show that one run
  // takes more than a single file.
  const kept = await upload(`${team}/${teamChat}`);
  const orphans = [await upload(`direct/${chat}`), await upload(`direct/${chat}`)];
  // Boris deletes the chat, though Anna uploaded the files.
  await call(boris, 'delete_direct_conversation', { p_conversation_id: chat });
  expect(await run('files')).toBe(204);

  // The service key passes the access rules, so a failed download means that the file is gone, not
  // that it is hidden.
  const storage = connectClient(server, { key: server.serviceKey }).storage.from('chat-attachments');
  expect((await storage.download(kept)).error).toBeNull();
  for (const path of orphans) expect((await storage.download(path)).data).toBeNull();
  expect(await run('files')).toBe(204);
  // The query names no columns, but a row left over would still show up as an empty object.
  expect((await server.database.query('select from file_removals')).rows).toEqual([]);
});

test('an account takes its letters to support and what the assistant made for it along', async () => {
  const { Анна: anna, Борис: boris } = await signUp(server, 'Анна', 'Борис');
  const service = connectClient(server, { key: server.serviceKey }).storage;
  // Stores two files for a person and returns a function that counts how many are left. The
  // letter's path begins with the person's id; the picture's does not, so it is uploaded by the
  // person's own client.
  const keep = async ({ id, client }: Person) => {
    const [letter, picture] = [`${id}/${randomUUID()}/1`, `generated/${randomUUID()}.png`];
    await dataOf(service.from('support').upload(letter, new Blob(['text'])));
    await dataOf(client.storage.from('chat-attachments').upload(picture, new Blob(['text'])));
    return async () => {
      const files = await Promise.all([
        service.from('support').download(letter),
        service.from('chat-attachments').download(picture),
      ]);
      return files.filter(({ data }) => data).length;
    };
  };
  const [hers, his] = [await keep(anna), await keep(boris)];
  await call(anna, 'delete_own_account');
  await run('files');
  // His two files show that the removal stops at her account.
  expect([await hers(), await his()]).toEqual([0, 2]);
});

test('many calls at once are one run', async () => {
  // The spy lets the calls through, so the job really runs.
  const asked = vi.spyOn(globalThis, 'fetch');
  // Called directly, so all twenty fall within the 50 milliseconds in which wake-ups are gathered:
  // the first marks the job as woken, the others find the mark.
  const wake = () => handle(new Request(server.url, { method: 'POST', body: JSON.stringify({ job: 'push' }) }));
  await Promise.all(Array.from({ length: 20 }, wake));
  await finishBackgroundWork();
  const runs = asked.mock.calls.filter(([address]) => String(address).endsWith('/take_due_pushes'));
  // Taken off before the check, so a failing one leaves no spy behind.
  asked.mockRestore();
  expect(runs).toHaveLength(1);
});

// `__proto__` would find something in a plain object, but not in the handler's `Map`.
test.each([['coffee'], [null], [{ name: 'push' }], ['__proto__']])('there is no job %o', async (job) => {
  expect(await run(job)).toBe(400);
});
