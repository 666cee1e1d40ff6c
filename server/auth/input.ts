import type { Context } from 'hono';
import { badInput, Refusal } from './refusal.ts';

export type Body = Record<string, unknown>;

export async function readBody(request: Context): Promise<Body> {
  const body: unknown = await request.req.json().catch(() => {
    throw new Refusal(400, 'bad_json', 'Could not parse request body as JSON');
  });
  if (typeof body !== 'object' || body === null || Array.isArray(body)) throw badInput('The body must be an object');
  return body as Body;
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

export function readMetadata(body: Body): Record<string, unknown> {
  const data = body.data ?? {};
  if (typeof data !== 'object' || Array.isArray(data)) throw badInput('data must be an object');
  return data as Record<string, unknown>;
}
