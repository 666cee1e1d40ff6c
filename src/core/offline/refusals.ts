import { describeError } from '../errors/describeError.ts';
import { hasCyrillic } from '../errors/errorCodes.ts';
import { translateSentence } from '../i18n/sentences.ts';
import { tx } from '../i18n/translate.ts';
import type { OfflineMutation } from './queueStore.ts';

/** What the server has against a waiting write; empty when it has not said anything. */
export const refusalOf = ({ status, error }: OfflineMutation): string => (status === 'error' && error) || '';

/** «Ещё не отправлено. Нельзя уйти в минус …» */
export function describeUnsent(refusal: string): string {
  const reason = hasCyrillic(refusal) ? translateSentence(refusal) : refusal && describeError(refusal);
  return [tx('Ещё не отправлено'), reason].filter(Boolean).join('. ');
}
