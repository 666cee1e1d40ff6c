/*
 * Checks the listing, the folder paths and the naming of uploads against one small library. Each
 * query in the table is laid over ROOT, so a case names only what differs from the unfiltered
 * root, and the expected titles also fix the order.
 */
import { expect, test } from 'vitest';
import { documentKindLabel, type WorkspaceDocument } from './documentKinds.ts';
import { type DocumentQuery, listDocuments } from './documentList.ts';
import { folderOptions, folderPath, foldersById } from './folderPaths.ts';
import { describeUpload } from './uploadDocument.ts';

/**
 * The title doubles as the id, so a parent_id below can name its folder by title. The cast covers
 * the fields that are left out.
 */
const doc = (title: string, format: string, fields: Partial<WorkspaceDocument> = {}) =>
  ({
    ...{ id: title, title, format, subtitle: '', content: '', parent_id: null, is_folder: false, is_pinned: false },
    created_at: '2026-03-01T10:00:00+00:00',
    ...fields,
  }) as WorkspaceDocument;

/**
 * Two dates stand on either side of midnight in Moscow, which is three hours ahead of UTC:
 * 20:59:59.999 is still the 9th there, while 21:00 is already the 10th. Rows without a date of
 * their own are from the 1st.
 */
const LIBRARY = [
  doc('Объекты', 'folder'),
  doc('Лесная', 'folder', { parent_id: 'Объекты' }),
  doc('Смета', 'xlsx', { parent_id: 'Лесная', content: 'Цемент,14', created_at: '2026-03-09T20:59:59.999+00:00' }),
  doc('Щиток', 'JPG', { parent_id: 'Объекты', created_at: '2026-03-09T21:00:00+00:00' }),
  doc('Договор', 'pdf', { parent_id: 'Объекты', is_pinned: true }),
  doc('Акт', 'pdf', { content: '<table class="смета"><td>цемент</td><td>ёмкость</td></table>' }),
];
const ROOT: DocumentQuery = { folderId: null, isTrash: false, search: '', type: 'all', period: { from: '', to: '' } };
const NINTH = { from: '2026-03-09', to: '2026-03-09' };

// The word «смета» also stands in a class attribute of «Акт», yet finds only the estimate, as tags
// are not searched. The query «емкость pdf» matches across two fields, with ё read as е. For the
// 9th, «Лесная» stays listed inside its parent despite its older date, but not in the trash.
test.each<[Partial<DocumentQuery>, string[]]>([
  [{}, ['Объекты', 'Акт']],
  [{ folderId: 'Объекты' }, ['Лесная', 'Договор', 'Щиток']],
  [{ search: ' ЦЕМЕНТ ' }, ['Смета', 'Акт']],
  [{ search: 'цемент', folderId: 'Объекты' }, ['Смета']],
  [{ search: 'емкость pdf' }, ['Акт']],
  [{ search: 'смета' }, ['Смета']],
  [{ folderId: 'Объекты', type: 'photo' }, ['Щиток']],
  [{ folderId: 'Объекты', period: NINTH }, ['Лесная']],
  [{ folderId: 'Лесная', period: NINTH }, ['Смета']],
  [{ isTrash: true, period: NINTH }, ['Смета']],
])('%j lists %j', (query, titles) => {
  expect(listDocuments(LIBRARY, { ...ROOT, ...query }).map(({ title }) => title)).toEqual(titles);
});

test('folders are offered by their paths, also when they hold each other', () => {
  expect(folderOptions(foldersById(LIBRARY)).map(({ label }) => label)).toEqual([
    'Корень · Документы',
    'Объекты',
    'Объекты / Лесная',
  ]);
  // Two folders that hold each other would make an endless path. The walk stops after 20 folders
  // above, and the folder itself makes 21 parts. The search must end as well, and finds «Б» once.
  const circle = [doc('А', 'folder', { parent_id: 'Б' }), doc('Б', 'folder', { parent_id: 'А' })];
  expect(folderPath(circle[0]!, foldersById(circle)).split(' / ')).toHaveLength(21);
  expect(listDocuments(circle, { ...ROOT, folderId: 'А', search: 'б' })).toHaveLength(1);
});

// Only the last extension is cut from the title, and a nameless photo gets a default one. The
// extension «constructor» is also the name of an inherited object member, so the label lookup must
// accept own keys only.
test.each([
  ['image.JPEG', 'image/jpeg', 'image', 'Фото JPG'],
  ['', 'image/jpeg', 'Скан документа', 'Фото JPG'],
  ['contract.final.pdf', '', 'contract.final', 'ПДФ'],
  ['README', 'text/plain', 'README', 'Файл'],
  ['x.constructor', '', 'x', 'Файл'],
])('the file %j (%s) becomes %j, %s', (name, type, title, label) => {
  const upload = describeUpload(new File([], name, { type }), 'camera');
  expect([upload.title, documentKindLabel(doc(title, upload.format))]).toEqual([title, label]);
});
