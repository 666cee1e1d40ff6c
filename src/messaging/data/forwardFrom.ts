/*
 * Describes where a forwarded message came from; for a hidden author it gives a general label and
 * leaves out the original's id.
 */
import { tx } from '../../core/i18n/translate.ts';
import type { ForwardOrigin } from './messageTypes.ts';

export const hiddenAccountLabel = (): string => tx('Скрытый аккаунт');

interface ForwardedMessage {
  /** The author blocks sharing. */
  hidden: boolean;
  authorName?: string | null;
  originalId?: string;
}

export function buildForwardFrom({ hidden, authorName, originalId }: ForwardedMessage): ForwardOrigin {
  if (hidden) return { authorName: hiddenAccountLabel(), hidden: true };
  // A name of spaces alone also becomes «Участник».
  return { authorName: authorName?.trim() || tx('Участник'), originalId };
}
