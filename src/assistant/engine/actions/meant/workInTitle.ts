import { capitalize, singleSpaced, trimText } from '../../../../core/text/normalizeText.ts';
import { allMatches, firstMatch, replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { extractTaskRequestText, withoutOrder } from '../../../../reports/requests/taskRequest.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { DAY_PHRASE, WEEKDAY } from '../../parser/russianDay.ts';
import { TIME_PHRASE } from '../../parser/russianTime.ts';
import type { KnownRecords } from './knownRecords.ts';
import { isMentioned, peopleNamed } from './peopleNamed.ts';
import { INFINITIVE } from './sameWork.ts';

export const WHEN = russian`\<(?:${DAY_PHRASE}|${TIME_PHRASE}|\d{1,2}:\d{2}\>)`;
/** «Билеты на пятницу» are no work for Friday. */
const DEADLINE = [russian`(?:^|[^а] )(?:после)?завтра\>`, russian`\<(?:во?|до|ко?) ${WEEKDAY}`];

/** A title without its days and hours. */
export const withoutWhen = (title: string): string => singleSpaced(replaceAllMatches(title, WHEN, ' '));

/** «Задача «Купить ведро»» */
const IN_QUOTES = russian`^(?:задача:? )?[«"](?<name>[^«»"]{1,240})[»"]$`;

/**
 * A weak model leaves the title empty, or copies the message into it: «Забрать баннер в пятницу» without a deadline. Of
 * several works nobody knows which is meant.
 */
export function withTitleSaid(payload: ActionPayload, said: string): ActionPayload {
  const given = trimText(payload.title);
  if (!given) {
    const title = allMatches(said, INFINITIVE).length === 1 && workIn(said);
    return title ? { ...payload, title } : payload;
  }
  const title = given.match(IN_QUOTES)?.groups?.name ?? given;
  const work = withoutWhen(title);
  return payload.due_date || !work || !firstMatch(title, DEADLINE)
    ? { ...payload, title }
    : { ...payload, title: capitalize(work), due_date: title };
}

const WORK = russian`^[а-яё]{2,20}(?:ть|ти|чь)(?:ся)?\>`;

const TO_REMIND = russian`\<напомнить `;

/** «Вере помыть кабинет» as the title of a task for nobody, and «Напомнить Вере помыть кабинет» as one for who is speaking. */
export function withPersonOfTitle(action: ProposedAction, records: KnownRecords): ProposedAction {
  if (action.type !== 'CREATE_TASK_DRAFT') return action;
  const { people = [] } = records;
  const written = trimText(action.payload.title);
  const isReminder = says(written, TO_REMIND) && !says(records.text, TO_REMIND);
  const title = withoutAnswer(isReminder ? replaceAllMatches(written, TO_REMIND, '') : written, records);
  // «Николаю в среду привезти доски»
  const [name, ...words] = (action.payload.due_date ? withoutWhen(title) : title).split(' ');
  const work = words.join(' ');
  // «Поставь Глебу урок», answered with «в среду»
  const isOrdered = says(work, WORK) || (work && title !== written);
  const [person, ...others] = isOrdered ? peopleNamed(name, people) : [];
  const assignee_name = isReminder ? person : (action.payload.assignee_name ?? person);
  if (person && others.length === 0)
    return { ...action, payload: { ...action.payload, title: capitalize(work), assignee_name } };
  return title === written || isReminder ? action : { ...action, payload: { ...action.payload, title } };
}

const BEFORE_NAME = russian`^(?:и|со?|на|для|это|пусть|[-–—]{1,2})$`;
const EDGES = /^[\s.,:;«»"–—-]+|[\s.,:;!«»"–—-]+$/g;

/** «Подмести двор - Марат», and «Марату» or «среда» alone, after a question: the answer says who or when, and the order before it what. */
function withoutAnswer(title: string, { text, answer, people = [] }: KnownRecords): string {
  if (!answer) return title;
  const order = text.slice(0, -answer.length);
  const named = peopleNamed(answer, people).filter((person) => !isMentioned(order, person));
  const isTheirs = (word = '') => named.some((person) => isMentioned(word, person));
  const words = title.split(' ');
  const rest = words.filter((word, at) => !isTheirs(word) && !(says(word, BEFORE_NAME) && isTheirs(words[at + 1])));
  const work = withoutWhen(rest.join(' '));
  if (work && rest.length === words.length) return title;
  const isWork = work && (says(work, INFINITIVE) || !says(order, INFINITIVE));
  return isWork ? capitalize(rest.join(' ').replace(EDGES, '')) : workIn(order);
}

/** What a message orders, without its day. */
function workIn(order: string): string {
  const verb = order.match(INFINITIVE);
  const work = verb ? order.slice(verb.index) : (extractTaskRequestText(order) ?? withoutOrder(order));
  return capitalize(withoutWhen(work).replace(EDGES, ''));
}
