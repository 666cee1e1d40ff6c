import type { AssigneeCandidate } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { findAssigneeDoubt, resolveAssigneeNames } from '../../../../core/tasks/assignees/resolveNames.ts';
import { capitalize, insideSentence } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { oneOf } from '../answers.ts';
import { answerOrAsk, ask, type IntentContext, type IntentResult, type SaidBefore } from '../intentTypes.ts';

const NOBODY = russian`^(?:никого|никому|некому|без исполнителя|пока никого)[.!]?$`;

/** A task goes to somebody who can get it. A name that means none of the members, or several, is asked about. */
export function withAssignee(
  result: IntentResult,
  context: Pick<IntentContext, 'assignees'> & SaidBefore,
): IntentResult {
  const { assignees } = context;
  const doubt = assignees && findAssigneeDoubt(result.actions, assignees);
  if (!assignees || !doubt?.ask) return result;
  // No order gives or changes more than one task.
  const [{ type, payload }] = result.actions;
  const given = (changes: ActionPayload): IntentResult => ({
    ...result,
    actions: [{ ...result.actions[0], payload: { ...payload, ...changes } }],
  });
  if (assignees.length === 0) {
    if (type !== 'CREATE_TASK_DRAFT') return ask('Назначать некого: это личное пространство.');
    // Nobody else gets a task here: «создай задачу Марине: …» is a reminder of her.
    const title = capitalize(`${payload.assignee_name}: ${insideSentence(String(payload.title))}`);
    return given({ title, assignee_name: null });
  }
  const name = answerOrAsk(doubt.ask, readName(assignees, doubt.choices), context);
  const field = 'assignee_names' in payload ? 'assignee_names' : 'assignee_name';
  // «Олегу и Софье»: only Олег is not known.
  const isKnown = (part: string) => !resolveAssigneeNames(part, assignees).ask;
  const known = String(payload[field]).split(', ').filter(isKnown);
  const { ids } = resolveAssigneeNames([...known, name].join(', '), assignees);
  return given({ [field]: fullNames(ids, assignees) || null });
}

const fullNames = (ids: readonly string[], assignees: readonly AssigneeCandidate[]): string =>
  assignees
    .filter(({ id }) => ids.includes(id))
    .map(({ label, name }) => name ?? label)
    .join(', ');

const readName =
  (assignees: readonly AssigneeCandidate[], choices: readonly AssigneeCandidate[] = []) =>
  (words: string, isExact: boolean): string | null => {
    if (says(words, NOBODY)) return '';
    const chosen = oneOf(choices, ({ label, name }) => (name ? [name, label] : [label]))(words, isExact);
    const ids = chosen ? [chosen.id] : resolveAssigneeNames(words, assignees).ids;
    return fullNames(ids, assignees) || null;
  };
