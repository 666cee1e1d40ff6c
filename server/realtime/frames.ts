import { asObject, parseJson } from '../json.ts';

/** What travels over the websocket, in both directions. */
export interface Frame {
  /** Which joining of the channel it belongs to. */
  joinRef: string | null;
  /** Answered by a reply that repeats it. */
  ref: string | null;
  topic: string;
  event: string;
  payload: Record<string, unknown>;
}

/** The longest that pages send are the offers of calls, of some ten kilobytes. */
export const LONGEST_FRAME = 256 * 1024;

const BROADCAST_PUSH = 3;
const JSON_PAYLOAD = 1;

function isTextOrNull(value: unknown): value is string | null {
  return value === null || typeof value === 'string';
}

/** Undefined for anything that is no frame. */
export function readFrame(data: Buffer, isBinary: boolean): Frame | undefined {
  return isBinary ? readBroadcast(data) : readTextFrame(data.toString());
}

function readTextFrame(text: string): Frame | undefined {
  const parts = parseJson(text);
  if (!Array.isArray(parts)) return undefined;
  const [joinRef, ref, topic, event, payload] = parts;
  if (!isTextOrNull(joinRef) || !isTextOrNull(ref) || typeof topic !== 'string' || typeof event !== 'string') {
    return undefined;
  }
  return { joinRef, ref, topic, event, payload: asObject(payload) };
}

/** A broadcast comes in bytes: its kind, five lengths, the form of the payload, then the five texts and the payload. */
function readBroadcast(data: Buffer): Frame | undefined {
  const [kind, ...lengths] = data.subarray(0, 6);
  if (kind !== BROADCAST_PUSH || data[6] !== JSON_PAYLOAD) return undefined;
  let position = 7;
  const [joinRef, ref, topic, event] = lengths.map((length) => {
    const text = data.toString('latin1', position, position + length);
    position += length;
    return text;
  });
  const payload = parseJson(data.toString('utf8', position));
  if (payload === undefined) return undefined;
  return {
    joinRef: joinRef || null,
    ref: ref || null,
    topic,
    event: 'broadcast',
    payload: { type: 'broadcast', event, payload },
  };
}

export function writeFrame({ joinRef, ref, topic, event, payload }: Frame): string {
  return JSON.stringify([joinRef, ref, topic, event, payload]);
}
