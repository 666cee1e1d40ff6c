/** A new random id for a row that is made on the device. */
export const newUuid = (): string => crypto.randomUUID();

/** Ids as the database makes them: versions 1 to 5. */
export const UUID_PATTERN = /^[0-9a-f]{8}-[0-9a-f]{4}-[1-5][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;

const ANY_UUID_PATTERN = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/i;

/** Any id of this form, whatever its version: call ids also come from other devices. */
export const isUuid = (text: unknown): text is string => typeof text === 'string' && ANY_UUID_PATTERN.test(text);
