import * as v from 'valibot';
import type { FileAttachment } from './fileAttachment.ts';

const StoredAttachment = v.object({
  url: v.string(),
  name: v.fallback(v.string(), ''),
  type: v.fallback(v.string(), ''),
  size: v.fallback(v.optional(v.number()), undefined),
  text: v.fallback(v.optional(v.string()), undefined),
});

/** The files of a stored row, which anybody in the space may have written. Entries that name no file are skipped. */
export function decodeAttachments(stored: unknown): FileAttachment[] {
  return (Array.isArray(stored) ? stored : []).flatMap((entry) => {
    const { success, output } = v.safeParse(StoredAttachment, entry);
    return success ? [output] : [];
  });
}
