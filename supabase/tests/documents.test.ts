/*
 * Tests the documents of a space with their versions, folders and files, and also pictures, the
 * search and the history of activity. One server and one cast of people in different roles serve
 * the whole file, so rows of earlier tests stay in the space and changed rights have to be set
 * back. Documents are mostly written as the editor, while the other roles try to read or write.
 * Direct queries to the database set rights and make large amounts of rows.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestServer, type TestServer } from '../../server/testing/testServer.ts';
import { type Cast, gatherCast, ROLES, type Role } from './cast.ts';
import { call, dataOf, refusalOf } from './people.ts';

let server: TestServer;
let cast: Cast;

beforeAll(async () => {
  server = await startTestServer();
  cast = await gatherCast(server);
});
afterAll(() => server.close());

/**
 * A function, because the cast exists only once beforeAll has run, and because each request needs
 * a new builder.
 */
const documents = () => cast.editor.client.from('documents');
async function add(title: string, more: object = {}): Promise<string> {
  const document = { workspace_id: cast.spaceId, title, ...more };
  return (await dataOf(documents().insert(document).select('id').single())).id;
}

test('what a document said before can be brought back', async () => {
  const id = await add('Смета', { content: 'Итого 100' });
  const change = (fields: object) => dataOf(documents().update(fields).eq('id', id).select('id').single());
  // Read as an ordinary member, oldest first, so the history is open to those who may only read.
  const versions = async () =>
    (
      await dataOf(
        cast.member.client.from('document_versions').select('snapshot').eq('document_id', id).order('created_at'),
      )
    ).map(({ snapshot }) => snapshot);

  await change({ content: 'Итого 200' });
  // Pinning changes nothing that a version keeps, so the two changes leave one version, the state
  // before the first.
  await change({ is_pinned: true });
  const [first, ...others] = await versions();
  expect(others).toEqual([]);
  expect(first).toEqual({ title: 'Смета', subtitle: '', content: 'Итого 100', format: '', file_url: '', file_size: 0 });
  // A snapshot holds names of columns and can be written back as it is. Bringing it back saves the
  // state it replaces, here "Итого 200", so that step can be undone as well.
  await change(first);
  expect((await versions()).map(({ content }) => content)).toEqual(['Итого 100', 'Итого 200']);
});

test('many small changes of a long document leave its first version, and fill no disk', async () => {
  // 110,000 ids of 36 characters with blanks between them make about 4 MB of text that hardly
  // compresses. Twenty full versions would take about 81 MB, far above the 25 allowed below.
  const content = Array.from({ length: 110_000 }, () => randomUUID()).join(' ');
  const id = await add('Договор', { content });
  for (let number = 1; number <= 20; number += 1) {
    await dataOf(
      documents()
        .update({ title: `Договор ${number}` })
        .eq('id', id)
        .select('id')
        .single(),
    );
  }
  const { rows } = await server.database.query<{ title: string; megabytes: number }>(
    `select snapshot ->> 'title' as title, pg_column_size(snapshot) / 1e6 as megabytes
     from document_versions where document_id = $1 order by created_at`,
    [id],
  );
  // A version holds the state before a change. The twentieth change therefore saves "Договор 19",
  // and "Договор 20" stands only in the document itself. The first and the newest must remain,
  // whatever is dropped between them.
  expect([rows[0].title, rows.at(-1)?.title]).toEqual(['Договор', 'Договор 19']);
  expect(rows.reduce((sum, { megabytes }) => sum + Number(megabytes), 0)).toBeLessThan(25);
});

