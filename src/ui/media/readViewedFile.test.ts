/*
 * Checks how the viewer picks a view, first from the file name alone and then from the bytes that
 * a stubbed fetch returns. No request leaves the test, so the address is arbitrary. The name and
 * the content may disagree, and the cases fix which of them wins.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { firstFileView, readViewedFile } from './readViewedFile.ts';

afterEach(() => vi.unstubAllGlobals());

test.each([
  ['схема.svg', 'photo'],
  ['договор.pdf', 'loading'],
  ['остатки.csv', 'loading'],
  ['смета.xlsx', 'loading'],
  ['договор.docx', 'unreadable'],
])('%s begins as %s', (name, kind) => expect(firstFileView({ name })).toEqual({ kind }));

// Only known tags make a .txt a page, so "<Анне>" stays text. The byte arrays are not valid UTF-8
// and must still come out as Cyrillic. The zero characters in the last case mark it as binary.
test.each([
  ['заметка.txt', 'Позвонить <Анне>', { kind: 'text', content: 'Позвонить <Анне>' }],
  ['выписка.txt', '<table><tr><td>1', { kind: 'page', content: '<table><tr><td>1' }],
  ['из 1С.csv', new Uint8Array([0xd6, 0xe5, 0xec, 0xe5, 0xed, 0xf2]), { kind: 'table', content: 'Цемент' }],
  ['из 1С.xls', new Uint8Array([0x3c, 0x70, 0x3e, 0xc0, 0xea, 0xf2]), { kind: 'page', content: '<p>Акт' }],
  ['список.xls', 'Песок\t2\nЩебень\t3', { kind: 'table', content: 'Песок\t2\nЩебень\t3' }],
  ['акт.doc', '<p>Акт', { kind: 'page', content: '<p>Акт' }],
  ['старый.doc', 'ÐÏ\u0011à\0\0\0', { kind: 'unreadable' }],
])('%s is shown as what it holds', async (name, content, view) => {
  vi.stubGlobal('fetch', async () => new Response(content));
  expect(await readViewedFile({ name }, 'https://files/1')).toEqual(view);
});

test('a web page that is named .pdf is never shown as a page', async () => {
  vi.stubGlobal('fetch', async () => new Response('<script></script>', { headers: { 'Content-Type': 'text/html' } }));
  vi.stubGlobal('navigator', { pdfViewerEnabled: true });
  const view = await readViewedFile({ name: 'договор.pdf' }, 'https://files/1');
  // Another kind would make this expression false and fail the check.
  expect(view.kind === 'pdf' && view.file.type).toBe('application/pdf');
  // A phone's browser shows no PDF file, and this one has no text either.
  vi.stubGlobal('navigator', { pdfViewerEnabled: false });
  expect(await readViewedFile({ name: 'договор.pdf' }, 'https://files/1')).toEqual({ kind: 'unreadable' });
});

test('the answer of an expired address is not taken for the file', async () => {
  // fetch resolves on status 400 too; fetchFile throws because of response.ok, and the catch gives
  // "failed".
  vi.stubGlobal('fetch', async () => new Response('{"error":"InvalidJWT"}', { status: 400 }));
  expect(await readViewedFile({ name: 'заметка.txt' }, 'https://files/1')).toEqual({ kind: 'failed' });
});
