/*
 * Takes a reply made on the device from permission to outcome. The gate sorts out what is refused,
 * the rest is split into proposals that wait for consent and actions that run at once, and both go
 * into one message. That message is shown and stored before anything runs, because runAction and
 * the stored outcomes refer to its id. The outcomes are then added to the same message, and
 * closeTurn gets them last.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { formatActionCard } from '../../engine/actions/actionCard.ts';
import type { ActionOutcome } from '../../engine/actions/actionResults.ts';
import { isDataAction } from '../../engine/actions/actionTypes.ts';
import type { PendingAction } from '../../engine/actions/chatRecords.ts';
import { needsConfirmation } from '../../engine/actions/confirmation.ts';
import { prepareReply } from '../../engine/actions/prepareReply.ts';
import { executingActionsText } from '../../engine/actions/progressText.ts';
import { finalReplyText } from '../../engine/actions/replyChecks.ts';
import { sanitizeAssistantReply } from '../../engine/actions/sanitizeReply.ts';
import type { ProposedAction } from '../../engine/orchestrator/requestTypes.ts';
import { newMessage, storeActions, storeMessage } from '../thread/storeMessage.ts';
import { closeTurn, passGate, runAction, toProposal } from './runActions.ts';
import type { LocalReply, Turn } from './turn.ts';

/** Shows and stores a reply that was made on the device, and runs those of its actions that need no consent. */
export async function replyWithActions(turn: Turn, reply: LocalReply): Promise<void> {
  const { session, thread } = turn;
  // A reply can bring a gate of its own, and its proposals are then made for that gate's workspace
  // instead of the turn's.
  const { allowed, refusal } = passGate(reply.actions ?? [], reply.gate ?? session.gate);
  const actions = prepareReply(allowed);
  const targetId = reply.gate?.workspaceId ?? turn.workspaceId;
  // The two filters are opposites, so an action is either proposed or run, not both.
  const proposals = actions.filter(needsConfirmation).map((action) => toProposal(turn, action, targetId));
  const runnable = actions.filter((action) => !needsConfirmation(action)).map((action) => toRunning(turn, action));

  // If everything was refused, the reply's own text is dropped: it might announce what isn't going
  // to happen, right above the refusal.
  const said = refusal && actions.length === 0 ? '' : spokenText(reply.text, actions, runnable);
  const content = [said, refusal, ...runnable.map(formatActionCard)].filter(Boolean).join('\n\n');
  const proposed_actions = proposals.length > 0 ? proposals : null;
  const word_not_found = reply.wordNotFound ?? null;
  const message = newMessage(thread, { role: 'assistant', content, mode: turn.mode, proposed_actions, word_not_found });
  thread.append(message);
  const isStored = await storeMessage(thread, message.id);
  // The proposals are already on screen and can still be confirmed, so the user gets a notice and
  // the turn goes on. Offline, a failed storing is expected and goes unmentioned.
  if (!isStored && proposed_actions && !isBrowserOffline()) {
    session.setError(tx('Подтверждение сохранено в сообщении. При выполнении повторим сохранение действия.'));
  }

  const outcomes = await runInOrder(turn, runnable, message.id);
  await keepOutcomes(turn, outcomes, message.id);
  await closeTurn(turn, outcomes);
}

/** The temporary id stands in the action's card until the record has its own. */
const toRunning = (turn: Turn, action: ProposedAction): PendingAction => ({
  ...toProposal(turn, action),
  id: action.id ?? `tmp-auto-${newUuid()}`,
  status: 'confirmed',
});

function spokenText(text: string, actions: readonly ProposedAction[], runnable: readonly ProposedAction[]): string {
  // An answer from the records may well hold the word «списано»: it reports, and claims nothing.
  if (actions.length === 0) return finalReplyText(text, text);
  const writes = runnable.filter(isDataAction);
  // A reply that has no words but changes data is given a sentence about the running actions. One
  // with words keeps them.
  const draft = !text.trim() && writes.length > 0 ? executingActionsText(writes) : text;
  // A single running action makes the mode 'auto', even when others beside it wait for consent.
  return finalReplyText(text, sanitizeAssistantReply(draft, actions, runnable.length > 0 ? 'auto' : 'confirm'));
}

async function runInOrder(turn: Turn, actions: readonly PendingAction[], messageId: string): Promise<ActionOutcome[]> {
  const outcomes: ActionOutcome[] = [];
  // Each action is awaited before the next begins, so a later one finds the changes of an earlier
  // one. Actions that aren't data actions run too but leave no outcome.
  for (const action of actions) {
    const outcome = await runAction(turn, action, messageId);
    if (isDataAction(action)) outcomes.push(outcome);
  }
  return outcomes;
}

/** The model reads them in the history of later turns. */
async function keepOutcomes({ session, thread }: Turn, outcomes: readonly ActionOutcome[], messageId: string) {
  if (outcomes.length === 0) return;
  // The temporary card id is replaced by a fresh one here, since these rows are to be stored. A
  // failed action is kept as well, with its error.
  const rows = outcomes.map(
    ({ action, ok, error }): PendingAction => ({
      ...(action as PendingAction),
      id: newUuid(),
      status: ok ? 'done' : 'failed',
      result: { ...action.result, ok, error: error ?? null },
    }),
  );
  // Offline, storing isn't even tried, and the rows count as not stored.
  const isStored = !isBrowserOffline() && (await storeActions(thread, messageId, rows));
  // Rows are added after the proposals that the message already holds. Once set, unsent stays set,
  // even if the rows themselves were stored.
  thread.patch(messageId, ({ proposed_actions, unsent }) => ({
    proposed_actions: [...(proposed_actions ?? []), ...rows],
    unsent: unsent || !isStored,
  }));
  if (!isStored && !isBrowserOffline()) {
    session.setError(
      tx('Изменение выполнено, но история действий не сохранилась. Перед повтором проверьте результат.'),
    );
  }
}