test('a short document that grows long after thousands of saves is saved at once', async () => {
  const id = await add('Прайс', { content: randomBytes(20_000).toString('hex') });
  // Puts 6000 versions straight into the table, one for each minute back, so number 6000 is the
  // oldest. Each holds 250 hashes of 32 characters, 8000 in all, which makes about 48 MB for the
  // next save to deal with.
  await server.database.query(
    `insert into document_versions (document_id, workspace_id, snapshot, created_at)
     select $1, $2, jsonb_build_object('title', number, 'content', (
       select string_agg(md5(random()::text || number + part), '') from generate_series(1, 250) part
     )), now() - number * interval '1 minute'
     from generate_series(1, 6000) number`,
    [id, cast.spaceId],
  );
  // Counts the processor time of this process in microseconds, so waiting on a busy machine does
  // not add to it.
  const before = process.cpuUsage();
  await dataOf(documents().update({ title: 'Прайс 2027' }).eq('id', id).select('id').single());
  expect(process.cpuUsage(before).user / 1e6).toBeLessThan(4);
  // Numbers the remaining versions by age and measures the minutes between neighbours. "first" is
  // the title of the oldest one, "fits" compares their total size with 20 MiB.
  const { rows } = await server.database.query(
    `select max(snapshot ->> 'title') filter (where place = 1) as first, max(gap) as gap,
       sum(pg_column_size(snapshot)) < 20 * 1048576 as fits
     from (
       select snapshot, row_number() over in_order as place,
         extract(minutes from created_at - lag(created_at) over in_order)::int as gap
       from document_versions where document_id = $1 window in_order as (order by created_at)
     ) as kept`,
    [id],
  );
  // The oldest version is still there. Neighbours once a minute apart are now up to 4 minutes
  // apart, so versions were thinned out along the history instead of being cut off at one end.
  expect(rows).toEqual([{ first: '6000', gap: 4, fits: true }]);
});

test('folders hold no loops, and none goes to the trash with what it holds', async () => {
  const outer = await add('Стройка', { is_folder: true });
  // A folder can be marked by its format as well as by is_folder, and this one must hold documents
  // just the same.
  const inner = await add('Акты', { format: 'folder', parent_id: outer });
  const act = await add('Акт', { parent_id: inner });
  const change = (id: string, fields: object) => refusalOf(documents().update(fields).eq('id', id));
  // A loop through two levels, then one of a single folder, then a parent that is no folder at
  // all.
  expect(await change(outer, { parent_id: inner })).toBe('Нельзя положить документ в самого себя.');
  expect(await change(inner, { parent_id: inner })).toBe('Нельзя положить документ в самого себя.');
  expect(await change(outer, { parent_id: act })).toBe('Выберите папку этого пространства');
  expect(await change(inner, { is_archived: true })).toBe('Сначала переместите содержимое папки.');
  await change(act, { is_archived: true });
  // What lies in the trash no longer counts as content, so the folder may follow it.
  expect(await change(inner, { is_archived: true })).toBeUndefined();
  // Nobody would find it there.
  const late = documents().insert({ workspace_id: cast.spaceId, title: 'Акт 2', parent_id: inner });
  // A folder in the trash is refused as a parent with the same words as a document that is no
  // folder.
  expect(await refusalOf(late)).toBe('Выберите папку этого пространства');
});

test('a thousand folders within each other are refused at once', async () => {
  const ids = Array.from({ length: 1000 }, () => randomUUID());
  // The ids are made beforehand so that each folder can name its parent within one insert. The
  // first finds nothing at index -1 and gets null, the top level.
  const folders = ids.map((id, depth) => ({
    id,
    workspace_id: cast.spaceId,
    title: 'Глубже',
    is_folder: true,
    parent_id: ids[depth - 1] ?? null,
  }));
  expect(await refusalOf(documents().insert(folders))).toBe('Папки вложены друг в друга слишком глубоко.');
  // These are the same ids as in the refused insert, so they would collide if any of its rows had
  // stayed. It also shows that 50 levels are still allowed.
  expect(await refusalOf(documents().insert(folders.slice(0, 50)))).toBeUndefined();
});

