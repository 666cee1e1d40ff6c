import { PROPOSED_ACTIONS_MAX } from '../../../src/assistant/engine/actions/actionTypes.ts';
import { readAttachedLists } from '../../../src/assistant/engine/actions/attachedLists.ts';
import { needsConfirmation } from '../../../src/assistant/engine/actions/confirmation.ts';
import { stepsOf } from '../../../src/assistant/engine/actions/steps.ts';
import { saysAll } from '../../../src/assistant/engine/orchestrator/heard.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { stripPersonaAddress } from '../../../src/assistant/engine/personaAddress.ts';
import { trimText } from '../../../src/core/text/normalizeText.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import { answerOf } from '../_shared/backend.ts';
import { attachedLists } from './attachedList.ts';
import { CARD_REPLACED } from './correctedCards.ts';
import { type Conversation, type Reply, say } from './reply.ts';

/** As the page is told to say it, and in the words that come to mind. */
const GOES_ON = russian`^(?:(?:ну|да|и|а|ок|хорошо|давай(?:те)?|запиши|записывай|сделай|делай|готовь|подготовь)[, ]{1,3}){0,3}(?:дальше|далее|продолж(?:ай(?:те)?|и|им)|(?:все )?остальн(?:ое|ые)|следующие|next|continue|go on|the rest)(?: пожалуйста)?[.!…]{0,3}$`;
const goesOn = (said: string): boolean => says(stripPersonaAddress(said), GOES_ON);

/** What earlier answers had no room for, in its order. */
export async function readWaiting({ caller, access }: Conversation): Promise<(ProposedAction & { id: string })[]> {
  const rows = await answerOf(
    caller.backend
      .from('pending_actions')
      .select('id,type,payload,shown_first,confidence,message')
      .match({ user_id: caller.user.id, status: 'pending', 'result->>target_workspace_id': access.workspace.id })
      .is('message_id', null)
      .order('created_at')
      .order('id'),
  );
  return rows ?? [];
}

/**
 * The next of it, once the person says «дальше»: no language model has to remember it. Null for any other message; when
 * nothing waits, a model may know what is meant.
 */
export async function nextActions(conversation: Conversation, hasModel: boolean): Promise<Reply | null> {
  const { asked } = conversation;
  if (asked.purpose !== 'chat' || !goesOn(asked.text)) return null;
  const waiting = await readWaiting(conversation);
  // What has been said since its order may call some of it off: «мыло не записывай».
  const ordered = asked.history.findLastIndex(
    ({ role, content }) => role === 'user' && content === waiting[0]?.message,
  );
  const isOpen = asked.history.slice(ordered + 1).some(({ role, content }) => role === 'user' && !goesOn(content));
  const actions = waiting
    .map((action) => (isOpen ? { ...action, shown_first: true } : action))
    .map((action) => ({ ...action, requires_human_confirmation: needsConfirmation(action) }));
  if (actions.length > 0) return inPortion('', actions, 'следующие');
  return hasModel ? null : say('Больше ничего не ждёт.');
}

/** An answer with as many actions as one may bring; the others are stored beside it. */
export function firstActions(conversation: Conversation, reply: Reply): Reply {
  if (reply.actions.length <= PROPOSED_ACTIONS_MAX) return reply;
  const first = reply.actions.slice(0, PROPOSED_ACTIONS_MAX);
  // The page makes the new goods of an attached list at once.
  const { items } = readAttachedLists(first, attachedLists(conversation));
  const isListed = (name: string) =>
    items.some(({ payload }) => saysAll(trimText(payload.name), name) || saysAll(name, trimText(payload.name)));
  const others = reply.actions
    .slice(PROPOSED_ACTIONS_MAX)
    .filter(
      (action) =>
        !stepsOf(action).some(({ type, payload }) => type === 'CREATE_ASSET_DRAFT' && isListed(trimText(payload.name))),
    );
  // «Учла все шесть»: not yet.
  const replaced = reply.text.endsWith(CARD_REPLACED) ? CARD_REPLACED : '';
  const said = reply.text.includes('?') ? reply.text : replaced;
  return { ...inPortion(said, [...first, ...others], 'первые'), waiting: others };
}

function inPortion(said: string, actions: readonly ProposedAction[], which: string): Reply {
  const shown = actions.slice(0, PROPOSED_ACTIONS_MAX);
  const waits = actions.length - shown.length;
  const rest =
    waits > 0 &&
    `Это ${which} ${shown.length} действия из ${actions.length}. Напишите «дальше», и я подготовлю остальные.`;
  return { text: [said, rest].filter(Boolean).join('\n\n'), actions: shown, waits };
}
