/*
 * Reads the JSON body of an account request and checks its fields one at a time. `readBody` comes
 * first, and the other readers work on the object it returns; whatever does not fit is thrown as a
 * `Refusal`.
 */
import type { Context } from 'hono';
import type { OnNode } from '../context.ts';
import { isObject } from '../json.ts';
import { readJsonBody } from '../requestBody.ts';
import { badInput, Refusal } from './refusal.ts';

export type Body = Record<string, unknown>;

const LONGEST_BODY = 64 * 1024;
const LONGEST_METADATA = 16 * 1024;

export async function readBody(request: Context<OnNode>): Promise<Body> {
  const body = await readJsonBody(request.env.incoming, LONGEST_BODY);
  if (body === undefined) throw new Refusal(400, 'bad_json', 'Could not parse request body as JSON');
  if (!isObject(body)) throw badInput('The body must be an object');
  if (body.phone) throw badInput('Phone numbers are not supported');
  return body;
}

export function readText(body: Body, name: string): string {
  const value = body[name];
  if (typeof value !== 'string' || value === '') throw badInput(`${name} is required`);
  return value;
}

/** Addresses are the same whatever their case, as people write them. */
export function readEmail(body: Body): string {
  const email = readText(body, 'email').trim().toLowerCase();
  if (email.length > 255 || !/^[^\s@<>(),;:"\\]+@[^\s@<>(),;:"\\]+$/.test(email)) {
    throw badInput('Unable to validate email address: invalid format');
  }
  return email;
}

/** `kept` is what the account holds already: small additions must not add up without end. */
export function readMetadata(body: Body, kept: Record<string, unknown> = {}): Record<string, unknown> {
  const data = body.data ?? {};
  if (!isObject(data)) throw badInput('data must be an object');
  // Measured as merged, in characters of JSON, yet only the new part is returned: with `{a: 1}`
  // kept and `{b: 2}` sent, 13 characters are counted and `{b: 2}` comes back.
  if (JSON.stringify({ ...kept, ...data }).length > LONGEST_METADATA) throw badInput('data is too long');
  return data;
}
