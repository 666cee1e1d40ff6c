/*
 * Lets a test talk to the local parser over several messages. The returned function reads a text
 * against the history so far, then adds that text and a made-up assistant reply, so the order of
 * calls matters and each `converse` has its own history.
 */
import { needsConfirmation } from '../actions/confirmation.ts';
import type { HistoryEntry } from '../orchestrator/requestTypes.ts';
import { WITHOUT_MODEL } from '../orchestrator/withoutModel.ts';
import { readInConversation } from '../parser/conversation.ts';
import type { IntentContext, IntentResult } from '../parser/intentTypes.ts';
import { parseLocalIntent } from '../parser/parseLocalIntent.ts';

/** A conversation without a language model: gives what each message comes to after those before it. */
export function converse(known: IntentContext): (text: string) => IntentResult | null {
  const history: HistoryEntry[] = [];
  return (text) => {
    const read = (order: string, before: object) => parseLocalIntent(order, { ...known, ...before });
    // Read before the push below, so the history holds only earlier messages.
    const result = readInConversation(text, history, read, known);
    const results = result?.actions.map((action) => ({ status: needsConfirmation(action) ? 'pending' : 'done' })) ?? [];
    // Nothing is carried out: the statuses are derived from whether an action needs confirmation.
    const reply = results.length > 0 ? `Готово.\nРезультаты действий: ${JSON.stringify(results)}` : result?.say;
    history.push({ role: 'user', content: text }, { role: 'assistant', content: reply ?? WITHOUT_MODEL.chat });
    return result;
  };
}
