/*
 * Shapes the results of statements into HTTP replies and sends them. The functions that make a
 * Reply only choose status, JSON text and Content-Range; sendReply alone touches the response, and
 * sets the headers before the body ends it. Failures take the same path as answers.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { compressFor } from '../compression.ts';
import { describeFailure, type Failure } from '../failure.ts';
import { type MemoryShares, TOO_MUCH } from '../memoryShares.ts';
import type { Procedure } from './catalogue.ts';
import { Refusal } from './refusal.ts';
import type { TableRequest } from './tableRequest.ts';

/** Whoever has taken nothing of an answer for so long will take no more. */
const LONGEST_REST = 60_000;

/** What a statement answers. */
export interface Result {
  /** Absent when the client did not ask for the rows. */
  body?: string | null;
  rows: number;
  total?: number;
}

export interface Reply {
  status: number;
  json?: string | null;
  range?: string;
}

export function readReply({ body, rows, total }: Result, { offset }: TableRequest): Reply {
  if (total !== undefined && offset > total) {
    const details = `An offset of ${offset} was requested, but there are only ${total} rows.`;
    throw new Refusal(416, 'PGRST103', 'Requested range not satisfiable', details);
  }
  const isPart = total !== undefined && rows < total;
  const span = rows === 0 ? '*' : `${offset}-${offset + rows - 1}`;
  return { status: isPart ? 206 : 200, json: body, range: `${span}/${total ?? '*'}` };
}

export function writeReply({ body, rows }: Result, asked: TableRequest, status: 200 | 201): Reply {
  const range = `*/${asked.counted ? rows : '*'}`;
  return asked.returned ? { status, json: body, range } : { status: status === 201 ? 201 : 204, range };
}

export function procedureReply({ body }: Result, { answers }: Procedure): Reply {
  // An empty value is sent as the word null, since sendReply ends the response without a body when
  // there is no text.
  return answers === 'nothing' ? { status: 204 } : { status: 200, json: body ?? 'null' };
}

export function failureReply(failure: Failure): Reply {
  return { status: failure.status, json: JSON.stringify(describeFailure(failure)) };
}

export async function sendReply(
  request: IncomingMessage,
  response: ServerResponse,
  { status, json, range }: Reply,
  memory: MemoryShares,
): Promise<void> {
  response.statusCode = status;
  if (range) response.setHeader('Content-Range', range);
  if (!json) return void response.end();
  response.setHeader('Content-Type', 'application/json; charset=utf-8');
  // As bytes: a long Russian text would be gone through three times on its way out.
  const bytes = Buffer.from(json);
  // Room is taken for the uncompressed bytes and before anything is written, so that a refusal can
  // still replace the status.
  if (!(await memory.take(request, response, bytes.length))) {
    return sendReply(request, response, failureReply(TOO_MUCH), memory);
  }
  response.setTimeout(LONGEST_REST);
  const compressed = await compressFor(request, bytes);
  if (compressed) {
    response.setHeader('Content-Encoding', 'gzip');
    response.setHeader('Vary', 'Accept-Encoding');
  }
  response.end(compressed ?? bytes);
}
