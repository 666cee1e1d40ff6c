import { trimText } from '../../../core/text/normalizeText.ts';
import { says } from '../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { isRecordingAction } from './actionTypes.ts';
import {
  ACTION_NOT_PREPARED_MESSAGE,
  DONE_CLAIM_EXCEPTIONS,
  looksLikeActionJson,
  PREPARED,
  replyClaimsWrite,
} from './replyChecks.ts';

/**
 * The assistant never says that it recorded what it did not record. A reply that claims a write, or shows raw action
 * data, gives way to what will really happen; the outcome is told later, from the results. `asked` is what it answers.
 */
export function sanitizeAssistantReply(
  text: unknown,
  actions: readonly ProposedAction[],
  mode: 'auto' | 'confirm' = 'auto',
  asked = '',
): string {
  const reply = trimText(text);
  const recording = actions.filter(isRecordingAction);
  const makesTask = recording.some(({ type }) => type === 'CREATE_TASK_DRAFT');

  if (looksLikeActionJson(reply)) {
    return recording.length > 0 ? announcement(mode, makesTask) : ACTION_NOT_PREPARED_MESSAGE;
  }
  if (!reply || says(reply, DONE_CLAIM_EXCEPTIONS) || !replyClaimsWrite(reply, asked)) return reply;

  const speaksOfTask = makesTask || /задач/i.test(reply);
  if (recording.length > 0) return announcement(mode, speaksOfTask);
  return speaksOfTask ? 'Не записывала задачу в дела.' : ACTION_NOT_PREPARED_MESSAGE;
}

function announcement(mode: 'auto' | 'confirm', isTask: boolean): string {
  if (mode === 'confirm') return PREPARED;
  return isTask ? 'Записываю задачу в дела…' : 'Записываю в учёт…';
}
