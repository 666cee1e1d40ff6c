import { capitalize, singleSpaced, trimText } from '../../../../core/text/normalizeText.ts';
import { firstMatch, replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { DAY_PHRASE, WEEKDAY } from '../../parser/russianDay.ts';
import { TIME_PHRASE } from '../../parser/russianTime.ts';
import { peopleNamed } from './peopleNamed.ts';

const WHEN = russian`\<(?:${DAY_PHRASE}|${TIME_PHRASE}|\d{1,2}:\d{2}\>)`;
/** «Билеты на пятницу» are no work for Friday. */
const DEADLINE = [russian`(?:^|[^а] )(?:после)?завтра\>`, russian`\<(?:во?|до|ко?) ${WEEKDAY}`];

/** A title without its days and hours. */
export const withoutWhen = (title: string): string => singleSpaced(replaceAllMatches(title, WHEN, ' '));

/** «Забрать баннер в пятницу» without a deadline: a weak model copies the message into the title. */
export function withDayOfTitle(payload: ActionPayload): ActionPayload {
  const title = trimText(payload.title);
  const work = withoutWhen(title);
  return payload.due_date || !work || !firstMatch(title, DEADLINE)
    ? payload
    : { ...payload, title: capitalize(work), due_date: title };
}

const IN_BRACKETS = /\s*\(([^()]{2,40})\)$/;

const WORK = russian`^[а-яё]{2,20}(?:ть|ти|чь)(?:ся)?\>`;

/** «Вере помыть кабинет» as the title of a task for nobody. */
export function withPersonOfTitle(action: ProposedAction, people: readonly string[]): ProposedAction {
  // «Отмыть плиту (Рамиль)»
  const title = trimText(action.payload.title).replace(IN_BRACKETS, (found, name) =>
    peopleNamed(name, people).length > 0 ? '' : found,
  );
  if (title !== trimText(action.payload.title)) return { ...action, payload: { ...action.payload, title } };
  // «Николаю в среду привезти доски»
  const [name, ...words] = (action.payload.due_date ? withoutWhen(title) : title).split(' ');
  const work = words.join(' ');
  if (action.type !== 'CREATE_TASK_DRAFT' || !says(work, WORK)) return action;
  const [person, ...others] = peopleNamed(name, people);
  if (!person || others.length > 0) return action;
  const { assignee_name = person } = action.payload;
  return { ...action, payload: { ...action.payload, title: capitalize(work), assignee_name } };
}
