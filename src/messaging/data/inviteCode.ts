/** The code in its stored form, or null when the text is no code. */
export function parseInviteCode(text: string | null | undefined): string | null {
  return text?.match(/^\s*#?([A-Za-z\d]{6,8})\s*$/)?.[1].toUpperCase() ?? null;
}

export const canSendInvite = (code: string, message: string): boolean =>
  parseInviteCode(code) !== null && message.trim() !== '';
