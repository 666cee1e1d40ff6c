/** A new random id for a row that is made on the device. */
export const newUuid = (): string => crypto.randomUUID();

/** The id that a name has on every device: what two people write under it at once is kept once. */
export async function uuidOfName(name: string): Promise<string> {
  const hash = new Uint8Array(await crypto.subtle.digest('SHA-1', new TextEncoder().encode(name)));
  // Version 5, of the usual variant.
  hash[6] = (hash[6] & 0x0f) | 0x50;
  hash[8] = (hash[8] & 0x3f) | 0x80;
  const digits = Array.from(hash.slice(0, 16), (byte) => byte.toString(16).padStart(2, '0')).join('');
  return digits.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}

/** Ids as the database makes them: versions 1 to 5. */
export const UUID_PATTERN = /^[0-9a-f]{8}-[0-9a-f]{4}-[1-5][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;

const ANY_UUID_PATTERN = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/i;

/** Any id of this form, whatever its version: call ids also come from other devices. */
export const isUuid = (text: unknown): text is string => typeof text === 'string' && ANY_UUID_PATTERN.test(text);

/** Each id once, in the order given, without the missing ones. */
export const distinctIds = (ids: readonly (string | null | undefined)[]): string[] => [
  ...new Set(ids.filter((id): id is string => Boolean(id))),
];
