import { isModestJson } from '../supabase/functions/_shared/jsonBounds.ts';

/** JSON from outside; undefined when the text is none, or too intricate to be passed on. */
export function parseJson(text: string): unknown {
  try {
    return isModestJson(text) ? JSON.parse(text) : undefined;
  } catch {
    return undefined;
  }
}

export function isObject(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** Anything else has no fields. */
export function asObject(value: unknown): Record<string, unknown> {
  return isObject(value) ? value : {};
}
