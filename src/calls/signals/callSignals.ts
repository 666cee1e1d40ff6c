/*
 * Defines the messages that two devices exchange to set up and end a call, and seals them with a
 * key. Encrypting takes a typed signal; decrypting treats the payload as unknown and checks it
 * twice, before opening and after, so callers get a well-formed signal or null.
 */
import * as v from 'valibot';
import { decryptJson, encryptJson, type SealedText } from '../../core/chatKeys/primitives.ts';

export const callSignalChannel = (conversationId: string): string => `dm-call-${conversationId}`;

/**
 * The field `t` selects the shape to check. Candidate fields may be null as well as absent,
 * because a browser's serialized candidate contains nulls.
 */
const CallSignalSchema = v.variant('t', [
  // The callee listens and asks for the offer.
  v.object({ t: v.literal('ready') }),
  v.object({ t: v.literal('offer'), sdp: v.string(), kind: v.picklist(['audio', 'video']) }),
  v.object({ t: v.literal('answer'), sdp: v.string() }),
  v.object({
    t: v.literal('ice'),
    candidate: v.object({
      candidate: v.optional(v.string()),
      sdpMid: v.nullish(v.string()),
      sdpMLineIndex: v.nullish(v.number()),
      usernameFragment: v.nullish(v.string()),
    }),
  }),
  v.object({ t: v.literal('busy') }),
  v.object({ t: v.literal('reject') }),
  v.object({ t: v.literal('hangup') }),
]);

export type CallSignal = v.InferOutput<typeof CallSignalSchema>;

/**
 * This tests the value without rebuilding it, so additional fields stay on the object.
 */
const isCallSignal = (value: unknown): value is CallSignal => v.is(CallSignalSchema, value);

/** The sender takes no further part in the call. */
export const isFarewell = ({ t }: CallSignal): boolean => t === 'busy' || t === 'reject' || t === 'hangup';

export const encryptCallSignal = (key: CryptoKey, signal: CallSignal): Promise<SealedText> => encryptJson(key, signal);

/** Null for whatever is no signal sealed with this key. */
export async function decryptCallSignal(key: CryptoKey, payload: Record<string, unknown>): Promise<CallSignal | null> {
  const { ciphertext, nonce } = payload;
  if (typeof ciphertext !== 'string' || typeof nonce !== 'string') return null;
  // A failed decryption becomes null, which matches no shape, so the next line turns it into the
  // same result as a malformed signal.
  const opened = await decryptJson(key, ciphertext, nonce).catch(() => null);
  return isCallSignal(opened) ? opened : null;
}
