/*
 * Follows message bodies through encoding, storage in a row, decoding and the preview line. rowOf
 * builds a row around a body and decode sends it through decodeMessages, so most cases check the
 * whole path and not a single parser. The tables cover burned, deleted, encrypted and malformed
 * rows, then previews, calls and the columns of ephemeral media.
 */
import { expect, test } from 'vitest';
import { encryptJson, generateConversationKey } from '../../core/chatKeys/primitives.ts';
import { formatOperationCard, withOpenLink } from '../../core/records/cardText.ts';
import { ephemeralColumns } from './ephemeralMedia.ts';
import { decodeMessages } from './messageDecode.ts';
import { encodeMessageBody } from './messageEncode.ts';
import { messagePreviewLine, rowPreviewLine } from './messagePreview.ts';
import type { ChatMessageRow } from './messageTypes.ts';

const CREATED = '2026-03-05T10:00:00.123456+00:00';

/**
 * A string goes in as it stands, which lets a case store broken JSON. The columns are spread last
 * and can replace any default, the ciphertext included.
 */
const rowOf = (body: unknown, columns: Partial<ChatMessageRow> = {}): ChatMessageRow => ({
  id: 'm1',
  conversation_id: 'c1',
  workspace_id: null,
  author_id: 'anna',
  author_name: 'Анна',
  ciphertext: typeof body === 'string' ? body : JSON.stringify(body),
  nonce: 'plain',
  created_at: CREATED,
  ...columns,
});
const decode = async (row: ChatMessageRow, key: CryptoKey | null = null) => (await decodeMessages(key, [row]))[0];
const file = (name: string, type: string) => ({ name, type, size: 1, path: `team-chat/${name}`, nonce: 'plain' });
/**
 * The caller is always anna, so the viewer's id alone decides whether a call is outgoing or
 * incoming.
 */
const call = (outcome: string, durationSec = 0) => ({ id: 'x', kind: 'video', outcome, callerId: 'anna', durationSec });

// The second row is both burned and deleted, and burned must win. The third was also edited, yet
// must not be shown as edited.
test.each([
  [
    'burned, whatever is left of it',
    { nonce: 'burned', ephemeral_media_kind: 'video_note' },
    { text: 'Кружок сгорел' },
  ],
  ['burned before deleted', { ephemeral_consumed_at: CREATED, deleted_at: CREATED }, { text: 'Фото сгорело' }],
  ['deleted', { deleted_at: CREATED, edited_at: CREATED }, { text: '', deleted: true, edited: false }],
])('a row shows nothing of its body when it is %s', async (_, columns, shown) => {
  // The body is readable and has an attachment, so the empty list proves that the columns stopped
  // it from being shown.
  const row = rowOf({ text: 'тайна', attachments: [file('a.jpg', 'image/jpeg')] }, columns);
  expect(await decode(row)).toMatchObject({ ...shown, attachments: [] });
});

test('an old encrypted row opens with its key, and is a placeholder without it or with another', async () => {
  const [key, otherKey] = await Promise.all([generateConversationKey(), generateConversationKey()]);
  // The encrypted result replaces both the empty ciphertext and the plain nonce of the row.
  const row = rowOf('', await encryptJson(key, { text: 'Привет', attachments: [] }));
  expect(await decode(row, key)).toMatchObject({ text: 'Привет' });
  for (const wrong of [null, otherKey]) {
    expect(await decode(row, wrong)).toMatchObject({ text: 'Зашифровано', decryptError: true });
  }
  // The nonce comes from the encrypted row, but the body is plain JSON and must open without a
  // key.
  expect(await decode(rowOf({ text: 'открыто' }, { nonce: row.nonce }))).toMatchObject({ text: 'открыто' });
});

// Text that is no JSON object gives the placeholder. An object whose fields are all unusable is
// also unavailable. Otherwise only the bad parts go: of five attachments one has a usable path,
// and of the reactions only petr's remains. The last body tries to replace the row's id, author
// and time.
test.each([
  ['{"text": ', { text: 'Зашифровано' }],
  ['[1]', { text: 'Зашифровано' }],
  [
    { text: { a: 1 }, attachments: 'x' },
    { text: 'Зашифровано', unavailable: true, attachments: [] },
  ],
  [
    {
      text: 'a',
      attachments: [null, 5, { name: 'b' }, { path: 'javascript:alert(1)' }, { path: 'p', name: [], type: 7 }],
    },
    { attachments: [{ path: 'p', name: '', type: '', size: 0, nonce: '' }] },
  ],
  [{ text: 'a', reactions: { '👍': 'anna', '🔥': ['petr', 5] } }, { reactions: { '🔥': ['petr'] } }],
  [
    { text: 'a', replyTo: { id: 'm0', text: {}, authorName: [] }, forwardFrom: 'x', timerSec: '9' },
    { replyTo: { id: 'm0', text: '', authorName: '' }, forwardFrom: undefined, timerSec: undefined },
  ],
  [{ text: 'a', callEvent: { kind: 'audio', outcome: { toString: 1 } } }, { callEvent: undefined }],
  [
    { text: 'a', id: 'm2', author_id: 'boss', created_at: 'x' },
    { id: 'm1', author_id: 'anna', created_at: CREATED },
  ],
])('a malformed body is made harmless: %j', async (body, shown) => {
  const message = await decode(rowOf(body));
  expect(message).toMatchObject(shown);
  // Whatever survives decoding must still give a preview line without throwing.
  expect(typeof messagePreviewLine(message)).toBe('string');
});

