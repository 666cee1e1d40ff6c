/*
 * Resolves free text about assignees to member ids, or to a question when a part is unknown or
 * ambiguous. Each part is tried as a work area first and as a name after that. The same resolver
 * checks proposed task actions, where the first doubt found is the one reported.
 */
import { type AssigneeCandidate, nameMatchKey, peopleCalled, workAreaKey } from './assigneeMatching.ts';

export interface ResolvedNames {
  ids: string[];
  /** The question whom the text means; nobody is chosen then. */
  ask?: string;
  /** Those whom the question names. */
  choices?: readonly AssigneeCandidate[];
}

/** The people that a text names: «Ивану и Петрову», or everybody of a work area. Nobody is guessed. */
export function resolveAssigneeNames(
  text: string | null | undefined,
  candidates: readonly AssigneeCandidate[],
): ResolvedNames {
  const ids = new Set<string>();
  // «и» separates only with spaces around it, so the letter inside a name does not split it.
  const parts = (text ?? '').split(/[,;/]|\s+(?:и|&)\s+/i).map((part) => part.trim());
  for (const part of parts.filter(Boolean)) {
    const area = workAreaKey(part);
    const inArea = candidates.filter(({ uchastok }) => uchastok && workAreaKey(uchastok) === area);
    const matches = inArea.length > 0 ? inArea : findByName(part, candidates);
    if (matches.length === 0) return { ids: [], ask: `Не нашла «${part}» среди участников. Кого назначить?` };
    // Several people in one area are all meant; several who fit one name are a doubt.
    if (inArea.length === 0 && matches.length > 1) {
      const choices = matches.toSorted((one, other) => one.label.localeCompare(other.label, 'ru'));
      const labels = choices.map(({ label }) => label).join(', ');
      // A label may end in an initial with its full stop, which is cut so that the sentence does
      // not end in two.
      return { ids: [], ask: `Уточните, кого назначить: ${labels.replace(/\.$/, '')}.`, choices };
    }
    for (const { id } of matches) ids.add(id);
  }
  return { ids: [...ids] };
}

const GIVES_TASK = ['CREATE_TASK_DRAFT', 'UPDATE_TASK_DRAFT', 'UPDATE_TASK_ASSIGNEES'];

type GivenTask = { type: string; payload?: Record<string, unknown> | null };

/** What is unclear about whom a proposed task, or a change of one, is for. */
export function findAssigneeDoubt(
  actions: readonly GivenTask[],
  candidates: readonly AssigneeCandidate[],
): ResolvedNames | null {
  for (const { type, payload } of actions) {
    // `assignee_name` is used only when `assignee_names` is null or missing. A value that is not a
    // string raises no doubt.
    const names = GIVES_TASK.includes(type) ? (payload?.assignee_names ?? payload?.assignee_name) : null;
    const resolved = typeof names === 'string' ? resolveAssigneeNames(names, candidates) : null;
    if (resolved?.ask) return resolved;
  }
  return null;
}

export const findAssigneeQuestion = (
  actions: readonly GivenTask[],
  candidates: readonly AssigneeCandidate[],
): string | null => findAssigneeDoubt(actions, candidates)?.ask ?? null;

function findByName(text: string, candidates: readonly AssigneeCandidate[]): AssigneeCandidate[] {
  const wanted = nameMatchKey(text);
  // A match on the whole name or label settles it before the search by single words, which could
  // also find others.
  const whole = candidates.filter(({ label, name }) =>
    [label, name].some((one) => one && nameMatchKey(one) === wanted),
  );
  return whole.length > 0 ? whole : peopleCalled(text, candidates, ({ label, name }) => `${name ?? ''} ${label}`);
}
