import type { WebSocket } from 'ws';
import { TokenRefused, verifyToken } from '../caller.ts';
import type { ServerContext } from '../context.ts';
import type { Caller } from '../database/types.ts';
import { endAtError } from '../failure.ts';
import { asObject } from '../json.ts';
import { readChannelRights } from './channelRights.ts';
import { type Frame, readFrame, writeFrame } from './frames.ts';
import { JoinRefused, readJoinRequest } from './joinRequest.ts';
import { ownMeta, presenceKeyOf } from './presence.ts';
import type { PublishedTable } from './publishedTables.ts';
import type { Member, Rooms } from './rooms.ts';

export interface Realtime {
  context: ServerContext;
  rooms: Rooms;
  tables: PublishedTable[];
}

const PREFIX = 'realtime:';
// What a page has not taken by then it will not take at all; keeping more would cost the others their memory.
const MOST_UNSENT = 4 * 2 ** 20;
const MOST_CHANNELS = 100;
/** In bytes of frames that have arrived and not been handled. Further ones wait on the way. */
const MOST_WAITING = 16_000;
/** In bytes. Shorter frames are read sooner than anybody notices. */
const LONG = 4000;
/** In letters of all that its channels ask for. It is kept in memory, and every change is compared with it. */
const MOST_ASKED = 50_000;
/** What a table takes beside its filter. */
const LETTERS_OF_TABLE = 50;
/** The address of a channel stands in every frame that is sent to it. */
const LONGEST_ADDRESS = 512;
/** Everybody who joins gets the presences of all others. */
const LONGEST_PRESENCE = 512;

function lettersOf({ rows }: Pick<Member, 'rows'>): number {
  return rows.reduce((sum, { tables, filter }) => sum + tables.length * (LETTERS_OF_TABLE + (filter?.length ?? 0)), 0);
}

function describeSubscription({ channel, rows }: Member, asked: number): string {
  const [status, message] =
    rows.length === asked
      ? ['ok', 'Subscribed to PostgreSQL']
      : ['error', 'Unable to subscribe to changes with given parameters'];
  return JSON.stringify({ extension: 'postgres_changes', status, message, channel });
}

/**
 * One page: its frames are handled in their order, each to its end. `apiKey` speaks for it until it sends a token, and
 * `onSignedIn` gets the id of the person whose token that is.
 */
