/*
 * Plays a 1C service in memory, reached over TLS, for tests of the exchange. Behind the token
 * check it tells its capabilities, lists items by pages and takes upserts, which first pass
 * through the trouble that a test has set. Whatever is added or changed goes through `asKept`, so
 * a client may read back other values than it sent.
 */
import { randomUUID } from 'node:crypto';
import { startSecurePeer } from '../../testing/securePeer.ts';
import type { Fields, Item } from '../otherSystem.ts';
import { meddle, type Peer, type PeerAnswer, type Trouble, writeInTrouble } from './peerTrouble.ts';

const TOKEN = 'secret-token-of-the-base';
const NAME_LENGTH = 25;
const UNITS: Record<string, string> = { мешок: 'меш', штука: 'шт' };

interface OneCPeer extends Peer {
  /** Takes a row of our CSV file and keeps its id. */
  loadRow(id: string, data: Fields): void;
}

/** A 1C service that knows nothing but `public/integrations/1c-protocol`, before a base with habits of its own. */
export async function startOneC(): Promise<OneCPeer> {
  let items: Item[] = [];
  const answered = new Map<string, { body: string; answer: PeerAnswer }>();
  const trouble: Trouble = { lostAnswers: 0 };
  const titled = (title: string) => items.find(({ data }) => (data.title ?? data.name) === title)!;

  function add(data: Fields, originId?: string): Item {
    items.push({ id: randomUUID(), version: '1', originId, data: asKept(data) });
    return items.at(-1)!;
  }

  function change(item: Item, data: Fields): Item {
    // The version counts up with each change, also one made by the test itself, and so exposes a
    // client that writes from an older reading.
    const version = String(Number(item.version) + 1);
    return Object.assign(item, { data: asKept({ ...item.data, ...data }), version });
  }

  function upsert(body: string): PeerAnswer {
    const { id, originId, expectedVersion, idempotencyKey, data } = JSON.parse(body);
    const earlier = answered.get(idempotencyKey);
    // A repeated request gets its first answer and writes nothing again, even if that answer was
    // lost on the way. Bodies are compared as text, so the same key with any other wording gives
    // 422.
    if (earlier) return earlier.body === body ? earlier.answer : { status: 422, json: {} };
    // Without an id the origin decides: a second creation from the same origin changes the item it
    // finds instead of doubling it, and no version is asked for.
    const known = items.find((item) => (id === null ? item.originId === originId : item.id === id));
    if (id !== null && !known) return { status: 404, json: {} };
    if (id !== null && known?.version !== expectedVersion) return { status: 409, json: {} };
    const item = known ? change(known, data) : add(data, originId);
    // Copied because `change` alters the item in place; a repeated answer would otherwise show a
    // later version.
    const answer = { status: 200, json: { item: structuredClone(item) } };
    answered.set(idempotencyKey, { body, answer });
    return answer;
  }

  function answer(path: string, body: string): PeerAnswer {
    const request = JSON.parse(body);
    if (path === '/hs/doroz/capabilities') {
      const json = {
        protocol: 'doroz/1',
        entities: ['tasks', 'assets'],
        idempotency: true,
        optimisticConcurrency: true,
      };
      return { status: 200, json };
    }
    if (path === '/hs/doroz/list') {
      // The cursor is an index written as a string: five items with a limit of 2 give '2', '4' and
      // then null.
      const [from, to] = [Number(request.cursor ?? 0), Number(request.cursor ?? 0) + request.limit];
      return { status: 200, json: { items: items.slice(from, to), nextCursor: to < items.length ? String(to) : null } };
    }
    if (path !== '/hs/doroz/upsert') return { status: 404, json: {} };
    // Runs before `upsert` compares versions, so an edit made by the hook leads to 409.
    meddle(trouble);
    return writeInTrouble(trouble, request.data.title ?? request.data.name, () => upsert(body));
  }

  const peer = await startSecurePeer(({ path, headers, body }) => {
    if (path.startsWith('/moved/'))
      return { status: 307, headers: { location: path.replace('/moved/', '/hs/doroz/') } };
    if (headers.authorization !== `Bearer ${TOKEN}`) return { status: 401 };
    const { status, json } = answer(path, body.toString());
    // `JSON.parse` rejects a leading byte order mark, so the client has to drop it first.
    return { status, text: `\uFEFF${JSON.stringify(json)}` };
  });

  return {
    form: { provider: '1c', endpoint: `${peer.address}/hs/doroz/`, token: TOKEN },
    certificate: peer.certificate,
    records: () => items.map(({ data }) => data),
    add,
    // Kept exactly as given, without `asKept` and without an origin.
    loadRow: (id, data) => items.push({ id, version: '1', data }),
    edit: (title, data) => change(titled(title), data),
    remove(title) {
      items = items.filter((item) => item !== titled(title));
    },
    trouble,
    close: peer.close,
  };
}

/** Names fit their column, units come from a list of the base, levels have three decimals, and no date is its first one. */
function asKept(data: Fields): Fields {
  // A copy, so the caller's object stays as it was. Only fields that are present get adjusted: a
  // change of the title alone brings no date with it.
  const kept = { ...data };
  for (const field of ['title', 'name']) if (field in data) kept[field] = String(data[field]).slice(0, NAME_LENGTH);
  if ('unit' in data) kept.unit = UNITS[String(data.unit)] ?? data.unit;
  // 1.23456 becomes 1.235.
  if ('quantity' in data) kept.quantity = Number(Number(data.quantity).toFixed(3));
  if ('due_date' in data) kept.due_date = data.due_date ?? '0001-01-01T00:00:00';
  return kept;
}
