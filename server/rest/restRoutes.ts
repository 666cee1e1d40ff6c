import { type Context, Hono } from 'hono';
import { bodyLimit } from 'hono/body-limit';
import { readCaller } from '../caller.ts';
import type { ServerContext } from '../context.ts';
import type { Answer, Caller, Statements } from '../database/types.ts';
import { openCatalogue } from './catalogue.ts';
import { callProcedure } from './procedureStatement.ts';
import { Refusal, refusalOf } from './refusal.ts';
import type { Statement } from './statement.ts';
import { readTableRequest, type TableRequest, wantsObject } from './tableRequest.ts';
import { deleteRows, insertRows, readRows, type SentRows, updateRows } from './tableStatements.ts';

const MAX_BODY = 40 * 1024 * 1024;

interface Result {
  /** Absent when the client did not ask for the rows. */
  body?: string | null;
  rows: number;
  total?: number;
}

/** Tables and procedures of the schema `public`, each request one transaction with the caller's rights. */
export function restRoutes(context: ServerContext): Hono {
  const routes = new Hono();
  const planWith = openCatalogue(context.database);

  async function perform(caller: Caller, { sql, values }: Statement, single: boolean): Promise<Result> {
    const { database } = context;
    const writeOne = async (statements: Statements) => {
      const result = resultOf(await statements.query<Result>(sql, values));
      // Thrown inside the transaction, so that nothing is written.
      if (result.rows !== 1) throw notOneRow(result.rows);
      return result;
    };
    try {
      return await (single
        ? database.asCaller(caller, writeOne)
        : database.queryAs<Result>(caller, sql, values).then(resultOf));
    } catch (error) {
      throw refusalOf(error, caller) ?? error;
    }
  }

  routes.onError((error, request) => {
    const refusal = refusalOf(error);
    if (!refusal) throw error;
    const { status, code, message, details, hint } = refusal;
    return request.json({ code, details, hint, message }, status as 400);
  });
  const countBody = bodyLimit({ maxSize: MAX_BODY });
  routes.use((request, next) => {
    // Most requests tell the length of their body. To look at the body itself takes a third of the time of an insert.
    const isCounted =
      request.req.header('transfer-encoding') || Number(request.req.header('content-length')) > MAX_BODY;
    return isCounted ? countBody(request, next) : next();
  });
  routes.use(async (request, next) => {
    const profile = request.req.header('accept-profile') ?? request.req.header('content-profile') ?? 'public';
    if (profile !== 'public') throw new Refusal(406, 'PGRST106', `Invalid schema: ${profile}`);
    await next();
  });

  routes.post('/rpc/:name', async (request) => {
    const caller = await readCaller(request.req.raw, context);
    const sent = await readSentRows(request, { isCall: true });
    const single = wantsObject(request.req.raw.headers);
    const { procedure, statement } = await planWith((names) =>
      callProcedure(names, request.req.param('name'), sent, single),
    );
    const { body } = await perform(caller, statement, single);
    return procedure.answers === 'nothing' ? request.body(null, 204) : json(body ?? 'null', 200);
  });

  routes.get('/:table', async (request) => {
    const caller = await readCaller(request.req.raw, context);
    const asked = readTableRequest(new URL(request.req.url), request.req.raw.headers);
    const statement = await planWith((names) => readRows(names, request.req.param('table'), asked));
    const result = await perform(caller, statement, asked.single);
    if (result.total !== undefined && asked.offset > result.total) throw beyondTheEnd(asked.offset, result.total);
    const isPart = result.total !== undefined && result.rows < result.total;
    return json(result.body as string, isPart ? 206 : 200, contentRange(asked.offset, result.rows, result.total));
  });

  routes.post('/:table', async (request) => {
    const caller = await readCaller(request.req.raw, context);
    const asked = readTableRequest(new URL(request.req.url), request.req.raw.headers);
    const sent = await readSentRows(request);
    const statement = await planWith((names) => insertRows(names, request.req.param('table'), asked, sent));
    return answerWrite(await perform(caller, statement, asked.single), asked, 201);
  });

  routes.patch('/:table', async (request) => {
    const caller = await readCaller(request.req.raw, context);
    const asked = readTableRequest(new URL(request.req.url), request.req.raw.headers);
    const sent = await readSentRows(request);
    if (sent.isList) throw new Refusal(400, 'PGRST102', 'An update takes one object');
    if (sent.keys.length === 0) return answerWrite({ rows: 0, body: '[]' }, asked, 200);
    const statement = await planWith((names) => updateRows(names, request.req.param('table'), asked, sent));
    return answerWrite(await perform(caller, statement, asked.single), asked, 200);
  });

  routes.delete('/:table', async (request) => {
    const caller = await readCaller(request.req.raw, context);
    const asked = readTableRequest(new URL(request.req.url), request.req.raw.headers);
    const statement = await planWith((names) => deleteRows(names, request.req.param('table'), asked));
    return answerWrite(await perform(caller, statement, asked.single), asked, 200);
  });

  routes.all('*', () => {
    throw new Refusal(404, 'PGRST125', 'Invalid path specified in request URL');
  });
  return routes;
}

/** A statement that gives no rows back still tells how many it wrote. */
function resultOf({ rows, count }: Answer<Result>): Result {
  return rows.length > 0 ? rows[0] : { rows: count };
}

async function readSentRows(request: Context, { isCall = false } = {}): Promise<SentRows> {
  const text = await request.req.text().catch(() => {
    throw invalidJson();
  });
  const json = isCall && text === '' ? '{}' : text;
  const rows = parseJson(json);
  const isList = Array.isArray(rows);
  const list: unknown[] = isList ? (rows as unknown[]) : [rows];
  if ((isList && isCall) || !list.every(isObject)) throw invalidJson();
  return { json, isList, keys: [...new Set(list.flatMap(Object.keys))] };
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw invalidJson();
  }
}

function invalidJson(): Refusal {
  return new Refusal(400, 'PGRST102', 'Empty or invalid json');
}

function isObject(value: unknown): value is object {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

function answerWrite({ body, rows }: Result, asked: TableRequest, status: 200 | 201): Response {
  const headers = { 'Content-Range': `*/${asked.counted ? rows : '*'}` };
  if (asked.returned) return json(body as string, status, headers);
  return new Response(null, { status: status === 201 ? 201 : 204, headers });
}

function json(body: string, status: number, headers: Record<string, string> = {}): Response {
  return new Response(body, { status, headers: { 'Content-Type': 'application/json; charset=utf-8', ...headers } });
}

function contentRange(offset: number, rows: number, total: number | undefined): Record<string, string> {
  return { 'Content-Range': `${rows === 0 ? '*' : `${offset}-${offset + rows - 1}`}/${total ?? '*'}` };
}

function notOneRow(rows: number): Refusal {
  const message = 'Cannot coerce the result to a single JSON object';
  return new Refusal(406, 'PGRST116', message, `The result contains ${rows} rows`);
}

function beyondTheEnd(offset: number, total: number): Refusal {
  const details = `An offset of ${offset} was requested, but there are only ${total} rows.`;
  return new Refusal(416, 'PGRST103', 'Requested range not satisfiable', details);
}
