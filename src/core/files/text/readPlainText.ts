/** In the order in which they win where a text reads equally well in several. */
const ENCODINGS = ['utf-8', 'windows-1251', 'ibm866', 'utf-16le', 'utf-16be'] as const;
type Encoding = (typeof ENCODINGS)[number];

/** What no text in UTF-8 holds: bytes that aren't in it, and the control characters that other encodings leave there. */
const FOREIGN_TO_UTF8 = /[\0-\x08\uFFFD]/;
/** What Russian office papers hold, with the frames that old programs draw around their tables. */
const USUAL = /[\t\n\r -~а-яё─│┌┐└┘├┤┬┴┼═║╔╗╚╝╠╣╦╩╬\xA0«»„“”’–—…•№§°€₽]/gi;
const LOOKED_AT = 4000;

/** The one way to read a text file, whatever office program, bank or old accounting program has saved it. */
export async function readPlainText(file: Blob): Promise<string> {
  const bytes = new Uint8Array(await file.arrayBuffer());
  const marked = markedEncoding(bytes);
  const text = decode(bytes, marked ?? 'utf-8');
  return !marked && FOREIGN_TO_UTF8.test(text) ? decode(bytes, likeliestEncoding(bytes)) : text;
}

// As a stream, since the bytes may be a slice that ends within a letter.
const decode = (bytes: Uint8Array, encoding: Encoding) => new TextDecoder(encoding).decode(bytes, { stream: true });

function markedEncoding([first, second]: Uint8Array): Encoding | null {
  if (first === 0xff && second === 0xfe) return 'utf-16le';
  return first === 0xfe && second === 0xff ? 'utf-16be' : null;
}

/** The encoding in which the fewest bytes make unusual characters, from the first byte on that tells them apart. */
function likeliestEncoding(bytes: Uint8Array): Encoding {
  const telling = bytes.findIndex((byte) => byte < 9 || byte > 127);
  const start = telling - (telling % 2);
  const sample = bytes.subarray(start, start + LOOKED_AT);
  const unusualBytes = (encoding: Encoding) => {
    const text = decode(sample, encoding);
    return (text.length - (text.match(USUAL)?.length ?? 0)) * (encoding.startsWith('utf-16') ? 2 : 1);
  };
  return ENCODINGS.map((encoding) => ({ encoding, unusual: unusualBytes(encoding) })).reduce((best, next) =>
    next.unusual < best.unusual ? next : best,
  ).encoding;
}
