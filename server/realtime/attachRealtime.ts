import type { IncomingMessage, Server } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import { QUICK, WORTH_COMPRESSING } from '../compression.ts';
import type { ServerContext } from '../context.ts';
import { serveConnection } from './connection.ts';
import { LONGEST_FRAME } from './frames.ts';
import { watchPublishedTables } from './publishedTables.ts';
import { roomsOf } from './rooms.ts';
import { startRowChanges } from './rowChanges.ts';

const PATH = '/realtime/v1/websocket';
// Pages say every 25 seconds that they are there. Phones vanish without a word.
const SILENCE_CHECK = 40_000;
const UNREAD_CHECK = 1000;
/** In bytes, by all connections together. */
const MOST_UNREAD = 256 * 2 ** 20;
/** Connections on which nobody has signed in, or not yet. */
const MOST_VISITORS = 1000;
/** Connections of one person: tabs and devices. */
const MOST_OF_PERSON = 100;
/** Each message by itself: what a connection said before would have to be kept in memory for as long as it is open. */
const COMPRESSION = {
  threshold: WORTH_COMPRESSING,
  zlibDeflateOptions: QUICK,
  serverNoContextTakeover: true,
  clientNoContextTakeover: true,
};

/** The websocket for live changes, messages and presence. */
export async function attachRealtime(server: Server, context: ServerContext): Promise<{ close(): Promise<void> }> {
  const { database } = context;
  const rooms = roomsOf(context);
  const tables = await watchPublishedTables(database);
  context.sessions.onEnd((isOver) =>
    rooms.interrupt('The session has ended', ({ caller }) => isOver(caller.claims.session_id)),
  );
  const stopListening = await startRowChanges(database, rooms.rowListeners, tables);
  const stopHearingOfLeavers = await database.listen('ended_memberships', (userId) =>
    rooms.interrupt('A membership has ended', ({ isPrivate, caller }) => isPrivate && caller.claims.sub === userId),
  );
  // One frame a turn of the event loop: a flood on one socket then lets everybody else in between.
  const sockets = new WebSocketServer({
    noServer: true,
    maxPayload: LONGEST_FRAME,
    allowSynchronousEvents: false,
    perMessageDeflate: COMPRESSION,
  });
  let heard = new WeakSet<WebSocket>();
  const visitors = new Crowd(MOST_VISITORS);
  const people = new Map<unknown, Crowd>();

  function receivePerson(socket: WebSocket, id: unknown): void {
    visitors.delete(socket);
    const isOurs = id === undefined;
    if (isOurs || socket.readyState !== socket.OPEN) return;
    const crowd = people.get(id) ?? new Crowd(MOST_OF_PERSON);
    people.set(id, crowd);
    crowd.receive(socket, () => crowd.size === 0 && people.delete(id));
  }

  const refuse = (connection: Duplex, status: string) =>
    connection.end(`HTTP/1.1 ${status}\r\nConnection: close\r\n\r\n`);

  function open(request: IncomingMessage, connection: Duplex, head: Buffer): void {
    // Until the websocket takes over, nobody else hears of a broken connection, and that would end the server.
    connection.on('error', () => connection.destroy());
    const [path, query] = (request.url ?? '').split('?', 2);
    if (path !== PATH) {
      // While pages are developed, their tool has a websocket of its own here.
      if (server.listenerCount('upgrade') === 1) refuse(connection, '404 Not Found');
      return;
    }
    // Judged at each join, where a person's token takes its place: an open page may have the key of an earlier signing key.
    const apiKey = new URLSearchParams(query).get('apikey') ?? '';
    sockets.handleUpgrade(request, connection, head, (socket) => {
      heard.add(socket);
      socket.on('message', () => heard.add(socket));
      visitors.receive(socket);
      serveConnection(socket, { context, rooms, tables }, apiKey, (id) => receivePerson(socket, id));
    });
  }
  server.on('upgrade', open);

  const silenceCheck = setInterval(() => {
    for (const socket of sockets.clients) if (!heard.has(socket)) socket.terminate();
    heard = new WeakSet();
  }, SILENCE_CHECK);

  const unreadCheck = setInterval(() => dropSlowest(sockets.clients), UNREAD_CHECK);

  return {
    async close() {
      clearInterval(silenceCheck);
      clearInterval(unreadCheck);
      server.off('upgrade', open);
      for (const socket of sockets.clients) socket.terminate();
      await stopHearingOfLeavers();
      await stopListening();
    },
  };
}

/** Connections, the oldest first, which makes room for a further one. */
class Crowd extends Set<WebSocket> {
  constructor(readonly most: number) {
    super();
  }

  receive(socket: WebSocket, onLeft?: () => void): void {
    if (this.has(socket)) return;
    const [first] = this;
    if (this.size >= this.most) first.terminate();
    this.add(socket);
    socket.on('close', () => {
      this.delete(socket);
      onLeft?.();
    });
  }
}

/** Pages read anew once they are back. */
function dropSlowest(sockets: Set<WebSocket>): void {
  let unread = 0;
  for (const { bufferedAmount } of sockets) unread += bufferedAmount;
  if (unread <= MOST_UNREAD) return;
  for (const socket of [...sockets].sort((one, other) => other.bufferedAmount - one.bufferedAmount)) {
    if (unread <= MOST_UNREAD) return;
    unread -= socket.bufferedAmount;
    socket.terminate();
  }
}
