import type { IncomingMessage, RequestListener } from 'node:http';
import { unescape as decode } from 'node:querystring';
import { readCaller } from '../caller.ts';
import type { ServerContext } from '../context.ts';
import type { Answer, Caller, Database, Statement, Statements } from '../database/types.ts';
import { failureOf } from '../failure.ts';
import { GrowingPauses } from '../growingPauses.ts';
import type { MemoryShares } from '../memoryShares.ts';
import { readBody } from '../requestBody.ts';
import { openCatalogue } from './catalogue.ts';
import { callProcedure } from './procedureStatement.ts';
import { Refusal, refusalOf } from './refusal.ts';
import { failureReply, procedureReply, type Reply, type Result, readReply, sendReply, writeReply } from './reply.ts';
import { readArguments, readSentRows, type SentRows } from './sentRows.ts';
import { readTableRequest, type TableRequest, wantsObject } from './tableRequest.ts';
import { deleteRows, insertRows, readRows, updateRows } from './tableStatements.ts';
import { refuseUnsupported } from './unsupported.ts';

const ADDRESS = /^\/rest\/v1\/(rpc\/)?([^/?]+)(?:\?(.*))?$/s;

/** The longest are a picture that could not be uploaded and the rows of a 2 MB exchange file. Guests have nothing to store. */
const LONGEST_BODY: Record<Caller['role'], number> = {
  anon: 64 * 1024,
  authenticated: 5 * 1024 * 1024,
  service_role: 40 * 1024 * 1024,
};

/** In bytes. Shorter bodies are read sooner than anybody notices. */
const LONG = 100_000;

/** An argument that somebody has told the caller, or that the caller guesses: the code of a person or of a space. */
const TOLD_CODE = /_code$/;
const TOO_MANY_CODES = 'Слишком много неверных кодов. Проверьте код и попробуйте позже.';
const WRONG_CODES = { atOnce: 10, forgets: 10 * 60_000, longestPause: 60 * 60_000 };

/**
 * Tables and procedures of the schema `public`, each request one transaction with the caller's rights. Nearly all
 * requests come here, and the router of the other APIs would take as long as a small statement does.
 */
export function restApi(context: ServerContext, memory: MemoryShares): RequestListener {
  const { database } = context;
  const planWith = openCatalogue(database);
  // Not in the database, which forgets with the refused call that there was one.
  const wrongCodes = new GrowingPauses(WRONG_CODES);

  async function answer(request: IncomingMessage): Promise<Reply> {
    const { headers, method } = request;
    const profile = headers['accept-profile'] ?? headers['content-profile'] ?? 'public';
    if (profile !== 'public') throw new Refusal(406, 'PGRST106', `Invalid schema: ${profile}`);
    const { isProcedure, name, query } = readAddress(request.url ?? '');
    if (isProcedure && method !== 'POST') throw invalidPath();

    const caller = await readCaller(request, context);
    refuseUnsupported(isProcedure ? 'procedure' : String(method), query, headers);
    const readSent = async (read: typeof readSentRows) => {
      const body = await readBody(request, LONGEST_BODY[caller.role]);
      const parse = () => read(String(body), caller.role === 'service_role');
      return body.length > LONG ? database.workFor(caller, parse) : parse();
    };
    if (isProcedure) return call(caller, name, await readSent(readArguments), wantsObject(headers));
    const asked = readTableRequest(query, headers);
    switch (method) {
      case 'GET':
      case 'HEAD':
        return read(caller, name, asked);
      case 'POST':
        return insert(caller, name, asked, await readSent(readSentRows));
      case 'PATCH':
        return update(caller, name, asked, await readSent(readSentRows));
      case 'DELETE':
        return remove(caller, name, asked);
      default:
        throw invalidPath();
    }
  }

  /** Gives what takes it back, for a code that was right. */
  function countGuess(caller: Caller, keys: readonly string[]): () => void {
    if (caller.role !== 'authenticated' || !keys.some((key) => TOLD_CODE.test(key))) return () => {};
    const account = String(caller.claims.sub);
    if (wrongCodes.pauseOf(account) > 0) throw new Refusal(429, 'P0001', TOO_MANY_CODES);
    return wrongCodes.count(account);
  }

  async function call(caller: Caller, name: string, sent: SentRows, single: boolean): Promise<Reply> {
    const { procedure, statement } = await planWith((names) => callProcedure(names, name, sent, single));
    const takeBack = countGuess(caller, sent.keys);
    const result = await perform(database, caller, statement, single);
    takeBack();
    return procedureReply(result, procedure);
  }

  async function read(caller: Caller, table: string, asked: TableRequest): Promise<Reply> {
    const statement = await planWith((names) => readRows(names, table, asked));
    return readReply(await perform(database, caller, statement, asked.single), asked);
  }

  async function insert(caller: Caller, table: string, asked: TableRequest, sent: SentRows): Promise<Reply> {
    const statement = await planWith((names) => insertRows(names, table, asked, sent));
    return writeReply(await perform(database, caller, statement, asked.single), asked, 201);
  }

  async function update(caller: Caller, table: string, asked: TableRequest, sent: SentRows): Promise<Reply> {
    if (sent.isList) throw new Refusal(400, 'PGRST102', 'An update takes one object');
    if (sent.keys.length === 0) return writeReply({ rows: 0, body: '[]' }, asked, 200);
    // Whoever takes a code for their own learns whether somebody has it.
    countGuess(caller, sent.keys);
    const statement = await planWith((names) => updateRows(names, table, asked, sent));
    return writeReply(await perform(database, caller, statement, asked.single), asked, 200);
  }

  async function remove(caller: Caller, table: string, asked: TableRequest): Promise<Reply> {
    const statement = await planWith((names) => deleteRows(names, table, asked));
    return writeReply(await perform(database, caller, statement, asked.single), asked, 200);
  }

  return async (request, response) => {
    const reply = await answer(request).catch((error) => failureReply(refusalOf(error) ?? failureOf(error)));
    await sendReply(request, response, reply, memory);
  };
}

function readAddress(address: string) {
  const match = address.match(ADDRESS);
  if (!match) throw invalidPath();
  const [, rpc, name, query] = match;
  return { isProcedure: Boolean(rpc), name: decode(name), query: new URLSearchParams(query) };
}

async function perform(database: Database, caller: Caller, statement: Statement, single: boolean): Promise<Result> {
  try {
    if (single) return await database.asCaller(caller, (statements) => performOnOneRow(statements, statement));
    return resultOf(await database.queryAs<Result>(caller, statement));
  } catch (error) {
    throw refusalOf(error, caller) ?? error;
  }
}

/** Refuses inside the transaction, so that nothing is written. */
async function performOnOneRow(statements: Statements, { sql, values }: Statement): Promise<Result> {
  const result = resultOf(await statements.query<Result>(sql, values));
  if (result.rows === 1) return result;
  const message = 'Cannot coerce the result to a single JSON object';
  throw new Refusal(406, 'PGRST116', message, `The result contains ${result.rows} rows`);
}

/** A statement that gives no rows back still tells how many it wrote. */
function resultOf({ rows, count }: Answer<Result>): Result {
  return rows.length > 0 ? rows[0] : { rows: count };
}

function invalidPath(): Refusal {
  return new Refusal(404, 'PGRST125', 'Invalid path specified in request URL');
}
