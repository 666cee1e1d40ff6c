export interface ByteRange {
  start: number;
  /** The last byte itself belongs to it. */
  end: number;
}

/** `undefined` means the whole file, as for forms that we don't know; 'none' that the file has no such bytes. */
export function readByteRange(header: string | undefined, size: number): ByteRange | undefined | 'none' {
  const [, from, to] = header?.match(/^bytes=(\d*)-(\d*)$/) ?? [];
  if (!from && !to) return undefined;
  const range = from
    ? { start: Number(from), end: Math.min(to ? Number(to) : Number.POSITIVE_INFINITY, size - 1) }
    : { start: Math.max(size - Number(to), 0), end: size - 1 };
  return range.start <= range.end ? range : 'none';
}
