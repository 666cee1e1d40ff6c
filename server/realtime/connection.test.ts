/*
 * Fills the line that visitors share, then shows that a long frame which needs a place there
 * closes its own socket, while a short one on another socket is still answered.
 */
import { once } from 'node:events';
import type { AddressInfo } from 'node:net';
import { expect, test } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { serveConnection } from './connection.ts';
import { Rooms } from './rooms.ts';

test('a long message that finds no place in the line ends its own connection and no other', async () => {
  const rooms = new Rooms();
  const server = new WebSocketServer({ port: 0 });
  // An empty context is enough, as heartbeats are answered without touching it.
  server.on('connection', (socket) =>
    serveConnection(socket, { context: {} as never, rooms, tables: [] }, '', () => {}),
  );
  const visit = async () => {
    const socket = new WebSocket(`ws://localhost:${(server.address() as AddressInfo).port}`);
    await once(socket, 'open');
    return socket;
  };
  const [talkative, other] = [await visit(), await visit()];
  const ofVisitors = rooms.turnOf({ role: 'anon', claims: {} });
  const fill = () => ofVisitors.run(() => new Promise(() => {}));
  // From 0 to 10,000 makes 10,001 tasks that never finish; the next is refused.
  for (let count = 0; count <= 10_000; count++) fill();
  await expect(fill()).rejects.toThrow('Too many messages');

  // Over 4000 bytes, so parsing itself has to wait in the line.
  talkative.send(JSON.stringify([null, '1', 'phoenix', 'heartbeat', { text: 'a'.repeat(5000) }]));
  await once(talkative, 'close');
  other.send('[null,"1","phoenix","heartbeat",{}]');
  expect(String((await once(other, 'message'))[0])).toContain('"ok"');
  other.terminate();
  server.close();
});
