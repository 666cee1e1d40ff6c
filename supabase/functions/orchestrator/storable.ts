/**
 * For `JSON.parse`: the database refuses a whole row for one character that is none, such as the half of an emoji that
 * was cut in two.
 */
export const storable = (_key: string, value: unknown): unknown =>
  typeof value === 'string' ? value.replaceAll('\0', '').replace(/\p{Surrogate}/gu, '') : value;
