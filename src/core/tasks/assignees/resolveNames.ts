import { type AssigneeCandidate, isNameOf, nameMatchKey, workAreaKey } from './assigneeMatching.ts';

export interface ResolvedNames {
  ids: string[];
  /** The question whom the text means; nobody is chosen then. */
  ask?: string;
}

/** The people that a text names: «Ивану и Петрову», or everybody of a work area. Nobody is guessed. */
export function resolveAssigneeNames(
  text: string | null | undefined,
  candidates: readonly AssigneeCandidate[],
): ResolvedNames {
  const ids = new Set<string>();
  const parts = (text ?? '').split(/[,;/]|\s+(?:и|&)\s+/i).map((part) => part.trim());
  for (const part of parts.filter(Boolean)) {
    const area = workAreaKey(part);
    const inArea = candidates.filter(({ uchastok }) => uchastok && workAreaKey(uchastok) === area);
    const matches = inArea.length > 0 ? inArea : findByName(part, candidates);
    if (matches.length === 0) return { ids: [], ask: `Не нашла «${part}» среди участников. Кого назначить?` };
    if (inArea.length === 0 && matches.length > 1) {
      return { ids: [], ask: `Уточните, кого назначить: ${matches.map(({ label }) => label).join(', ')}.` };
    }
    for (const { id } of matches) ids.add(id);
  }
  return { ids: [...ids] };
}

const GIVES_TASK = ['CREATE_TASK_DRAFT', 'UPDATE_TASK_DRAFT', 'UPDATE_TASK_ASSIGNEES'];

/** The question that a proposed task, or a change of one, raises about whom it is for. */
export function findAssigneeQuestion(
  actions: readonly { type: string; payload?: Record<string, unknown> | null }[],
  candidates: readonly AssigneeCandidate[],
): string | null {
  for (const { type, payload } of actions) {
    const names = GIVES_TASK.includes(type) ? (payload?.assignee_names ?? payload?.assignee_name) : null;
    const question = typeof names === 'string' ? resolveAssigneeNames(names, candidates).ask : undefined;
    if (question) return question;
  }
  return null;
}

function findByName(text: string, candidates: readonly AssigneeCandidate[]): AssigneeCandidate[] {
  const named = (fits: (name: string) => boolean) =>
    candidates.filter(({ label, name }) => fits(label) || (name !== undefined && fits(name)));
  const whole = named((name) => nameMatchKey(name) === nameMatchKey(text));
  if (whole.length > 0) return whole;
  return named((name) => isNameOf(text, name));
}
