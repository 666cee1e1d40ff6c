/*
 * Checks how references to stored files are judged, and how a file fares from upload through
 * signing to reading back. The two tables call plain functions. The tests after them share one
 * server, where each signs up its own account and uploads into the workspace it finds there. They
 * import the upload and reading functions only once the device exists.
 */
import { expect, test, vi } from 'vitest';
import { signUp } from '../testing/accounts.ts';
import { createDevice } from '../testing/page.ts';
import { openServer } from '../testing/server.ts';
import { attachmentStoragePath } from './attachmentPath.ts';
import { fileExtension } from './uploadWorkspaceFile.ts';

const server = await openServer();
const STORED = 'https://files.example/storage/v1/object';

// Only the path counts, so the query with the token falls away, and percent signs are decoded.
// Another bucket gives null, and so does the broken escape `%E0%A4%A`, on which
// `decodeURIComponent` throws.
test.each([
  ['/w1/chat/1-a.pdf', 'w1/chat/1-a.pdf'],
  [`${STORED}/sign/chat-attachments/w1/chat/my%20act.pdf?token=x`, 'w1/chat/my act.pdf'],
  [`${STORED}/public/avatars/u1/avatar.png`, null],
  [`${STORED}/sign/chat-attachments/w1/%E0%A4%A.pdf`, null],
  ['data:text/plain,x', null],
  ['blob:https://app.example/1', null],
  ['javascript:alert(1)', null],
  ['/stickers/cat.png', null],
  ['', null],
])('%s lies at %s', (reference, path) => expect(attachmentStoragePath(reference)).toBe(path));

// Only the last ending counts, and its case is kept. A missing or Cyrillic one becomes `bin`, and
// 40 letters are cut to 32.
test.each([
  ['Акт.PDF', 'PDF'],
  ['архив.tar.gz', 'gz'],
  ['без расширения', 'bin'],
  ['x.тип', 'bin'],
  [`x.${'a'.repeat(40)}`, 'a'.repeat(32)],
])('%s keeps the ending %s', (name, extension) => expect(fileExtension(name)).toBe(extension));

test('A stored file is shown by a signed address and sent along whole', async () => {
  const { page } = await signUp(server, await createDevice(server));
  const { data } = await page.supabase.from('workspaces').select('id').single();
  const { uploadWorkspaceFile } = await import('./uploadWorkspaceFile.ts');
  const { resolveAttachmentUrl } = await import('./signedUrl.ts');
  const { attachmentAsDataUrl } = await import('./attachmentAsDataUrl.ts');

  const bytes = new TextEncoder().encode('Привет');
  const stored = await uploadWorkspaceFile(bytes, '/chat/', 'письмо.txt', data!.id);
  expect(stored.path).toMatch(new RegExp(`^${data!.id}/chat/\\d+-[a-z\\d]+\\.txt$`));
  const url = await resolveAttachmentUrl(stored.path!);
  expect(await (await fetch(url)).text()).toBe('Привет');
  // The second call is answered from the cache, which holds an address for 50 minutes of the hour
  // it is signed for.
  expect(await resolveAttachmentUrl(stored.path!)).toBe(url);
  // The type is the one that came with the download; the fallback would have been `image/jpeg`.
  expect(await attachmentAsDataUrl(stored.path!)).toBe('data:application/octet-stream;base64,0J/RgNC40LLQtdGC');

  expect(await uploadWorkspaceFile(bytes, 'chat')).toEqual({ error: 'Нет пространства для загрузки файла' });
  // The first is refused for its scheme. The blank and the tab keep the other two from matching a
  // scheme, so they pass as storage paths, and only the colon check turns them into an empty text
  // when signing brings no address.
  for (const script of ['javascript:alert(1)', ' javascript:alert(1)', 'java\tscript:alert(1)']) {
    expect(await resolveAttachmentUrl(script)).toBe('');
  }
  expect(await attachmentAsDataUrl(`${data!.id}/chat/missing.pdf`)).toBeNull();
});

test('A file whose upload the browser has repeated by itself is stored', async () => {
  const { page } = await signUp(server, await createDevice(server));
  const { data } = await page.supabase.from('workspaces').select('id').single();
  const { uploadWorkspaceFile } = await import('./uploadWorkspaceFile.ts');
  const send = globalThis.fetch;
  // Each request goes out twice and the caller sees only the second answer, given after the first
  // request was already handled.
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    await send(...request);
    return send(...request);
  });
  const stored = await uploadWorkspaceFile(new TextEncoder().encode('Акт'), 'chat', 'акт.txt', data!.id);
  vi.stubGlobal('fetch', send);
  expect(stored.error).toBeUndefined();
});
