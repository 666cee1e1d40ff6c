/*
 * Turns a chat message that lists items into one proposed batch action that carries their
 * descriptions. The ids in the message are the yardstick: the model's answer is reduced to id and
 * description pairs and compared with them. A mismatch leads to one more request, whose answer
 * replaces the first and goes out without another comparison.
 */
import { needsConfirmation } from '../../../src/assistant/engine/actions/confirmation.ts';
import { NO_ACCESS_MESSAGE } from '../../../src/assistant/engine/actions/gate.ts';
import { modelTools } from '../../../src/assistant/engine/orchestrator/modelTools.ts';
import { trimText } from '../../../src/core/text/normalizeText.ts';
import type { ModelService } from '../_shared/modelServices.ts';
import { askModel, type ModelAnswer, type ModelMessage } from './askModel.ts';
import { type Conversation, type Reply, say } from './reply.ts';

const TYPE = 'UPDATE_ASSETS_BATCH';
const TIME_LIMIT = 95_000;
const LISTED_ITEM = /^- ([0-9a-f-]{36}): /gim;

const INSTRUCTIONS = `Ты пишешь описания складских позиций. Ответь одним вызовом ${TYPE}, в items по одной записи {id, description} на каждую позицию списка.`;

/** One step of the job that describes items: exactly the items that the message lists, or the client drops them all. */
export async function describeItems(service: ModelService, { asked, access }: Conversation): Promise<Reply> {
  const tools = modelTools(access.gate).filter((tool) => tool.function.name === TYPE);
  if (tools.length === 0) return say(NO_ACCESS_MESSAGE);
  const wanted = [...asked.message.matchAll(LISTED_ITEM)].map(([, id]) => id);
  // Both requests share this one signal, so the limit covers them together and the second gets
  // only the time that the first has left.
  const signal = AbortSignal.timeout(TIME_LIMIT);
  const messages: ModelMessage[] = [
    { role: 'system', content: INSTRUCTIONS },
    { role: 'user', content: asked.message },
  ];
  let items = readItems(await askModel(service, messages, tools, signal));
  // An empty list passes with an empty answer, which costs no second request and ends in no
  // action.
  if (!areComplete(items, wanted)) {
    const again = `Нужны ровно эти id, каждый один раз, с непустым описанием: ${wanted.join(', ')}.`;
    const answer = { role: 'assistant', content: JSON.stringify(items) } as const;
    items = readItems(await askModel(service, [...messages, answer, { role: 'user', content: again }], tools, signal));
  }
  const action = { type: TYPE, payload: { items }, confidence: 'HIGH' } as const;
  const proposal = { ...action, requires_human_confirmation: needsConfirmation(action) };
  return { text: 'Описываю пакет.', actions: items.length > 0 ? [proposal] : [] };
}

interface Description {
  id: string;
  description: string;
}

function readItems({ calls }: ModelAnswer): Description[] {
  // A missing call, null arguments and items that are no array all come out as an empty list
  // instead of throwing.
  const payload = calls.find(({ type }) => type === TYPE)?.given as { items?: unknown } | null | undefined;
  const items = Array.isArray(payload?.items) ? payload.items : [];
  return items.map((item) => ({ id: trimText(item?.id), description: trimText(item?.description) }));
}

function areComplete(items: readonly Description[], wanted: readonly string[]): boolean {
  const described = new Set(items.filter(({ description }) => description).map(({ id }) => id));
  // With distinct ids the equal length rules out strangers and repeats: for A and B, the answer A,
  // B, B fails by its length and A, A by the missing B.
  return items.length === wanted.length && wanted.every((id) => described.has(id));
}
