import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';

interface ReceivedOrder {
  path: string;
  authorization?: string;
  type?: string;
  body: Buffer;
}

/** Answers one order in whatever way: also late, half, or never. */
export type ModelReply = (response: ServerResponse) => void;

export interface ModelPeer {
  /** For the setting `…_API_URL`. */
  address: string;
  received: ReceivedOrder[];
  /** The next answers, in order. What comes after them is refused. */
  replies: ModelReply[];
  close(): Promise<void>;
}

/** A service of models on this machine, which says what a test wants. */
export async function startModelPeer(): Promise<ModelPeer> {
  const received: ReceivedOrder[] = [];
  const replies: ModelReply[] = [];
  const server = createServer(async (request, response) => {
    const parts: Buffer[] = [];
    for await (const part of request) parts.push(part);
    const { authorization, 'content-type': type } = request.headers;
    received.push({ path: request.url ?? '', authorization, type, body: Buffer.concat(parts) });
    const reply = replies.shift() ?? refuse(500);
    reply(response);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1`,
    received,
    replies,
    close: () => {
      server.closeAllConnections();
      return new Promise((resolve) => server.close(() => resolve()));
    },
  };
}

export const refuse =
  (status: number): ModelReply =>
  (response) =>
    response.writeHead(status).end('{"error":"no"}');

export const answerJson =
  (answer: unknown): ModelReply =>
  (response) =>
    response.end(JSON.stringify(answer));

/** A language model's answer in words. */
export const words = (content: string) => answerJson({ choices: [{ message: { role: 'assistant', content } }] });

type Call = [name: string, payload: unknown];

/** A language model's answer that calls these tools. */
export const calls = (...wanted: Call[]) => wordsAndCalls(null, ...wanted);

/** Large models also say something beside their calls. */
export const wordsAndCalls = (content: string | null, ...wanted: Call[]) =>
  answerJson({
    choices: [
      {
        message: {
          content,
          tool_calls: wanted.map(([name, payload]) => ({
            type: 'function',
            function: { name, arguments: typeof payload === 'string' ? payload : JSON.stringify(payload) },
          })),
        },
      },
    ],
  });
