import { describeError } from '../../../core/errors/describeError.ts';
import { hasCyrillic } from '../../../core/errors/errorCodes.ts';
import { translateSentence } from '../../../core/i18n/sentences.ts';
import { appendFailureLine, replaceCardInMessage, splitMessageCards } from '../../../core/records/cardText.ts';
import { formatActionCard } from '../../engine/actions/actionCard.ts';
import type { ActionPayload } from '../../engine/orchestrator/requestTypes.ts';
import { editMessageCard } from '../thread/messageEdits.ts';
import type { ActionRun } from './actionRun.ts';

/** Our own refusals name the record that they are about; `describeError` would put a general text in their place. */
export function failureText(failure: unknown): string {
  const message = String((failure as { message?: unknown } | null)?.message ?? '');
  return hasCyrillic(message) ? translateSentence(message) : describeError(failure);
}

/** The action's card in its message now opens the saved record. */
export function linkCardToRecord({ session, action, messageId }: ActionRun, id: string, shown: ActionPayload): void {
  const card = formatActionCard({ type: action.type, payload: shown, id });
  if (card) void editMessageCard(session.thread, messageId, (text) => replaceCardInMessage(text, action.id, id, card));
}

/** Marks the action's own card, else the spoken part: the other cards of the message open records that were saved. */
export function markFailure(text: string, actionId: string, reason: string): string {
  const { say, cards } = splitMessageCards(text);
  const parts = [say, ...cards];
  const own = Math.max(
    0,
    parts.findIndex((part) => part.includes(actionId)),
  );
  parts[own] = appendFailureLine(parts[own], reason).trim();
  return parts.filter(Boolean).join('\n\n');
}

export function appendToMessage({ session, messageId }: ActionRun, line: string): void {
  void editMessageCard(session.thread, messageId, (text) => `${text}\n\n${line}`.trim());
}
