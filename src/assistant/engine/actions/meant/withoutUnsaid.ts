import { isNameOf } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { TASK_PRIORITIES } from '../../../../core/tasks/taskVocabulary.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { saysCode } from '../../orchestrator/codeWords.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { DAY_PHRASE } from '../../parser/russianDay.ts';
import { TIME_PHRASE } from '../../parser/russianTime.ts';
import { speaksOfSelf } from './assigneesAsSaid.ts';

interface Heard {
  text: string;
  /** All that was said in the last messages, by whomever. */
  heard: string;
  /** The names of all who work here. */
  people: readonly string[];
  speaker: string;
}

/** A day, an hour, or words that lead to one: «до выходных», «после обеда». */
const TIME = russian`\<(?:${DAY_PHRASE}|${TIME_PHRASE}|(?:до|ко?|после|через|перед|накануне|кажд[а-яё]{2,3}) [а-яё])`;

export const saysWhen = (text: string): boolean => says(numeralsToDigits(text), TIME);

const ANY_DAY = russian`\<(?:${DAY_PHRASE})`;

const speaksOfPriority = (heard: string): boolean =>
  says(heard, russian`\<приоритет`) || TASK_PRIORITIES.some((code) => code !== 'normal' && saysCode(heard, code));

/** Whether one of the people whom a field names was spoken of. */
function speaksOfPeople(named: string, { heard, people, speaker }: Heard, isNew: boolean): boolean {
  const words = heard.match(/[А-ЯЁа-яё]{2,20}/g) ?? [];
  return named.split(/, ?/).some((one) => {
    const person = people.find((name) => isNameOf(one, name));
    if (!person || (person === speaker && (isNew || speaksOfSelf(heard)))) return true;
    return words.some((word) => isNameOf(word, person));
  });
}

const restates = (description: string, text: string, due: unknown): boolean =>
  (Boolean(due) && says(description, ANY_DAY)) ||
  nameStems(text)
    .split(' ')
    .every((word) => nameStems(description).split(' ').includes(word));

/** Small models fill every field of a task. A deadline, an urgency or a person that nobody spoke of is left out. */
export function withoutUnsaid(action: ProposedAction, known: Heard): ProposedAction {
  const isNew = action.type === 'CREATE_TASK_DRAFT';
  if (!isNew && action.type !== 'UPDATE_TASK_DRAFT') return action;
  const { due_date, priority, assignee_name, description } = action.payload;
  const isUrgent = speaksOfPriority(known.heard);
  const unsaid = [
    due_date && !isUrgent && !saysWhen(known.heard) && 'due_date',
    priority && priority !== 'normal' && !isUrgent && 'priority',
    assignee_name && !speaksOfPeople(String(assignee_name), known, isNew) && 'assignee_name',
    // «Перенесено на пятницу» says what the new deadline says, and the whole message nothing new.
    !isNew && description && restates(String(description), known.text, due_date) && 'description',
  ];
  const payload = Object.fromEntries(Object.entries(action.payload).filter(([key]) => !unsaid.includes(key)));
  const saysMore = Object.keys(payload).some((key) => !['id', 'title_match'].includes(key));
  return saysMore ? { ...action, payload } : action;
}