test('reactions of the row win over those in the body, even when none are left', async () => {
  const body = { text: 'a', reactions: { '👍': ['anna'] } };
  expect((await decode(rowOf(body))).reactions).toEqual(body.reactions);
  // An empty map in the row is an answer of its own, so anna's reaction in the body must not come
  // back.
  expect((await decode(rowOf(body, { reactions: {} }))).reactions).toEqual({});
});

test('an invitation to a game lasts five minutes at most, and nobody invites themselves', async () => {
  // This expiresAt lies far beyond the creation time, so the cap of 300,000 ms decides.
  const invite = { id: 'h', fromId: 'a', fromName: 'А', toId: 'b', toName: 'Б', status: 'pending', expiresAt: 9e12 };
  const { hockeyInvite } = await decode(rowOf({ hockeyInvite: invite }));
  expect(hockeyInvite?.expiresAt).toBe(Date.parse(CREATED) + 300_000);
  // With equal ids the invitation is dropped. Nothing else is in the body, so the message becomes
  // unavailable.
  expect((await decode(rowOf({ hockeyInvite: { ...invite, toId: 'a' } }))).unavailable).toBe(true);
});

const card = formatOperationCard({
  eventType: 'issued',
  quantity: 1500.5,
  unit: 'меш.',
  assetName: 'Цемент',
  target: 'Лесная',
});
const [photo, pdf] = [file('a.jpg', 'image/jpeg'), file('смета.pdf', 'application/pdf')];

// The limit is 90 UTF-16 units: 95 letters become 89 and the ellipsis. Fifty emoji take 100 units;
// a cut at 89 leaves 44 whole ones and a half, which is removed. For attachments the first one
// chooses the wording, and the names of voice and video notes are checked before the type.
test.each([
  ['я'.repeat(90), [], 'я'.repeat(90)],
  ['я'.repeat(95), [], `${'я'.repeat(89)}…`],
  ['😀'.repeat(50), [], `${'😀'.repeat(44)}…`],
  [withOpenLink(card, 'event', 'e1'), [], 'Выдача · −1\u00a0500,5 мешка · Цемент · Лесная'],
  ['', [photo, photo, photo], 'Фото · 3'],
  ['', [pdf], 'смета.pdf'],
  ['', [pdf, photo], '2 файла'],
  ['', [file('voice_1.webm', 'video/webm')], 'Аудиосообщение'],
  ['', [file('videonote_1.webm', 'audio/webm')], 'Видесообщение'],
])('the stored preview of %j with %j', (text, attachments, preview) => {
  expect(encodeMessageBody({ text, attachments }).notify_preview).toBe(preview);
});

// The viewer sees the line made from the call itself, not the stored one. Fractions of a second
// are cut off, so 65.9 gives 1:05.
test.each([
  [call('completed', 65.9), 'anna', 'Исходящий видеозвонок · 1:05'],
  [call('completed', 65), 'petr', 'Входящий видеозвонок · 1:05'],
  [call('missed'), 'anna', 'Нет ответа'],
  [call('cancelled', 5), 'petr', 'Пропущенный видеозвонок'],
])('a call is worded for its viewer, whatever line was stored: %j, %s', (callEvent, viewer, line) => {
  expect(rowPreviewLine(rowOf({ callEvent }, { notify_preview: 'Занято' }), viewer)).toBe(line);
});

// View once wins over a timer, and a timer of 0 sets no column. The photo gives the kind although
// the PDF stands first. Object.values makes the order of the columns part of the check.
test.each([
  [{ attachments: [pdf, photo], viewOnce: true, timerSec: 5 }, ['view_once', null, 'image']],
  [{ attachments: [file('videonote_1.webm', '')], timerSec: 5, isVideoNote: true }, ['timed', 5, 'video_note']],
  [{ attachments: [pdf], timerSec: 5 }, ['timed', 5, null]],
  [{ attachments: [photo], timerSec: 0 }, []],
])('the columns by which %j burns', (body, columns) => {
  expect(Object.values(ephemeralColumns({ text: '', ...body }))).toEqual(columns);
});
