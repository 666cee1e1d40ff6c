import type { AssigneeCandidate } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { findAssigneeDoubt, resolveAssigneeNames } from '../../../../core/tasks/assignees/resolveNames.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { oneOf } from '../answers.ts';
import { answerOrAsk, type IntentContext, type IntentResult, isReply, type SaidBefore } from '../intentTypes.ts';

const NOBODY = russian`^(?:никого|никому|некому|без исполнителя|пока никого)[.!]?$`;

/** A task goes to somebody who can get it. A name that means none of the members, or several, is asked about. */
export function withAssignee(
  result: IntentResult,
  context: Pick<IntentContext, 'assignees'> & SaidBefore,
): IntentResult {
  const { assignees } = context;
  if (!assignees) return result;
  const doubt = findAssigneeDoubt(result.actions, assignees);
  if (!doubt?.ask) return result;
  const name = answerOrAsk(doubt.ask, readName(assignees, doubt.choices), context);
  if (isReply(name)) return name;
  const actions = result.actions.map((action) => {
    if (!findAssigneeDoubt([action], assignees)) return action;
    const field = 'assignee_names' in action.payload ? 'assignee_names' : 'assignee_name';
    // «Олегу и Софье»: only Олег is not known.
    const known = String(action.payload[field])
      .split(', ')
      .filter((part) => !resolveAssigneeNames(part, assignees).ask);
    const { ids } = resolveAssigneeNames([...known, name].join(', '), assignees);
    return { ...action, payload: { ...action.payload, [field]: fullNames(ids, assignees) || null } };
  });
  return { ...result, actions };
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
    const ids = chosen ? [chosen.id] : resolveAssigneeNames(words.replace(/[.!]+$/, ''), assignees).ids;
    return fullNames(ids, assignees) || null;
  };
