/**
 * The one way to read a text file: in UTF-16, as spreadsheets save text, in UTF-8, or else in Windows-1251, in which
 * Russian office programs save theirs.
 */
export async function readPlainText(file: Blob): Promise<string> {
  const bytes = new Uint8Array(await file.arrayBuffer());
  const encoding = utf16Of(bytes);
  try {
    // As a stream, since the bytes may be a slice that ends within a letter.
    return new TextDecoder(encoding ?? 'utf-8', { fatal: true }).decode(bytes, { stream: true });
  } catch {
    return new TextDecoder('windows-1251').decode(bytes);
  }
}

const LOOKED_AT = 1000;

/** By its mark, or by the zeros and fours that every other byte of Latin and Russian letters has there. */
function utf16Of(bytes: Uint8Array): 'utf-16le' | 'utf-16be' | null {
  const [first, second] = bytes;
  if (first === 0xff && second === 0xfe) return 'utf-16le';
  if (first === 0xfe && second === 0xff) return 'utf-16be';
  const start = [...bytes.subarray(0, LOOKED_AT)];
  const highBytes = (side: number) => start.filter((byte, at) => at % 2 === side && (byte === 0 || byte === 4)).length;
  const [even, odd] = [highBytes(0), highBytes(1)];
  if (Math.max(even, odd) <= start.length / 4 || Math.min(even, odd) > 0) return null;
  return odd > even ? 'utf-16le' : 'utf-16be';
}
