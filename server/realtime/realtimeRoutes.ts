/*
 * Lets plain HTTP requests broadcast into realtime channels. Both endpoints bring their input into
 * the shape of a message list and hand it to `send`, which checks the list, then the rights on
 * private channels, and last gives each message to the rooms kept for this server. A 202 says that
 * the messages were passed on, not that anyone was listening.
 */
import type { IncomingMessage } from 'node:http';
import { Hono } from 'hono';
import { readCaller } from '../caller.ts';
import type { OnNode, ServerContext } from '../context.ts';
import { asObject } from '../json.ts';
import { readJsonBody } from '../requestBody.ts';
import { readChannelRights } from './channelRights.ts';
import { LONGEST_FRAME } from './frames.ts';
import { roomsOf } from './rooms.ts';

interface Message {
  topic: string;
  event: string;
  payload: unknown;
  private: boolean;
}

const MOST_MESSAGES = 100;

/**
 * `value ?? {}` makes null fail the test instead of throwing. `payload` and `private` are not
 * looked at and can still be anything.
 */
function isMessage(value: unknown): value is Message {
  const { topic, event } = (value ?? {}) as Partial<Message>;
  return typeof topic === 'string' && typeof event === 'string';
}

/** Broadcasts by those who have not joined the channel, at /realtime/v1. Only the right to send is asked for. */
export function realtimeRoutes(context: ServerContext): Hono<OnNode> {
  const routes = new Hono<OnNode>();

  /** All of the messages or none. */
  async function send(request: IncomingMessage, messages: unknown): Promise<Response> {
    const caller = await readCaller(request, context);
    if (!Array.isArray(messages) || !messages.every(isMessage)) {
      return Response.json({ error: 'Every message needs a topic and an event' }, { status: 422 });
    }
    if (messages.length > MOST_MESSAGES) {
      return Response.json({ error: `A request sends at most ${MOST_MESSAGES} messages` }, { status: 422 });
    }
    // The same `=== true` picks the room below: a `private` of 1 or 'true' counts as public in
    // both places, so the check and the room always agree.
    const guarded = messages.filter(({ private: isPrivate }) => isPrivate === true);
    // The set asks once for each topic, and a refusal here comes before the first broadcast.
    for (const channel of new Set(guarded.map(({ topic }) => topic))) {
      const rights = await readChannelRights(context.database, caller, { channel, isPrivate: true });
      if (!rights.write.includes('broadcast')) {
        return Response.json({ error: `You do not have permissions to send to ${channel}` }, { status: 403 });
      }
    }
    const rooms = roomsOf(context);
    for (const { topic: channel, private: isPrivate, event, payload } of messages) {
      const room = { channel, isPrivate: isPrivate === true };
      // Waiting for each turn keeps the messages in their order.
      await rooms.turnOf(caller).run(async () => rooms.broadcast(room, { event, payload }));
    }
    return new Response(null, { status: 202 });
  }

  routes.post('/api/broadcast', async ({ env }) => {
    const { messages } = asObject(await readJsonBody(env.incoming, LONGEST_FRAME));
    return send(env.incoming, messages);
  });
  routes.post('/api/broadcast/:topic/events/:event', async (request) => {
    const { topic, event } = request.req.param();
    const payload = await readJsonBody(request.env.incoming, LONGEST_FRAME);
    if (payload === undefined) return Response.json({ error: 'The payload must be JSON' }, { status: 422 });
    return send(request.env.incoming, [{ topic, event, payload, private: request.req.query('private') === 'true' }]);
  });
  return routes;
}
