import { TASK_PRIORITIES } from '../../../../core/tasks/taskVocabulary.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { saysCode } from '../../orchestrator/codeWords.ts';
import { NAMES_RECORD } from '../../orchestrator/readFields.ts';
import { speaksOfRepeat } from '../../orchestrator/readRepeat.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { DAY_PHRASE } from '../../parser/russianDay.ts';
import { TIME_PHRASE } from '../../parser/russianTime.ts';
import { BORDER } from './clauses.ts';
import { guessed } from './doubt.ts';
import { listenTo, saysAll, saysHalf } from './heard.ts';
import { amountsIn } from './spokenAmounts.ts';
import { saidDirections } from './spokenMovement.ts';

interface Heard {
  text: string;
  /** All that was said in the last messages, by whomever. */
  heard: string;
  /** Of the record that is edited. */
  name?: string;
}

/** A day, an hour, or words that lead to one: «до выходных», «после обеда». */
const TIME = russian`\<(?:(?:пн|вт|ср|чт|пт|сб|вс)\>|${DAY_PHRASE}|${TIME_PHRASE}|\d{1,2} (?:утра|дня|вечера|ночи)\>|(?:до|ко?|после|через|перед|накануне|кажд[а-яё]{2,3}) [а-яё])`;

export const saysWhen = (text: string): boolean => says(numeralsToDigits(text), TIME);

const ONLY_WHEN = russian`^(?:${DAY_PHRASE}|${TIME_PHRASE}|(?:до|ко?|во?|на) [а-яё]{3,11}$)`;
const ANY_DAY = russian`\<(?:${DAY_PHRASE})`;

const speaksOfPriority = (heard: string): boolean =>
  says(heard, russian`\<приоритет`) || TASK_PRIORITIES.some((code) => code !== 'normal' && saysCode(heard, code));

/** A description that says what the new deadline says, or only repeats the message. */
const restates = (description: string, text: string, due: unknown): boolean =>
  (Boolean(due) && says(description, ANY_DAY)) ||
  nameStems(text)
    .split(' ')
    .every((word) => nameStems(description).split(' ').includes(word));

/** Whether a text takes up anything of what was said but the name of its record. */
function saysBeside(name: string, written: string, heard: string): boolean {
  const own = listenTo(name)(written);
  return listenTo(heard)(written).some((word) => !own.includes(word));
}

export const RENAMES = russian`\<(?:пере)?(?:имен|назов|назыв|назва)`;

const textOf = (html: unknown): string => String(html).replace(/<[^<>]*>/g, ' ');

export const AWAY = russian`\<(?:не (?:буд|сможет|придет|выйдет|успева)|(?:за)?бол(?:ел|еет|ьн)|в отпуск|уехал|выходной\>)`;

/** «Лариса завтра не выйдет» says when she is away, and gives a task that is there no other deadline. */
const withoutAbsence = (text: string): string =>
  text
    .split(BORDER)
    .filter((part) => !says(part, AWAY))
    .join(', ');

const HOURS = russian`\<(?:пол)?(?:час|минут|\d{1,3} ?ч\>)`;
const ORDER_OF_TASKS = russian`\<(?:после|потом|затем|сначала|сперва|прежде|зависит|когда|как только|до того)\>`;
const STEPS = russian`\<(?:пункт|спис(?:ок|к)|чек-?лист|отмет)`;

const ADDS = russian`\<(?:добав|допи[шс]|впи[шс]|запи[шс]|внес|еще|тоже)|: `;

/** There the model thinks of them itself. */
const PLANNED = russian`\<(?:шаг|план|этап|подзадач|по частям|распиши|разбей)`;
const STATE = russian`\<(?:на(?:чн|ча)|закр|законч|заверш|выполн|готов|отлож|приостан|пауз|работ|дела|приступ|бер(?:у|ет|ем|ут)\>|провер|жд[уе]|[а-яё]{2,20}(?:л[аио]?|н[аоы]|ыт[аоы]?)\>)`;
const CATEGORY = russian`\<(?:категори|инструмент|материал|оборудовани|расходник)`;

