import { TASK_PRIORITIES } from '../../../../core/tasks/taskVocabulary.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { saysCode } from '../../orchestrator/codeWords.ts';
import { NAMES_RECORD } from '../../orchestrator/readFields.ts';
import { speaksOfRepeat } from '../../orchestrator/readRepeat.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { DAY_PHRASE } from '../../parser/russianDay.ts';
import { TIME_PHRASE, withSpokenHours } from '../../parser/russianTime.ts';
import { CLAUSE, restOfClause, type SpokenTask, withoutAsides, withoutReasons } from './clausesOfTask.ts';
import { guessed } from './doubt.ts';
import { listenTo, saysAll, saysHalf } from './heard.ts';
import { isMentioned, mayName, peopleNamed, REMINDS, speaksOfSelf } from './peopleNamed.ts';
import { tellsItsEnd } from './sameWork.ts';
import { amountsIn } from './spokenAmounts.ts';
import { saidDirections } from './spokenMovement.ts';
import { saysOnly, stepsNamed, type TaskStep } from './stepsNamed.ts';
import { WHEN } from './workInTitle.ts';

interface Heard extends SpokenTask {
  /** All that was said in the last messages, by whomever. */
  heard: string;
  speaker?: string;
  steps?: readonly TaskStep[];
}

/** A day, an hour, or words that lead to one: «до выходных», «после обеда». */
const TIME = russian`\<(?:(?:пн|вт|ср|чт|пт|сб|вс)\>|${DAY_PHRASE}|на (?:\d{1,2} )?месяц|на пару (?:дн|недел)|(?:следующ|будущ)[а-яё]{2,3} (?:недел|месяц)|\d{1,2}(?:-го\>|(?:-?(?:го|е|ое))? числ)|${TIME_PHRASE}|\d{1,2}:\d{2}\>|\d{1,2} (?:утра|дня|вечера|ночи)\>|(?:до|ко?|после|через|перед|накануне|кажд[а-яё]{2,3}) [а-яё])`;

export const saysWhen = (text: string): boolean => says(withSpokenHours(numeralsToDigits(text)), TIME);

const ONLY_WHEN = russian`^(?:${DAY_PHRASE}|${TIME_PHRASE}|(?:до|ко?|во?|на) [а-яё]{3,11}$)`;

const URGENCY = russian`\<(?:приоритет|(?:не)?(?:важн|срочн)|терп(?:ит|ят)|(?:не)?(?:по)?торопи|спе(?:ш|х)|гор(?:ит|ят)\>|подожд|экстрен|очеред|аврал|позарез)`;
const speaksOfPriority = (heard: string): boolean =>
  says(heard, URGENCY) || TASK_PRIORITIES.some((code) => code !== 'normal' && saysCode(heard, code));
/** Whoever says only that it matters names no day. */
const AT_ONCE = russian`\<(?:сроч|немедлен|горит|сейчас|скоре|быстр|критич|экстрен)`;

/** Somebody wants words written down. */
const WRITES = russian`\<(?:описани|примечани|заметк|(?:в|у) текст|(?:до|в|при)пи(?:ши|сать)|(?:ис|по)прав[а-яё]{1,4} в\>|(?:добав|запи|напи|пом|ука)[а-яё]{1,4}(?:те)?(?:,? чт?об?ы?\>|:))`;

/** «Клиенты просят раньше» */
const ASKED_FOR = russian`\<(?:по)?прос(?:ил[аи]?|ит|ят)\>`;
/** A description that says what the new deadline says and who wants it, or only repeats the message. */
const restates = (description: string, text: string, due: unknown): boolean =>
  (Boolean(due) && (says(description, WHEN) || says(description, ASKED_FOR))) ||
  nameStems(text)
    .split(' ')
    .every((word) => nameStems(description).split(' ').includes(word));

/** Whether a text takes up anything of what was said but the title of its task and who does it. */
function saysBeside(written: string, heard: string, { title, people, text }: SpokenTask): boolean {
  const known = [title, ...peopleNamed(written, people, text)].join(' ');
  const own = listenTo(known)(written);
  return listenTo(heard)(written).some((word) => !own.includes(word));
}

const AT = /^\s*(?:во?|ко?|на|до)\s/i;
/** «Выезжаем в 8:15, поправь в описании»: what is to be written there is no deadline. */
const withoutWritten = (heard: string, text: string, written: unknown): string =>
  written && says(text, WRITES)
    ? replaceAllMatches(heard, WHEN, (found) => (String(written).includes(found.replace(AT, '').trim()) ? ' ' : found))
    : heard;

