import { addText, type Passage, replacePassage } from '../text/editText.ts';
import { normalizeText } from '../text/normalizeText.ts';

interface TaskTexts {
  /** As people read it. */
  description: string;
  checklist: readonly Step[];
}

interface Step {
  id?: string;
  text: string;
  done?: boolean;
}

/** What somebody wants to add to the texts of a task, to tick and to replace. */
export interface TaskTextEdit {
  description?: string;
  checklist?: readonly Step[];
  replace?: readonly Passage[];
}

/** The same edit as an action holds it: without its mark a text or a list stands in the place of the old one. */
export interface MarkedTextEdit extends TaskTextEdit {
  _adds_text?: boolean;
  _adds_steps?: boolean;
}

export function taskTextsAfter({ description, checklist }: TaskTexts, edit: MarkedTextEdit) {
  const keepsText = edit._adds_text || edit.description === undefined || edit.description === null;
  const keepsSteps = edit._adds_steps || !edit.checklist;
  return editTaskTexts({ description: keepsText ? description : '', checklist: keepsSteps ? checklist : [] }, edit);
}

/** A passage stands in the description or in one of the steps; those that stand nowhere, or twice, are `missing`. */
export function editTaskTexts(task: TaskTexts, edit: TaskTextEdit): TaskTexts & { missing: string[] } {
  let { description, checklist } = task;
  const missing: string[] = [];
  for (const passage of edit.replace ?? []) {
    const whole = checklist.find(({ text }) => normalizeText(text) === normalizeText(passage.old));
    const inText = whole ? null : replacePassage(description, passage);
    const inSteps = checklist.map((step) => (whole && step !== whole ? null : replacePassage(step.text, passage)));
    const hits = [inText, ...inSteps].filter((replaced) => replaced !== null).length;
    if (hits !== 1) missing.push(passage.old);
    else {
      description = inText ?? description;
      checklist = checklist
        .map((step, at) => ({ ...step, text: inSteps[at] ?? step.text }))
        .filter(({ text }) => text.trim());
    }
  }
  return {
    description: edit.description ? addText(description, edit.description) : description,
    checklist: withSteps(checklist, edit.checklist ?? []),
    missing,
  };
}

/** A step that is there only changes its mark; the others come last. */
function withSteps(present: readonly Step[], told: readonly Step[]): readonly Step[] {
  const find = (steps: readonly Step[], text: string) =>
    steps.find((step) => normalizeText(step.text) === normalizeText(text));
  const marked = present.map((step) => ({ ...step, done: find(told, step.text)?.done ?? step.done }));
  return [...marked, ...told.filter(({ text }) => !find(present, text))];
}
