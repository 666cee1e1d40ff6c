import { readCode } from '../../core/people/codes.ts';

/** The code in its stored form, or null when the text is no code. */
export function parseInviteCode(text = ''): string | null {
  const code = readCode(text);
  // A search for «Anna Lee» is none.
  const isName = /\S\s+\S/.test(text) && !/\d/.test(code);
  return /^[A-Z\d]{6,8}$/.test(code) && !isName ? code : null;
}

export const canSendInvite = (code: string, message: string): boolean =>
  parseInviteCode(code) !== null && message.trim() !== '';