export const RENAMES = russian`\<(?:пере)?(?:имен|имя\>|назов|назыв|назва)`;

const textOf = (html: unknown): string => String(html).replace(/<[^<>]*>/g, ' ');

const HOURS = russian`\<(?:пол)?(?:час|минут|\d{1,3} ?ч\>)`;
const ORDER_OF_TASKS = russian`\<(?:после|потом|затем|сначала|сперва|прежде|зависит|когда|как только|до того)\>`;
const STEPS = russian`\<(?:пункт|спис(?:ок|к)|чек-?лист|отмет)`;

const ADDS = russian`\<(?:добав|допи[шс]|впи[шс]|запи[шс]|внес|еще|тоже)|: `;

/** There the model thinks of them itself. */
const PLANNED = russian`\<(?:шаг|план|этап|подзадач|по частям|распиши|разбей)`;
const UNDER_WAY = '(?:на(?:чн|ча)|приостан|пауз|работ|дела|приступ|бер(?:у|ет|ем|ут)\\>|провер|жд[уе])';
const STATE = russian`\<(?:${UNDER_WAY}|закр|законч|заверш|выполн|готов|отлож|[а-яё]{2,20}(?:л[аио]?|н[аоы]|ыт[аоы]?)\>)`;
const STANDS = russian`\<${UNDER_WAY}`;
const CATEGORY = russian`\<(?:категори|инструмент|материал|оборудовани|расходник)`;

/** What stands as the status of an item whose place is told. */
const FILLED: readonly unknown[] = ['available', 'in_use', 'unavailable'];
/** «Отметь, что он в работе» */
const MARKS = russian`\<(?:(?:от|по)меть|статус|состояни|(?:по)?ставь)`;

/** «Дело терпит» */
const isBeside = (clause: string, task: SpokenTask): boolean =>
  listenTo(task.title)(clause).length === 0 && restOfClause(clause, task).length > 0;

type IsSaid = (value: unknown, known: Heard, payload: ActionPayload) => boolean;

const GETS = russian`\<(?:(?:за|до|при)?куп|заказ|привез|достать|забрать)`;

/** «Проверить мотор» is about a motor and takes none from the stock: a material is given out in a quantity that was said. */
const givesOut: IsSaid = (_, { text }, { quantity, title }) =>
  amountsIn(text).includes(Number(quantity)) && !says(title, GETS);
const MATERIAL = 'asset_id asset_name quantity event_type source_location target_location'.split(' ');

const saysSteps: IsSaid = (steps, { text, heard, title: name, steps: present = [] }, { title, status }) => {
  const given: string[] = Array.isArray(steps) ? steps.map((step) => String(step.text)) : [];
  const task = { title: name, steps: present };
  // What becomes of the steps that are there follows from them.
  const isPresent = (step: string) =>
    present.some((own) => saysOnly(step, own.text)) || stepsNamed(step, task).length > 0;
  if (given.every(isPresent) || says(heard, PLANNED)) return true;
  const said = given.filter((step) => listenTo(heard)(step).length > 0);
  if (says(heard, STEPS)) return said.length > 0;
  // «Лампу поменял» as a new step of what ends with it, «прививки на пятницу» as one beside the new day
  const isOfSteps = Boolean(title) || says(heard, ADDS) || stepsNamed(text, task).length > 0;
  return status !== 'done' && isOfSteps && said.some((step) => !saysAll(String(title ?? ''), step));
};

const TASK_FIELDS: Record<string, IsSaid> = {
  due_date: (_, known, { id, description }) => {
    const heard = withoutWritten(known.heard, known.text, description);
    return saysWhen(id ? withoutReasons(heard, known) : heard) || says(heard, AT_ONCE) || speaksOfRepeat(heard);
  },
  priority: (value, { heard }) => value === 'normal' || speaksOfPriority(heard),
  repeat_rule: (_, { heard }) => speaksOfRepeat(heard),
  estimated_hours: (_, { heard }) => says(heard, HOURS),
  depends_on: (_, { heard }) => says(heard, ORDER_OF_TASKS),
  checklist: saysSteps,
};

const NEEDED = russian`\<(?:надо|нужно)\>`;

