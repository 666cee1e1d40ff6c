import type { HistoryEntry } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { UUID_PATTERN } from '../../../src/core/records/ids.ts';
import { trimText } from '../../../src/core/text/normalizeText.ts';
import type { ModelMessage } from './askModel.ts';
import type { RecordNumbers } from './recordNumbers.ts';

/** Written by the application behind a reply: what became of its actions. */
const RESULTS = /\n?Результаты действий: (\[.*)$/s;

interface DoneAction {
  type: string;
  status?: string;
  payload?: Record<string, unknown>;
  result?: Record<string, unknown> | null;
}

/** Earlier messages in the protocol's own form, so that the model sees how it called its tools and what came of it. */
export function historyMessages(history: readonly HistoryEntry[], numbers: RecordNumbers): ModelMessage[][] {
  return history.map(({ role, content }, place) => {
    const [, written] = (role === 'assistant' && content.match(RESULTS)) || [];
    const actions = written ? parseActions(written) : null;
    // A long list of results arrives cut off.
    if (!actions) return [{ role: role === 'assistant' ? 'assistant' : 'user', content }];
    return callMessages(
      content.replace(RESULTS, ''),
      actions.map(({ type, payload }) => ({ type, given: withNumbers(payload ?? {}, numbers) })),
      actions.map(outcomeOf),
      place,
    );
  });
}

/** What earlier replies have done, or still offer. */
export const doneActions = (history: readonly HistoryEntry[]): { type: string; payload: Record<string, unknown> }[] =>
  history
    .flatMap(({ role, content }) => parseActions((role === 'assistant' && content.match(RESULTS)?.[1]) || '[]') ?? [])
    .filter(({ status }) => status !== 'failed' && status !== 'rejected')
    .map(({ type, payload = {} }) => ({ type, payload }));

/** What was done beside the question that the next message answers. */
export function doneWhileAsking(history: readonly HistoryEntry[]): ReturnType<typeof doneActions> {
  const replies = history.slice(history.findLastIndex(({ role }) => role === 'user') + 1);
  return replies.some(({ content }) => content.replace(RESULTS, '').includes('?')) ? doneActions(replies) : [];
}

function parseActions(written: string): DoneAction[] | null {
  try {
    return JSON.parse(written);
  } catch {
    return null;
  }
}

/** A reply that called tools, with one answer to each call. The ids are of the only form that every service takes. */
export function callMessages(
  text: string,
  calls: readonly { type: string; given: unknown }[],
  answers: readonly string[],
  turn: number,
): ModelMessage[] {
  const idOf = (place: number) => `call${String(turn % 1000).padStart(3, '0')}${String(place % 100).padStart(2, '0')}`;
  const tool_calls = calls.map(({ type, given }, place) => ({
    id: idOf(place),
    type: 'function' as const,
    function: { name: type, arguments: JSON.stringify(given ?? {}) },
  }));
  return [
    { role: 'assistant', content: text, tool_calls },
    ...answers.map((content, place) => ({ role: 'tool' as const, tool_call_id: idOf(place), content })),
  ];
}

const OUTCOMES: Record<string, string> = {
  done: 'Выполнено.',
  confirmed: 'Выполняется.',
  pending: 'Ждёт согласия человека.',
  rejected: 'Человек отказался.',
  failed: 'Не выполнено.',
};

function outcomeOf({ status = 'pending', result }: DoneAction): string {
  const told = trimText(result?.summary ?? result?.error ?? result?.message);
  return [OUTCOMES[status] ?? status, told].filter(Boolean).join(' ');
}

/** Ids that stand in no list would only be copied. The names beside them say the same. */
function withNumbers(payload: Record<string, unknown>, numbers: RecordNumbers): Record<string, unknown> {
  const numbered = JSON.parse(JSON.stringify(payload), (_key, value) => {
    if (typeof value !== 'string' || !UUID_PATTERN.test(value)) return value;
    return numbers.known(value);
  });
  return numbered;
}
