import { capitalize, singleSpaced, trimText } from '../../../../core/text/normalizeText.ts';
import { firstMatch, replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { extractTaskRequestText } from '../../../../reports/requests/taskRequest.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { DAY_PHRASE, WEEKDAY } from '../../parser/russianDay.ts';
import { TIME_PHRASE } from '../../parser/russianTime.ts';
import type { KnownRecords } from './knownRecords.ts';
import { isMentioned, peopleNamed } from './peopleNamed.ts';
import { INFINITIVE } from './sameWork.ts';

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

const WORK = russian`^[а-яё]{2,20}(?:ть|ти|чь)(?:ся)?\>`;

/** «Вере помыть кабинет» as the title of a task for nobody. */
export function withPersonOfTitle(action: ProposedAction, records: KnownRecords): ProposedAction {
  if (action.type !== 'CREATE_TASK_DRAFT') return action;
  const { people = [] } = records;
  const title = withoutAnswer(trimText(action.payload.title), records);
  // «Николаю в среду привезти доски»
  const [name, ...words] = (action.payload.due_date ? withoutWhen(title) : title).split(' ');
  const work = words.join(' ');
  const [person, ...others] = says(work, WORK) ? peopleNamed(name, people) : [];
  const { assignee_name = person } = action.payload;
  if (person && others.length === 0)
    return { ...action, payload: { ...action.payload, title: capitalize(work), assignee_name } };
  return title === trimText(action.payload.title) ? action : { ...action, payload: { ...action.payload, title } };
}

const BEFORE_NAME = russian`^(?:и|со?|на|для|это|пусть|[-–—]{1,2})$`;
const EDGES = /^[\s.,:;–—-]+|[\s.,:;–—-]+$/g;

/** «Подмести двор - Марат», and «Марату» alone, after «Кому поручить?»: the answer says who, and the order before it what. */
function withoutAnswer(title: string, { text, answer, people = [] }: KnownRecords): string {
  if (!answer) return title;
  const order = text.slice(0, -answer.length);
  const named = peopleNamed(answer, people).filter((person) => !isMentioned(order, person));
  const isTheirs = (word = '') => named.some((person) => isMentioned(word, person));
  const words = title.split(' ');
  const rest = words.filter((word, at) => !isTheirs(word) && !(says(word, BEFORE_NAME) && isTheirs(words[at + 1])));
  if (rest.length === words.length) return title;
  const isWork = rest.length > 0 && (says(rest.join(' '), INFINITIVE) || !says(order, INFINITIVE));
  return capitalize((isWork ? rest.join(' ') : withoutWhen(workIn(order))).replace(EDGES, ''));
}

function workIn(order: string): string {
  const verb = order.match(INFINITIVE);
  return verb ? order.slice(verb.index) : (extractTaskRequestText(order) ?? order.slice(order.indexOf(':') + 1));
}
