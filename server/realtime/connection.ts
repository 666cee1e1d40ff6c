import { randomUUID } from 'node:crypto';
import type { WebSocket } from 'ws';
import { TokenRefused, verifyToken } from '../caller.ts';
import type { ServerContext } from '../context.ts';
import { readChannelRights } from './channelRights.ts';
import { type Frame, readFrame, writeFrame } from './frames.ts';
import type { PublishedTable } from './publishedTables.ts';
import type { Member, Rooms } from './rooms.ts';
import { readRowBinding } from './rowBinding.ts';

export interface Realtime {
  context: ServerContext;
  rooms: Rooms;
  tables: PublishedTable[];
}

const PREFIX = 'realtime:';
// What a page has not taken by then it will not take at all; keeping more would cost the others their memory.
const MOST_UNSENT = 16 * 2 ** 20;

class JoinRefused extends Error {}

function asObject(value: unknown): Record<string, unknown> {
  return typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : {};
}

/** One page: its frames are handled in their order, each to its end. `apiKey` speaks for it until it sends a token. */
export function serveConnection(socket: WebSocket, { context, rooms, tables }: Realtime, apiKey: string): void {
  const channels = new Map<string, Member>();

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

  async function admit(channel: string, isPrivate: boolean, token: unknown) {
    const caller = await verifyToken(typeof token === 'string' ? token : apiKey, context);
    const rights = await readChannelRights(context.database, caller, { channel, isPrivate });
    if (rights.read.length > 0) return { caller, rights };
    throw new JoinRefused(`Unauthorized: You do not have permissions to read from this Channel topic: ${channel}`);
  }

  async function join(frame: Frame): Promise<void> {
    const { topic, joinRef, payload } = frame;
    leave(topic);
    const config = asObject(payload.config);
    const presence = asObject(config.presence);
    const asked = Array.isArray(config.postgres_changes) ? config.postgres_changes.map(asObject) : [];
    const channel = topic.slice(PREFIX.length);
    const isPrivate = config.private === true;
    const { caller, rights } = await admit(channel, isPrivate, payload.access_token);
    const rows = asked.flatMap((binding, index) => readRowBinding(binding, index + 1, tables) ?? []);

    const address = `${JSON.stringify(joinRef)},null,${JSON.stringify(topic)}`;
    const member: Member = {
      channel,
      isPrivate,
      caller,
      rights,
      rows,
      hearsOwnBroadcasts: asObject(config.broadcast).self === true,
      wantsPresence: presence.enabled === true,
      presenceKey: typeof presence.key === 'string' && presence.key ? presence.key : randomUUID(),
      send: (event, text) => write(`[${address},"${event}",${text}]`),
    };
    if (socket.readyState !== socket.OPEN) return;
    channels.set(topic, member);
    reply(frame, 'ok', { postgres_changes: asked.map((binding, index) => ({ ...binding, id: index + 1 })) });
    rooms.enter(member);
    if (asked.length > 0) {
      const status = rows.length === asked.length ? 'ok' : 'error';
      const message =
        status === 'ok' ? 'Subscribed to PostgreSQL' : 'Unable to subscribe to changes with given parameters';
      member.send('system', JSON.stringify({ extension: 'postgres_changes', status, message, channel }));
    }
  }

  /** A channel whose new token no longer lets its owner in is closed for good. */
  async function renewToken(member: Member, frame: Frame): Promise<void> {
    try {
      Object.assign(member, await admit(member.channel, member.isPrivate, frame.payload.access_token));
    } catch (error) {
      if (!(error instanceof JoinRefused)) throw error;
      leave(frame.topic);
      member.send('phx_close', '{}');
    }
  }

  /** The page joins again by itself, with the token that it has by then. */
  function dropExpired(): void {
    for (const [topic, member] of channels) {
      if (!(Number(member.caller.claims.exp) * 1000 <= Date.now())) continue;
      leave(topic);
      member.send('phx_error', '{"reason":"Token has expired"}');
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
    if (event === 'broadcast')
      rooms.broadcast(member, { event: String(payload.event), payload: payload.payload }, member);
    if (event === 'presence') {
      rooms.track(member, payload.event === 'track' ? asObject(payload.payload) : undefined);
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

  let handled = Promise.resolve();
  socket.on('message', (data, isBinary) => {
    const frame = readFrame(data as Buffer, isBinary);
    if (frame) handled = handled.then(() => handleSafely(frame));
    else socket.close(1007, 'Not a frame');
  });
  socket.on('close', () => {
    for (const topic of [...channels.keys()]) leave(topic);
  });
  // A broken connection is closed as well; nothing is left to do about it.
  socket.on('error', () => socket.terminate());
}
