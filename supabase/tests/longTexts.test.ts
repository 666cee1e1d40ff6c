/*
 * Sends oversized texts and extreme numbers through an ordinary signed-in client and checks that
 * the database refuses them, while long but permitted content is stored or shortened. Each test
 * signs up its own people on one shared server and collects the attempts under the name of the
 * place they write to, then goes through them in turn. The last test covers rows that already held
 * too long a text when the limit came.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, expect, test } from 'vitest';
import { startTestServer } from '../../server/testing/testServer.ts';
import { messageBody, say, unreadNotices } from './chats.ts';
import { call, dataOf, makeTeam, refusalOf, signUp } from './people.ts';

const server = await startTestServer();
afterAll(() => server.close());

const REFUSAL = 'Текст слишком длинный. Сократите его или приложите файлом.';
/**
 * Each of these letters takes two bytes in UTF-8, so 500,000 of them make 1,000,000 bytes, though
 * the string's length is only 500,000.
 */
const MEGABYTE = 'ы'.repeat(500_000);

test('nobody holds up a team with a text of a megabyte, wherever it is put', async () => {
  const { Анна: anna, Борис: boris } = await signUp(server, 'Анна', 'Борис');
  const workspace_id = await makeTeam(anna, boris);
  const chat = await call(anna, 'ensure_team_group_conversation', { p_workspace_id: workspace_id });
  const { client, id: user_id } = anna;
  const task = await dataOf(client.from('tasks').insert({ workspace_id, title: 'Кабель' }).select().single());
  const message = { id: randomUUID(), workspace_id };
  // A message of 20,000 characters is accepted whole; only its preview is cut, to 200 characters.
  await dataOf(say(anna, chat, 'ы'.repeat(20_000), message));
  const kept = client.from('team_chat_messages').select('notify_preview').eq('id', message.id).single();
  expect((await dataOf(kept)).notify_preview).toHaveLength(200);

  // The query builders of supabase-js send nothing until they are awaited, so those below go out
  // one at a time in the loop. Everything is aimed at rows that exist and that Anna may write,
  // which leaves the length as the reason for a refusal.
  const attempts = {
    message: say(anna, chat, MEGABYTE, { workspace_id }),
    edit: client
      .from('team_chat_messages')
      .update({ ciphertext: messageBody(MEGABYTE) })
      .eq('id', message.id),
    title: client.from('tasks').insert({ workspace_id, title: MEGABYTE }),
    checklist: client
      .from('tasks')
      .update({ checklist: [{ text: MEGABYTE, done: false }] })
      .eq('id', task.id),
    item: client.from('assets').insert({ workspace_id, name: MEGABYTE }),
    space: client.from('workspaces').update({ name: MEGABYTE }).eq('id', workspace_id),
    file: client.from('comments').insert({
      workspace_id,
      entity_type: 'task',
      entity_id: task.id,
      author_name: '',
      attachments: [{ url: MEGABYTE }],
    }),
    movement: client.from('inventory_events').insert({ workspace_id, event_type: MEGABYTE, quantity_change: 1 }),
    history: client.rpc('log_activity', { p_entity_type: 'task', p_entity_id: task.id, p_details: { was: MEGABYTE } }),
    nickname: client.from('profiles').update({ nickname: MEGABYTE }).eq('id', user_id),
  };
  // The place is compared along with the answer, so a failure names the attempt that went wrong.
  for (const [place, attempt] of Object.entries(attempts))
    expect([place, await refusalOf(attempt)]).toEqual([place, REFUSAL]);

  // Twenty documents of 16,000 characters come to 320,000 in a single comment, and that is
  // accepted. The refusal of the `file` attempt above must therefore not be had by lowering the
  // limit on attachments below this.
  const documents = Array.from({ length: 20 }, () => ({ url: 'акт.docx', text: 'ы'.repeat(16_000) }));
  const comment = { workspace_id, entity_type: 'task', entity_id: task.id, author_name: '', attachments: documents };
  expect(await refusalOf(client.from('comments').insert(comment))).toBeUndefined();

  await call(anna, 'notify_workspace_members', {
    p_workspace_id: workspace_id,
    p_type: 'task',
    p_title: '',
    p_body: 'ы'.repeat(40_000),
  });
  // The body of 40,000 characters is not refused but cut to 2000, so the notice still arrives.
  expect((await unreadNotices(boris)).at(-1)?.[2]).toHaveLength(2000);
});

test.each([
  { what: 'with endless digits', number: '1e131071' },
  { what: 'that nobody owes', number: '-1e30' },
  { what: 'with an endless fraction', number: `0.${'1'.repeat(16_000)}` },
])('no record has a number $what', async ({ number }) => {
  const { Анна: anna } = await signUp(server, 'Анна');
  const { id: workspace_id } = await dataOf(anna.client.from('workspaces').select('id').limit(1).single());
  // The value stays a string at run time and only the type is cast. As a JavaScript number,
  // 1e131071 would become Infinity and the long fraction would be rounded to a few digits, so the
  // database would never see the number under test.
  const quantity = number as unknown as number;
  const movement = { workspace_id, event_type: 'received', quantity_change: quantity };
  const attempts = {
    stock: anna.client.from('assets').insert({ workspace_id, name: 'Гвозди', quantity }),
    reserve: anna.client.from('assets').insert({ workspace_id, name: 'Гвозди', min_quantity: quantity }),
    movement: anna.client.from('inventory_events').insert(movement),
    hours: anna.client.from('tasks').insert({ workspace_id, title: 'Забить', estimated_hours: quantity }),
  };
  // 23514 is PostgreSQL's code for a violated check. Comparing the code tells a refusal by such a
  // rule from a failure to parse the number or a missing permission.
  for (const [place, attempt] of Object.entries(attempts))
    expect([place, (await attempt).error?.code]).toEqual([place, '23514']);
});

test('a text from before the limit stays, and its record can be changed', async () => {
  const { Анна: anna } = await signUp(server, 'Анна');
  const { id: workspace_id } = await dataOf(anna.client.from('workspaces').select('id').limit(1).single());
  const { id } = await dataOf(anna.client.from('tasks').insert({ workspace_id, title: 'Кабель' }).select().single());
  // With its own triggers off, the table takes a text that it would otherwise refuse, as if the
  // row were older than the limit. The transaction ties the switching off and on together, so a
  // failure between them cannot leave the triggers disabled for good.
  await server.database.transaction(async (statements) => {
    await statements.query('alter table tasks disable trigger user');
    await statements.query('update tasks set description = $2 where id = $1', [id, MEGABYTE]);
    await statements.query('alter table tasks enable trigger user');
  });
  // The title is written along with the description, so an accepted save proves that the rest of
  // the record can still be edited.
  const save = (description: string) =>
    refusalOf(anna.client.from('tasks').update({ description, title: 'Кабель ВВГ' }).eq('id', id));
  expect(await save(MEGABYTE)).toBeUndefined();
  // One character more than the stored 500,000 is refused, while the same text and a shorter one
  // pass.
  expect(await save(`${MEGABYTE}!`)).toBe(REFUSAL);
  expect(await save('Короче')).toBeUndefined();
});
