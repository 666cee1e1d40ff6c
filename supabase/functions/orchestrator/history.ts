import { createHash } from 'node:crypto';
import { executingActionsText } from '../../../src/assistant/engine/actions/progressText.ts';
import { stepsOf } from '../../../src/assistant/engine/actions/steps.ts';
import type { RecordKind } from '../../../src/assistant/engine/actions/table/actionSpec.ts';
import type { HistoryEntry } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { removeFailureLine, splitMessageCards } from '../../../src/core/records/cardText.ts';
import { UUID_PATTERN } from '../../../src/core/records/ids.ts';
import { trimText } from '../../../src/core/text/normalizeText.ts';
import type { ModelMessage } from './askModel.ts';
import { HISTORY_LIMIT } from './readRequest.ts';
import type { RecordNumbers } from './recordNumbers.ts';

/** Written by the application behind a reply: what became of its actions. */
const RESULTS = /\n?Результаты действий: (\[.*)$/s;

interface DoneAction {
  id?: string;
  /** The place of its message in the history. */
  reply?: number;
  type: string;
  status?: string;
  payload?: Record<string, unknown>;
  result?: Record<string, unknown> | null;
}

/**
 * A long conversation without its oldest messages. Clients send the last ones, so it would begin with another message
 * each time, and services would read all of it anew: this way the same one stays the first for some turns.
 */
export function withSteadyStart(history: readonly HistoryEntry[]): readonly HistoryEntry[] {
  if (history.length < HISTORY_LIMIT) return history;
  const marks = history.slice(0, HISTORY_LIMIT / 2).map(({ content }) => fingerprint(content));
  return history.slice(marks.indexOf(marks.toSorted()[0]));
}

const fingerprint = (text: string): string => createHash('sha1').update(text).digest('hex');

/**
 * Earlier messages in the protocol's own form, so that the model sees how it called its tools and what came of it.
 * Numbered before all lists, the records in them keep their numbers while the conversation goes on: services keep what
 * stays the same.
 */
export function historyMessages(
  history: readonly HistoryEntry[],
  numbers: RecordNumbers,
  kinds: ReadonlyMap<string, RecordKind>,
): ModelMessage[][] {
  const withNumbers = (payload: object) =>
    JSON.parse(JSON.stringify(payload), (key, value) => {
      // The application's own marks and blanks: the model would learn to write them.
      if (value === '' || key.startsWith('_')) return undefined;
      if (typeof value !== 'string' || !UUID_PATTERN.test(value)) return value;
      const kind = kinds.get(value);
      // Ids that mean nothing here would only be copied. The names beside them say the same.
      return kind && numbers.numberOf(kind, value);
    });
  return history.flatMap(({ role, content }, place) => {
    if (role !== 'assistant') return [[{ role: 'user', content }]];
    const text = content.replace(RESULTS, '').replace(OPEN_LINKS, '');
    const actions = parseActions(content.match(RESULTS)?.[1] ?? '');
    // A long list of results arrives cut off: what was said must do.
    if (!actions) return text ? [[{ role, content: text }]] : [];
    const next = history[place + 1]?.content ?? '';
    const answer = callMessages(
      ownWords(text, actions),
      actions.map(({ type, payload }) => ({ type, given: withNumbers(payload ?? {}) })),
      actions.map((action) => outcomeOf(action, next)),
      place,
    );
    return [answer];
  });
}

/** Links that open the records of the cards. */
const OPEN_LINKS = /\n?\[\[open:[^\][\n]*\]\]/g;

/** What the application shows while it works, and its cards, say the same as the calls. */
function ownWords(text: string, actions: readonly DoneAction[]): string {
  const said = removeFailureLine(splitMessageCards(text).say).trim();
  return said === executingActionsText(actions) ? '' : said;
}

/** What the assistant has said, without its cards and what became of them. */
export const wordsOfReply = (content: string): string =>
  splitMessageCards(content.replace(RESULTS, '').replace(OPEN_LINKS, '')).say;

const actionsOf = (history: readonly HistoryEntry[]): DoneAction[] =>
  history.flatMap(({ role, content }, reply) =>
    (parseActions((role === 'assistant' && content.match(RESULTS)?.[1]) || '[]') ?? []).map((action) => ({
      ...action,
      reply,
    })),
  );

export interface OfferedAction extends Pick<DoneAction, 'id' | 'reply' | 'type'> {
  payload: Record<string, unknown>;
  /** It was confirmed, and could not be carried out as it stands. */
  hasFailed: boolean;
}

const withPayload = ({ id, reply, type, payload = {}, result }: DoneAction): OfferedAction => ({
  ...{ id, reply, type, payload },
  hasFailed: Boolean(result?.error),
});

/** What earlier replies have done, or still offer. */
export const doneActions = (history: readonly HistoryEntry[]): OfferedAction[] =>
  actionsOf(history)
    .filter(({ status }) => status !== 'failed' && status !== 'rejected')
    .map(withPayload);

/** All that was ordered, whatever became of it. */
export const orderedBefore = (history: readonly HistoryEntry[]): OfferedAction[] => actionsOf(history).map(withPayload);

/** The cards on which nobody has decided yet. */
export const waitingCards = (history: readonly HistoryEntry[]): OfferedAction[] =>
  actionsOf(history)
    .filter(({ status = 'pending' }) => status === 'pending')
    .map(withPayload);

/** Each step on its own, as the model has called it. */
function parseActions(written: string): DoneAction[] | null {
  try {
    const actions: DoneAction[] = JSON.parse(written);
    return actions.flatMap((action) => stepsOf({ ...action, payload: action.payload ?? {} }));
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

/** The result, unless the next message tells it. */
function outcomeOf({ status = 'pending', result }: DoneAction, next: string): string {
  const told = trimText(result?.summary ?? result?.error ?? result?.message);
  return [OUTCOMES[status] ?? status, !next.includes(told) && told].filter(Boolean).join(' ');
}