/** What holds only where something was said of it: small models fill every field that a tool has. */
const OPTIONAL: Record<string, Record<string, IsSaid>> = {
  CREATE_TASK_DRAFT: {
    ...TASK_FIELDS,
    // «Когда руки дойдут», «кровь из носу»: nobody knows all words for it, but they say nothing else.
    priority: (value, known) =>
      value === 'normal' ||
      speaksOfPriority(known.heard) ||
      known.text.split(CLAUSE).some((clause) => isBeside(clause, known)),
    // «Надо завтра заменить лампу» gives it to nobody yet.
    assignee_name: (value, { heard, speaker }) =>
      value !== speaker ||
      mayName(heard, String(value)) ||
      speaksOfSelf(heard) ||
      (saysWhen(heard) && !says(heard, NEEDED)) ||
      says(heard, REMINDS),
    ...Object.fromEntries(MATERIAL.map((field) => [field, givesOut])),
  },
  UPDATE_TASK_DRAFT: {
    ...TASK_FIELDS,
    // «Медосмотр прошли, справку забрала Рита»: what is done needs nobody any more.
    assignee_name: (_value, _known, { status }) => status !== 'done',
    // «Рустам заболел, отдай Инне» tells why it goes to her, and not how it stands.
    status: (value, { text, title }, { due_date, assignee_name }) =>
      (value === 'done' && tellsItsEnd(text, { title })) ||
      says(text, value !== 'done' && (due_date || assignee_name) ? STANDS : STATE) ||
      saysCode(text, String(value)),
    description: (value, known, { title, due_date, priority, assignee_name, status }) => {
      const text = String(value);
      if (title && saysAll(String(title), text)) return false;
      if (says(known.text, WRITES)) return true;
      if (restates(text, known.text, due_date) || (priority && saysCode(text, String(priority)))) return false;
      // «Ретушь готова» is the status, and «квитанция в ящике» what came of it.
      if (status && !due_date && !assignee_name)
        return saysBeside(replaceAllMatches(text, STATE, ' '), withoutReasons(known.heard, known), known);
      const isReason = known.leaving.some((person) => isMentioned(text, person));
      return !isReason && saysBeside(text, withoutAsides(known.heard, known), known);
    },
    // «До среды надо», «калитка готова» and «Критический техосмотр» as the new title
    title: (value, { text, title }, { due_date }) =>
      says(text, RENAMES) ||
      !((due_date && says(String(value), ONLY_WHEN)) || saysAll(String(value), text) || saysHalf(String(value), title)),
  },
  // «<h1>Прайс зима</h1>» beside that new title
  UPDATE_DOCUMENT_DRAFT: {
    content: (value, _, { title }) => !title || nameStems(textOf(value)) !== nameStems(String(title)),
  },
  UPDATE_ASSET_DRAFT: {
    // «Принтер в ремонте» as its status and its text
    description: (value, { text }, { status }) =>
      !status || says(text, WRITES) || !saysCode(String(value), String(status)),
    category: (_, { heard }) => says(heard, CATEGORY),
    // «Переименуй в «Термосумка 12 л»» as 12 of them
    quantity: (value, { text }, { name, description }) =>
      !amountsIn(String(description ?? '')).includes(Number(value)) &&
      (!says(text, RENAMES) || amountsIn(text.replace(String(name), ' ')).includes(Number(value))),
    // «Лампа теперь в первом кабинете» as one in use
    status: (value, { text }, { section_id, section_name }) =>
      !(section_id || section_name) ||
      !FILLED.includes(value) ||
      says(text, MARKS) ||
      saysCode(text, String(value)) ||
      saidDirections(text).length > 0,
  },
};

/** The same action without the optional fields that nobody spoke of, unless it would say nothing then. */
export function withoutUnsaid(action: ProposedAction, known: Heard): ProposedAction {
  const optional = OPTIONAL[action.type] ?? {};
  const isSaid = ([field, value]: [string, unknown]) =>
    !value || !Object.hasOwn(optional, field) || optional[field](value, known, action.payload);
  const payload = Object.fromEntries(Object.entries(action.payload).filter(isSaid));
  const unsaid = Object.keys(action.payload).filter((field) => !Object.hasOwn(payload, field));
  const isEmpty = Object.keys(payload).every((key) => NAMES_RECORD.test(key));
  if (isEmpty && unsaid.length > 1) return guessed(action, `${unsaid.join(', ')}: об этом человек не говорил`);
  return isEmpty ? action : { ...action, payload };
}
