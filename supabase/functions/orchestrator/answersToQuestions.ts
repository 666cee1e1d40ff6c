import { runWorkspaceQuery } from '../../../src/assistant/engine/actions/runQuery.ts';
import { readWorkspaceQuery } from '../../../src/assistant/engine/actions/workspaceQuery.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import type { Books } from '../../../src/core/money/bookCurrency.ts';
import { parseBookCurrency } from '../../../src/core/money/currencies.ts';
import { readPeople } from './records.ts';
import type { Conversation } from './reply.ts';

export const isQuery = ({ type }: ProposedAction): boolean => type === 'QUERY_WORKSPACE';

/** How the user reads money; null when only the device knows it. */
export function booksOfRequest({ access, asked }: Conversation): Books | null {
  const currency = parseBookCurrency(access.workspace.currency);
  const rate = currency === 'RUB' ? 1 : asked.bookRate;
  return rate ? { currency, rate } : null;
}

/** A long list tells the model nothing more. */
const LONGEST = 4000;

/**
 * What the records say to the questions of the model, so that it can draw a conclusion; null when it has asked for
 * anything else, and when it would read other amounts than the user.
 */
export async function answersToQuestions(
  conversation: Conversation,
  actions: readonly ProposedAction[],
  calls: number,
): Promise<string[] | null> {
  const { caller, access } = conversation;
  const books = booksOfRequest(conversation);
  if (actions.length === 0 || actions.length < calls || !actions.every(isQuery)) return null;
  if (!books) return null;
  const place = {
    backend: caller.backend,
    workspaceId: access.workspace.id,
    books,
    isForModel: true as const,
    timeZone: conversation.asked.timeZone,
    readPeople: async () => (await readPeople(conversation)).map(({ id, full_name }) => ({ id, label: full_name })),
  };
  const answers = await Promise.all(
    actions.map(({ payload }) =>
      runWorkspaceQuery(readWorkspaceQuery(payload), place).then(
        ({ summary }) => summary.slice(0, LONGEST),
        (refusal: Error) => refusal.message,
      ),
    ),
  );
  // One call may have asked for two things.
  return [...answers.slice(0, calls - 1), answers.slice(calls - 1).join('\n\n')];
}
