import { runWorkspaceQuery } from '../../../src/assistant/engine/actions/runQuery.ts';
import { readWorkspaceQuery } from '../../../src/assistant/engine/actions/workspaceQuery.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { readPeople } from './records.ts';
import type { Conversation } from './reply.ts';

export const isQuery = ({ type }: ProposedAction): boolean => type === 'QUERY_WORKSPACE';

/** A long list tells the model nothing more. */
const LONGEST = 4000;

/**
 * What the records say to the questions of the model, so that it can draw a conclusion; null when it has asked for
 * anything else, and when it would read other amounts than the person: only the device knows the rates of currencies.
 */
export async function answersToQuestions(
  conversation: Conversation,
  actions: readonly ProposedAction[],
  calls: number,
): Promise<string[] | null> {
  const { caller, access } = conversation;
  if (actions.length === 0 || actions.length !== calls || !actions.every(isQuery)) return null;
  if (access.workspace.currency !== 'RUB') return null;
  const place = {
    backend: caller.backend,
    workspaceId: access.workspace.id,
    readPeople: async () => (await readPeople(conversation)).map(({ id, full_name }) => ({ id, label: full_name })),
  };
  return Promise.all(
    actions.map(({ payload }) =>
      runWorkspaceQuery(readWorkspaceQuery(payload), place).then(
        ({ summary }) => summary.slice(0, LONGEST),
        (refusal: Error) => refusal.message,
      ),
    ),
  );
}
