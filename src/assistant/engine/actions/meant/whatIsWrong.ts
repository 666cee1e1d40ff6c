/*
 * Adds to the bare title of a new task the fault that the message tells of, so that «Кран»
 * followed by «капает» becomes «Кран, капает». The clause holding the title is read first, and the
 * next one only where nothing is left over in the first. A clear fault changes the title, a
 * doubtful one is handed to guessed with a hint for the model, and otherwise the action returns as
 * it came.
 */
import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { CLAUSE, isFiniteVerb, restOfClause, SOMEBODY, type SpokenTask } from './clausesOfTask.ts';
import { guessed } from './doubt.ts';
import { listenTo, saysAll } from './heard.ts';
import { isGivenTo, peopleNamed } from './peopleNamed.ts';
import { INFINITIVE } from './sameWork.ts';
import { saysWhen } from './withoutUnsaid.ts';

/** «Он знает», «клиент ждёт» */
const OF_PEOPLE = russian`^(?:и|а|но|он[ао]?)\>|\<(?:жд[уе]т|торопит|прос(?:ил[аи]?|ит|ят)|звони)`;
/** «Свет не горит» is a fault, and «цепь слетает» may be one. */
const STATE = String.raw`[а-яё]{2,20}[еиуюая]т(?:ся)?\>`;
const FAILS = russian`\<не ${STATE}`;
const HAPPENS = russian`\<${STATE}`;
const LONGEST = 4;

interface Told extends SpokenTask {
  isOnlyCall: boolean;
  /** All that the answer says. */
  written: string;
}

/** «Игорю кран, капает» as «Кран»: what is wrong with a thing is the work. */
export function withWhatIsWrong(action: ProposedAction, told: Told): ProposedAction {
  const title = trimText(action.payload.title);
  const person = trimText(action.payload.assignee_name);
  const parts = told.text.split(CLAUSE);
  const at = parts.findIndex((part) => saysAll(part, title));
  // A title with an infinitive already names the work, so nothing is added to it.
  const isWork = action.type !== 'CREATE_TASK_DRAFT' || says(title, INFINITIVE);
  if (at < 0 || isWork || !(person || told.isOnlyCall)) return action;

  const titled = (whole: string) => ({ ...action, payload: { ...action.payload, title: whole } });
  const beside = restOfClause(parts[at], told).join(' ');
  // «Игорю кран капает»
  if (beside) {
    // The leftover has to end the clause, as it is appended after the title: «кран капает» keeps
    // its order that way.
    const isFault = isFiniteVerb(beside) && parts[at].endsWith(beside) && isGivenTo(told.text, person);
    return isFault ? titled(`${title} ${beside}`) : action;
  }
  const next = (parts[at + 1] ?? '').replace(/^[^а-яё\d]+/i, '');
  const isWritten = listenTo(told.written);
  // Words that the answer has already written somewhere don't count as news of a fault.
  const words = restOfClause(next, told).filter((word) => isWritten(word).length === 0);
  const isOther = [OF_PEOPLE, SOMEBODY, INFINITIVE].some((other) => says(next, other));
  const isNamed = peopleNamed(next, told.people, told.text).length > 0;
  if (words.length === 0 || words.length > LONGEST || isOther || isNamed) return action;
  if (isFiniteVerb(words[0]) || says(next, FAILS)) return titled(`${title}, ${next}`);
  // One leftover word or a mere verb ending is too weak to rewrite the title, so it only raises a
  // guess.
  const mayFail = words.length === 1 || says(next, HAPPENS);
  return mayFail && isGivenTo(told.text, person) && !saysWhen(told.text) ? guessed(action, asWork(next)) : action;
}

const asWork = (said: string): string => `человек сказал и «${said}». Если в этом и есть дело, скажи это в title`;
