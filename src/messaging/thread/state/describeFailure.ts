import { describeError } from '../../../core/errors/describeError.ts';
import { ERROR_CODE_MESSAGES } from '../../../core/errors/errorCodes.ts';
import { tx } from '../../../core/i18n/translate.ts';

/**
 * The general text for a lost connection warns of repeating. Here that is safe, since a message keeps its id, so
 * `whenCut` stands in its place.
 */
export function describeFailure(failure: unknown, whenCut: string): string {
  const reason = describeError(failure);
  return reason === tx(ERROR_CODE_MESSAGES.network_error) ? tx(whenCut) : reason;
}