export function serveConnection(
  socket: WebSocket,
  { context, rooms, tables }: Realtime,
  apiKey: string,
  onSignedIn: (id: unknown) => void,
): void {
  const channels = new Map<string, Member>();
  let owner: Caller = { role: 'anon', claims: {} };

  function write(text: string): void {
    if (socket.bufferedAmount > MOST_UNSENT) socket.terminate();
    else socket.send(text);
  }
  function reply(frame: Frame, status: 'ok' | 'error', response: Record<string, unknown> = {}): void {
    if (frame.ref !== null) write(writeFrame({ ...frame, event: 'phx_reply', payload: { status, response } }));
  }

  function leave(topic: string): void {
    const member = channels.get(topic);
    if (!member) return;
    channels.delete(topic);
    rooms.leave(member);
  }

  async function admit(channel: string, isPrivate: boolean, token = apiKey) {
    const caller = await verifyToken(token, context);
    if (caller.role !== 'anon') {
      owner = caller;
      onSignedIn(caller.claims.sub);
    }
    const rights = await readChannelRights(context.database, caller, { channel, isPrivate });
    if (rights.read.length > 0) return { caller, rights };
    throw new JoinRefused(`Unauthorized: You do not have permissions to read from this Channel topic: ${channel}`);
  }

  async function join(frame: Frame): Promise<void> {
    const { topic, joinRef } = frame;
    const address = `${JSON.stringify(joinRef)},null,${JSON.stringify(topic)}`;
    leave(topic);
    if (address.length > LONGEST_ADDRESS) throw new JoinRefused('The name of the channel is too long');
    if (channels.size >= MOST_CHANNELS) throw new JoinRefused(`A connection joins at most ${MOST_CHANNELS} channels`);
    const { answer, token, ...wishes } = readJoinRequest(frame.payload, tables);
    const asked = [wishes, ...channels.values()].reduce((sum, joined) => sum + lettersOf(joined), 0);
    if (asked > MOST_ASKED) throw new JoinRefused('A connection asks for too many changes');
    const channel = topic.slice(PREFIX.length);
    const admission = await admit(channel, wishes.isPrivate, token);
    if (socket.readyState !== socket.OPEN) return;

    const send: Member['send'] = (event, text) => write(`[${address},"${event}",${text}]`);
    const interrupt: Member['interrupt'] = (reason) => {
      leave(topic);
      send('phx_error', JSON.stringify({ reason }));
    };
    const member: Member = { ...wishes, ...admission, channel, send, interrupt };
    member.presenceKey = presenceKeyOf(member);
    channels.set(topic, member);
    reply(frame, 'ok', { postgres_changes: answer });
    rooms.enter(member);
    if (answer.length > 0) send('system', describeSubscription(member, answer.length));
  }

  /** A channel whose new token no longer lets its owner in is closed for good. */
  async function renewToken(member: Member, frame: Frame): Promise<void> {
    const { token } = readJoinRequest(frame.payload, tables);
    try {
      Object.assign(member, await admit(member.channel, member.isPrivate, token));
    } catch (error) {
      if (!(error instanceof JoinRefused)) throw error;
      leave(frame.topic);
      member.send('phx_close', '{}');
    }
  }

  /** The page joins again by itself, with the token that it has by then. */
  function dropExpired(): void {
    for (const member of channels.values()) {
      if (Number(member.caller.claims.exp) * 1000 <= Date.now()) member.interrupt('Token has expired');
    }
  }

  async function handle(frame: Frame): Promise<void> {
    if (frame.topic === 'phoenix') return reply(frame, 'ok');
    if (frame.event === 'phx_join' && frame.topic.startsWith(PREFIX)) return join(frame);

    const { event, payload } = frame;
    if (event === 'phx_leave') {
      leave(frame.topic);
      return reply(frame, 'ok');
    }
    const member = channels.get(frame.topic);
    if (!member) return reply(frame, 'error', { reason: 'unmatched topic' });
    if (event === 'access_token') await renewToken(member, frame);
    if (event === 'broadcast' || event === 'presence') {
      if (!member.rights.write.includes(event)) return reply(frame, 'error', { reason: 'Unauthorized' });
    }
    if (event === 'broadcast') {
      const broadcast = { event: String(payload.event), payload: payload.payload };
      await rooms.turnOf(member.caller).run(async () => rooms.broadcast(member, broadcast, member));
    }
    if (event === 'presence') {
      if (JSON.stringify(payload).length > LONGEST_PRESENCE) return reply(frame, 'error', { reason: 'Too long' });
      const meta = payload.event === 'track' ? ownMeta(member, asObject(payload.payload)) : undefined;
      await rooms.turnOf(member.caller).run(async () => channels.has(frame.topic) && rooms.track(member, meta));
    }
    reply(frame, 'ok');
  }

  async function handleSafely(frame: Frame): Promise<void> {
    try {
      dropExpired();
      await handle(frame);
    } catch (error) {
      const isRefusal = error instanceof TokenRefused || error instanceof JoinRefused;
      if (!isRefusal) console.error(`Realtime: ${(error as Error).message}`);
      reply(frame, 'error', { reason: isRefusal ? error.message : 'Internal error' });
    }
  }

  async function read(data: Buffer, isBinary: boolean): Promise<Frame | undefined> {
    const parse = async () => readFrame(data, isBinary);
    return data.length > LONG ? rooms.turnOf(owner).run(parse) : parse();
  }

  let handled = Promise.resolve();
  let waiting = 0;
  async function receive(data: Buffer, isBinary: boolean): Promise<void> {
    const frame = await read(data, isBinary);
    if (frame) await handleSafely(frame);
    else socket.close(1007, 'Not a frame');
    waiting -= data.length;
    if (waiting < MOST_WAITING) socket.resume();
  }
  socket.on('message', (data: Buffer, isBinary) => {
    waiting += data.length;
    if (waiting >= MOST_WAITING) socket.pause();
    handled = handled.then(() => endAtError({ destroy: () => socket.terminate() }, () => receive(data, isBinary)));
  });
  socket.on('close', () => {
    for (const topic of [...channels.keys()]) leave(topic);
  });
  // A broken connection is closed as well; nothing is left to do about it.
  socket.on('error', () => socket.terminate());
}
