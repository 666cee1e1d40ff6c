import { createHash } from 'node:crypto';
import { executingActionsText } from '../../../src/assistant/engine/actions/progressText.ts';
import type { RecordKind } from '../../../src/assistant/engine/actions/table/actionSpec.ts';
import type { HistoryEntry } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { USE_THE_CARD } from '../../../src/assistant/engine/parser/conversation.ts';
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

const actionsOf = (history: readonly HistoryEntry[]): DoneAction[] =>
  history.flatMap(
    ({ role, content }) => parseActions((role === 'assistant' && content.match(RESULTS)?.[1]) || '[]') ?? [],
  );

export type OfferedAction = Pick<DoneAction, 'id'> & Required<Pick<DoneAction, 'type' | 'payload'>>;

const withPayload = ({ id, type, payload = {} }: DoneAction): OfferedAction => ({ id, type, payload });

/** What earlier replies have done, or still offer. */
export const doneActions = (history: readonly HistoryEntry[]): OfferedAction[] =>
  actionsOf(history)
    .filter(({ status }) => status !== 'failed' && status !== 'rejected')
    .map(withPayload);

function lastReplies(history: readonly HistoryEntry[]): readonly HistoryEntry[] {
  const asked = history.findLastIndex(({ role }) => role === 'user');
  const replies = history.slice(asked + 1);
  // «Да» changes nothing about the cards that wait, and «нет, 3» only one of them.
  const isAboutCards =
    replies.some(({ content }) => content.trim() === USE_THE_CARD) ||
    actionsOf(replies).some(({ payload }) => payload?._replaces);
  return asked > 0 && isAboutCards ? [...lastReplies(history.slice(0, asked)), ...replies] : replies;
}

/** What the last reply offers and nobody has decided yet. */
export const stillOffered = (history: readonly HistoryEntry[]): OfferedAction[] =>
  actionsOf(lastReplies(history))
    .filter(({ status = 'pending' }) => status === 'pending')
    .map(withPayload);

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

/** The result, unless the next message tells it. */
function outcomeOf({ status = 'pending', result }: DoneAction, next: string): string {
  const told = trimText(result?.summary ?? result?.error ?? result?.message);
  return [OUTCOMES[status] ?? status, !next.includes(told) && told].filter(Boolean).join(' ');
}