type IsSaid = (value: unknown, known: Heard, payload: ActionPayload) => boolean;

const GETS = russian`\<(?:(?:за|до|при)?куп|заказ|привез|достать|забрать)`;

/** «Проверить мотор» is about a motor and takes none from the stock: a material is given out in a quantity that was said. */
const givesOut: IsSaid = (_, { text }, { quantity, title }) =>
  amountsIn(text).includes(Number(quantity)) && !says(title, GETS);
const MATERIAL = 'asset_id asset_name quantity event_type source_location target_location'.split(' ');

const saysSteps: IsSaid = (steps, { heard }, { title, status }) => {
  const isHeard = ({ text }: { text?: unknown }) => listenTo(heard)(String(text)).length > 0;
  const isNew = ({ text }: { text?: unknown }) => !saysAll(String(title ?? ''), String(text));
  const said = Array.isArray(steps) ? steps.filter(isHeard) : [];
  if (says(heard, PLANNED)) return true;
  if (says(heard, STEPS)) return said.length > 0;
  // «Лампу поменял» as a new step of what ends with it, «прививки на пятницу» as one beside the new day
  return status !== 'done' && (Boolean(title) || says(heard, ADDS)) && said.some(isNew);
};

const TASK_FIELDS: Record<string, IsSaid> = {
  due_date: (_, { heard }, { id }) =>
    saysWhen(id ? withoutAbsence(heard) : heard) || speaksOfPriority(heard) || speaksOfRepeat(heard),
  priority: (value, { heard }) => value === 'normal' || speaksOfPriority(heard),
  repeat_rule: (_, { heard }) => speaksOfRepeat(heard),
  estimated_hours: (_, { heard }) => says(heard, HOURS),
  depends_on: (_, { heard }) => says(heard, ORDER_OF_TASKS),
  checklist: saysSteps,
};

/** What holds only where something was said of it: small models fill every field that a tool has. */
const OPTIONAL: Record<string, Record<string, IsSaid>> = {
  CREATE_TASK_DRAFT: {
    ...TASK_FIELDS,
    ...Object.fromEntries(MATERIAL.map((field) => [field, givesOut])),
  },
  UPDATE_TASK_DRAFT: {
    ...TASK_FIELDS,
    status: (value, { text }) => says(text, STATE) || saysCode(text, String(value)),
    description: (value, { text, heard, name = '' }, { title, due_date, priority, assignee_name, status }) =>
      !restates(String(value), text, due_date) &&
      !(priority && saysCode(String(value), String(priority))) &&
      !(title && saysAll(String(title), String(value))) &&
      // «Переведи на Галю, Рамиль заболел» gives a reason, and nothing to write down.
      !(assignee_name && says(value, AWAY)) &&
      // «Ретушь готова»
      saysBeside(name, status ? replaceAllMatches(String(value), STATE, ' ') : String(value), heard),
    // «До среды надо», «калитка готова» and «Критический техосмотр» as the new title
    title: (value, { text, name = '' }, { due_date }) =>
      says(text, RENAMES) ||
      !((due_date && says(String(value), ONLY_WHEN)) || saysAll(String(value), text) || saysHalf(String(value), name)),
  },
  // «<h1>Прайс зима</h1>» beside that new title
  UPDATE_DOCUMENT_DRAFT: {
    content: (value, _, { title }) => !title || nameStems(textOf(value)) !== nameStems(String(title)),
  },
  UPDATE_ASSET_DRAFT: {
    category: (_, { heard }) => says(heard, CATEGORY),
    // «Переименуй в «Термосумка 12 л»» as 12 of them
    quantity: (value, { text }, { name, description }) =>
      !amountsIn(String(description ?? '')).includes(Number(value)) &&
      (!says(text, RENAMES) || amountsIn(text.replace(String(name), ' ')).includes(Number(value))),
    // «Лампа теперь в первом кабинете» as one in use
    status: (value, { text }, { section_id, section_name }) =>
      !(section_id || section_name) || saysCode(text, String(value)) || saidDirections(text).length > 0,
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
