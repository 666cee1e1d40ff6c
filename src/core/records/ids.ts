/** A new random id for a row that is made on the device. */
export const newUuid = (): string => crypto.randomUUID?.() ?? randomUuid();

/** For pages without a secure address, as on a phone in the shop's own network: browsers keep the other way from them. */
const randomUuid = (): string => uuidFromBytes(crypto.getRandomValues(new Uint8Array(16)), 4);

/** Sixteen bytes as an id of the usual variant. */
export function uuidFromBytes(bytes: Uint8Array, version: 4 | 5): string {
  const id = Uint8Array.from(bytes);
  id[6] = (id[6]! & 0x0f) | (version << 4);
  id[8] = (id[8]! & 0x3f) | 0x80;
  const digits = Array.from(id, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return digits.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}

/**
 * The id of the movement that goes with another, such as goods that come to the shelf for which they left one. The database
 * joins two whose ids differ so, and the same function gives each from the other.
 */
export const otherHalfId = (id: string): string =>
  id.slice(0, -1) + (Number.parseInt(id.slice(-1), 16) ^ 1).toString(16);

/** Ids as the database makes them: versions 1 to 5. */
export const UUID_PATTERN = /^[0-9a-f]{8}-[0-9a-f]{4}-[1-5][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;

const ANY_UUID_PATTERN = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/i;

/** Any id of this form, whatever its version: call ids also come from other devices. */
export const isUuid = (text: unknown): text is string => typeof text === 'string' && ANY_UUID_PATTERN.test(text);

/** Each id once, in the order given, without the missing ones. */
export const distinctIds = (ids: readonly (string | null | undefined)[]): string[] => [
  ...new Set(ids.filter((id): id is string => Boolean(id))),
];