/** Who may upload to a path, and who reads what the owner put there. */
const SPACE_FILES: [string, Role[], Role[]][] = [
  ['chat/1-a.jpg', ['owner', 'editor', 'member', 'blindMember'], ['owner', 'editor', 'member', 'blindMember']],
  ['generated/1-a.pdf', ['owner', 'editor', 'member', 'blindMember'], ['owner', 'editor', 'member']],
  ['documents/1-a.pdf', ['owner', 'editor'], ['owner', 'editor', 'member']],
  ['secrets/1-a.pdf', [], []],
];

test.each(SPACE_FILES)('files of a space under %s', async (place, uploaders, readers) => {
  const files = (role: Role) => cast[role].client.storage.from('chat-attachments');
  const uploaded: Role[] = [];
  const read: Role[] = [];
  // Each role uploads under a name of its own, so the editor's chat/1-a.jpg becomes
  // chat/1-editor.jpg and no upload meets another's file.
  for (const role of ROLES) {
    const { error } = await files(role).upload(
      `${cast.spaceId}/${place.replace('1-a', `1-${role}`)}`,
      Buffer.from('x'),
    );
    if (!error) uploaded.push(role);
  }
  // Everyone asks for the owner's file, so all uploads have to be finished first. Under secrets
  // not even the owner could put one, and nobody can read it.
  for (const role of ROLES) {
    const { error } = await files(role).download(`${cast.spaceId}/${place.replace('1-a', '1-owner')}`);
    if (!error) read.push(role);
  }
  // The order counts too: the lists in the table have to name the roles in the order of ROLES.
  expect([uploaded, read]).toEqual([uploaders, readers]);
});

test('a report in the library is only for those who see the figures in it', async () => {
  const path = `${cast.spaceId}/generated/2-report.pdf`;
  await cast.editor.client.storage.from('chat-attachments').upload(path, Buffer.from('x'));
  const id = await add('Финансовый отчёт', { file_url: path, source_message: 'аналитика: financial' });
  // The change of title leaves a version, so that the history of the report can be checked along
  // with it.
  await dataOf(documents().update({ title: 'Отчёт за март' }).eq('id', id).select('id'));

  const { client, id: memberId } = cast.member;
  // Gives the member these sections and then counts what can be reached in four ways: the
  // document, its versions, the file and the search. A report closed in one place but open in
  // another would show as a mixed result.
  const seen = async (...tabs: string[]) => {
    await server.database.query('update public.team_members set visible_tabs = $1 where member_id = $2', [
      tabs,
      memberId,
    ]);
    const rows = await dataOf(client.from('documents').select('id').eq('id', id));
    const versions = await dataOf(client.from('document_versions').select('id').eq('document_id', id));
    const file = await client.storage.from('chat-attachments').download(path);
    const found = await call<unknown[]>(cast.member, 'search_workspace', {
      p_workspace_id: cast.spaceId,
      p_query: 'Отчёт за март',
    });
    return [rows.length, versions.length, file.error ? 0 : 1, found.length];
  };
  // The section of documents alone does not open a report. Either analytics or resources has to
  // come with it.
  expect(await seen('documents', 'tasks')).toEqual([0, 0, 0, 0]);
  expect(await seen('documents', 'analytics')).toEqual([1, 1, 1, 1]);
  expect(await seen('documents', 'resources')).toEqual([1, 1, 1, 1]);
  // The other tests use the same member, who has to see all sections again.
  await server.database.query('update public.team_members set visible_tabs = null where member_id = $1', [memberId]);
});

test('what people elsewhere say of a file closes it to nobody, and keeps nobody from taking it back', async () => {
  const path = `${cast.spaceId}/documents/4-plan.pdf`;
  await cast.editor.client.storage.from('chat-attachments').upload(path, Buffer.from('x'));
  await add('План этажа', { file_url: path });
  const { client, id } = cast.former;
  const { id: workspace_id } = await dataOf(client.from('workspaces').select('id').eq('owner_id', id).single());
  const claim = { workspace_id, title: 'Моё', file_url: path, source_message: 'аналитика: financial' };
  // A document in a foreign space names this file and calls it a financial report. If that
  // counted, a member who sees only documents would lose the file, as with the report in the test
  // above.
  await dataOf(client.from('documents').insert(claim).select('id'));
  const setTabs = (tabs: string[] | null) =>
    server.database.query('update public.team_members set visible_tabs = $1 where member_id = $2', [
      tabs,
      cast.member.id,
    ]);
  await setTabs(['documents']);
  expect((await cast.member.client.storage.from('chat-attachments').download(path)).error).toBeNull();
  await setTabs(null);

  const unused = `${cast.spaceId}/documents/5-unused.pdf`;
  await dataOf(cast.editor.client.storage.from('chat-attachments').upload(unused, Buffer.from('x')));
  // Here the only document that names the file stands in the foreign space, so the editor can
  // still remove it.
  await dataOf(
    client
      .from('documents')
      .insert({ ...claim, file_url: unused })
      .select('id'),
  );
  expect(await dataOf(cast.editor.client.storage.from('chat-attachments').remove([unused]))).toHaveLength(1);
});

test('an uploaded file is taken back only while no document names it', async () => {
  const files = cast.editor.client.storage.from('chat-attachments');
  const path = `${cast.spaceId}/documents/2-b.pdf`;
  await dataOf(files.upload(path, Buffer.from('x')));
  const id = await add('Договор', { file_url: path });
  // The refusal comes as an empty list of removed files and not as an error, so callers have to
  // look at the list.
  expect(await dataOf(files.remove([path]))).toEqual([]);
  await dataOf(cast.service.from('documents').delete().eq('id', id).select('id'));
  expect(await dataOf(files.remove([path]))).toHaveLength(1);
});

test('pictures are kept by the person, and by the editors of a space', async () => {
  const upload = async (role: Role, path: string) =>
    refusalOf(
      cast[role].client.storage
        .from('avatars')
        .upload(path, Buffer.from('x'), { upsert: true, contentType: 'image/png' }),
    );
  // Both write to the same path, so the editor's upload also shows that an existing picture may be
  // replaced.
  for (const role of ['owner', 'editor'] as const) {
    expect(await upload(role, `ws/${cast.spaceId}/avatar.png`)).toBeUndefined();
  }
  expect(await upload('member', `ws/${cast.spaceId}/avatar.png`)).toBeDefined();
  expect(await upload('member', `${cast.member.id}/avatar.png`)).toBeUndefined();
  expect(await upload('member', `${cast.owner.id}/avatar.png`)).toBeDefined();
  // The middle part is no id of a space, and such a path has to be refused as well.
  expect(await upload('member', 'ws/nowhere/avatar.png')).toBeDefined();
});

test('the search finds names by their beginning first, in the sections that one sees', async () => {
  const { owner, service, spaceId } = cast;
  await dataOf(
    service.from('assets').insert([
      { workspace_id: spaceId, name: 'Чёрная Краска 50%', quantity: 2.5, unit: 'л' },
      { workspace_id: spaceId, name: 'Касса', quantity: 1000, unit: '₽', category: 'Касса' },
    ]),
  );
  await dataOf(
    service.from('tasks').insert([
      { workspace_id: spaceId, title: 'Купить черную краску', status: 'todo', description: '<!--zv:{"n":"Гвозди"}-->' },
      { workspace_id: spaceId, title: 'Краска на заборе', status: 'review' },
    ]),
  );
  const search = (person: typeof owner, p_query: string) =>
    call<{ title: string }[]>(person, 'search_workspace', { p_workspace_id: spaceId, p_query });
  // Case does not matter. The name that begins with the word comes first, before the two that have
  // it further inside.
  expect((await search(owner, 'КРАСК')).map(({ title }) => title)).toEqual([
    'Краска на заборе',
    'Купить черную краску',
    'Чёрная Краска 50%',
  ]);
  // ё and е count as the same letter. The task has "черную" and does not match, so the asset is
  // the only hit, with its quantity written with a comma.
  expect(await search(owner, 'черная')).toMatchObject([{ kind: 'resource', subtitle: '2,5 л' }]);
  // An asset of the category "Касса" is found without its amount, where others show their
  // quantity.
  expect(await search(owner, 'касса')).toMatchObject([{ title: 'Касса', subtitle: null }]);
  // % and _ are searched for as plain characters. As a wildcard, the underscore below would match
  // every title.
  expect(await search(owner, '0%')).toHaveLength(1);
  expect(await search(owner, '_')).toEqual([]);
  // The word stands only in the hidden comment of a task's description, which the search must not
  // reveal.
  expect(await search(owner, 'гвозди')).toEqual([]);
  expect(await search(cast.blindMember, 'краск')).toEqual([]);
  expect(await search(cast.stranger, 'краск')).toEqual([]);
});

test('among thousands of endless names the search looks through the newest', async () => {
  const { client, id } = cast.stranger;
  const space = await dataOf(client.from('workspaces').select('id').eq('owner_id', id).single());
  // Number 1 is the newest task and number 4000 the oldest, and those between are 1900 letters
  // long. They go into the stranger's own space, so the shared one stays small.
  await server.database.query(
    `insert into tasks (workspace_id, title, updated_at)
     select $1, case number when 1 then 'Новый забор' when 4000 then 'Старый забор' else repeat('а', 1900) end,
       now() - number * interval '1 minute'
     from generate_series(1, 4000) number`,
    [space.id],
  );
  const found = await call<{ title: string }[]>(cast.stranger, 'search_workspace', {
    p_workspace_id: space.id,
    p_query: 'забор',
  });
  // The old task matches too but is not found: the search gives up completeness for an answer in
  // good time.
  expect(found.map(({ title }) => title)).toEqual(['Новый забор']);
});

test("a deletion stands in the history of its space, signed by whoever did it; nothing gets into another's", async () => {
  const { editor, stranger, service, spaceId } = cast;
  const asset = { workspace_id: spaceId, name: 'Лопата' };
  const { id } = await dataOf(editor.client.from('assets').insert(asset).select('id').single());
  await dataOf(editor.client.from('assets').delete().eq('id', id).select('id').single());
  // Sends a made-up author name each time. The history below must show the person who is signed in
  // instead.
  const log = (person: typeof editor, p_entity_id: string | null, p_details = {}, p_entity_type = 'asset') =>
    call(person, 'log_activity', {
      p_entity_type,
      p_entity_id,
      p_action: 'deleted',
      p_title: 'Лопата',
      p_details,
      p_author_name: 'Другой Человек',
    });
  // The asset is already deleted and no space is given, yet the entry must still reach the right
  // space.
  await log(editor, id);
  await log(editor, 'tmp-1', { workspace_id: spaceId });
  // Neither of the stranger's calls fails, but neither leaves an entry, with a real id or with a
  // space named in the details.
  await log(stranger, id);
  await log(stranger, 'tmp-2', { workspace_id: spaceId });
  // An upload says neither space nor id.
  await add('Лопата');
  // The document added just before has the same title. The entry lands in its space although the
  // id stays null.
  await log(editor, null, {}, 'document');

  const history = service.from('activity_log').select('entity_id, author_name').eq('workspace_id', spaceId);
  expect(await dataOf(history.eq('title', 'Лопата').order('created_at'))).toEqual([
    { entity_id: id, author_name: 'editor' },
    { entity_id: 'tmp-1', author_name: 'editor' },
    { entity_id: null, author_name: 'editor' },
  ]);
  expect(await dataOf(cast.member.client.from('activity_log').select('id').eq('title', 'Лопата'))).toHaveLength(3);
});
