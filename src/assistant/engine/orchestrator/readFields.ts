import { readAmount } from '../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { codeOf, saysCode } from './codeWords.ts';
import { withKnownNames } from './fieldNames.ts';
import type { FieldSchema } from './fieldSchema.ts';
import { parseLooseJson } from './looseJson.ts';
import type { ActionPayload } from './requestTypes.ts';

/**
 * The arguments of a call as its tool takes them. Models write numbers as text, labels in place of codes, one value in
 * place of a list, and many fill every field they have nothing to say about with "", 0 or []. What can't be read stays as
 * it is, for the check that follows.
 */
export function readFields(given: object, schema: FieldSchema, said = '', isEntry = false): ActionPayload {
  const known = schema.properties ?? {};
  const { clear: listed, ...named } = withKnownNames(given, known);
  const spoken = fieldsNamed(said);
  const clear = [listed, Object.keys(named).filter((key) => isWithout(key, named[key]) && spoken.includes(key))].flat(
    2,
  );
  const read = Object.entries(named)
    .map(([key, value]) => [key, Object.hasOwn(known, key) ? readValue(value, known[key]) : value] as const)
    .filter(([key, value]) => !isEmpty(value) && !isWithout(key, value));
  const fillsAll = Object.values(named).filter(isEmpty).length > 1;
  const isEdit = 'clear' in known;
  // «Оксид закончился», «мази ноль»
  const isGone = read.some(([key, value]) => key === 'status' && value === 'unavailable') || says(said, NONE);
  const saying = [
    read.filter(
      ([key, value]) =>
        !isFiller(key, value, fillsAll || (isEdit && value !== 'available'), said) || (isGone && key === 'quantity'),
    ),
    // «Верни в строй» gives the usual status, «саморезы закончились» a 0: alone, they say something.
    read.filter(([, value]) => value !== 0),
  ];
  const clears = isEdit && clear.some((field) => !isEmpty(field));
  const meant =
    (clears ? saying[0] : undefined) ??
    saying.find((fields) => fields.some(([key]) => !NAMES_RECORD.test(key))) ??
    // An entry of a list that says nothing takes what stands beside the list.
    (isEntry ? saying[1] : read);
  const fields: ActionPayload = Object.fromEntries(meant);
  // Some models list every empty field there: beside a change only what was spoken of is cleared.
  const isAsked = !said || says(said, TAKES_AWAY) || meant.every(([key]) => NAMES_RECORD.test(key));
  for (const cleared of isEdit && isAsked ? clear.map(String) : []) {
    const [field] = Object.keys(withKnownNames({ [cleared]: '' }, known));
    // Whoever is taken off a task is called by name.
    if (Object.hasOwn(known, field) && (spoken.length === 0 || [...spoken, 'assignee_name'].includes(field)))
      fields[field] ??= CLEARED[known[field].type];
  }
  return fields;
}

const NONE = russian`\<(?:н[оу]л[ьяюе]|обнули)\>`;

/** Fields that say which record is meant, and nothing about it. */
export const NAMES_RECORD = /^(?:ids?|items|mode|(?:asset|entity|member)_id|.*_match|entity_type)$/;

/** What a call changes: neither what names its record, nor the marks of our own. */
export const changedFields = (payload: ActionPayload): string[] =>
  Object.keys(payload).filter((key) => !NAMES_RECORD.test(key) && !key.startsWith('_'));

export const CLEARED: Record<FieldSchema['type'], unknown> = {
  string: '',
  array: [],
  object: null,
  number: null,
  integer: null,
  boolean: false,
};

/** What stands in fields that nobody has thought of. */
const USUAL: Record<string, readonly unknown[]> = {
  priority: ['normal'],
  status: ['todo', 'available'],
  unit: ['шт'],
  category: ['material'],
};
const isFiller = (key: string, value: unknown, fillsAll: boolean, said: string): boolean =>
  value === 0 ||
  (fillsAll && Object.hasOwn(USUAL, key) && USUAL[key].includes(value) && !saysCode(said, String(value)));

export const TAKES_AWAY = russian`\<(?:убер|убра|удал|сним|сня|сотр|очист|отмен|вычерк|выки|снес|стер|без\>|больше не|не (?:нуж|надо))`;
const FIELD_WORDS: readonly [said: RegExp, field: string][] = [
  [russian`\<(?:срока?|дедлайна?|дат[аыу]\>)`, 'due_date'],
  [russian`\<(?:исполнител|ответственн)`, 'assignee_name'],
  [russian`\<описани`, 'description'],
  [russian`\<повтор`, 'repeat_rule'],
  [russian`\<(?:пункт|шаг|чек-?лист)`, 'checklist'],
];
export const fieldsNamed = (said: string): string[] =>
  FIELD_WORDS.flatMap(([words, field]) => (says(said, words) ? field : []));

/** The one field that a call names only to say nothing in it; of several, the one that was spoken of. */
export function onlyEmptied(given: object, known: Record<string, FieldSchema>, said = ''): string | undefined {
  const empty = Object.entries(withKnownNames(given, known))
    .filter(([key, value]) => !NAMES_RECORD.test(key) && isEmpty(value))
    .map(([key]) => key);
  const spoken = fieldsNamed(said).filter((field) => empty.includes(field));
  const [field] = empty.length === 1 ? empty : spoken.length === 1 ? spoken : [];
  return known.clear?.items?.enum?.find((one) => one === field);
}

/** «Без даты» as a date */
const isWithout = (field: string, value: unknown): boolean =>
  says(value, /^без /i) && fieldsNamed(String(value)).includes(field);

const NOTHING = /^(?:null|none|undefined|unknown|n\/a|-|нет|не (?:указан|назначен|задан)[аоы]?|…|\.{3})?$/i;
/** «[Статья: …]», copied from what the tool says of its field. */
const UNFILLED = /\[[^\][]{1,30}(?:…|\.{3})\]\s*/g;

function isEmpty(value: unknown): boolean {
  if (value === null || value === undefined) return true;
  if (typeof value === 'string') return NOTHING.test(value.trim());
  // {frequency: "", interval: 0}
  return typeof value === 'object' && Object.values(value).every((one) => !one || isEmpty(one));
}

function readValue(value: unknown, schema: FieldSchema): unknown {
  if (schema.type === 'boolean') return readFlag(value);
  if (isEmpty(value)) return undefined;
  switch (schema.type) {
    case 'number':
    case 'integer':
      return readNumber(value, schema);
    case 'array':
      return readList(value, schema.items);
    case 'object':
      return readRecord(value, schema);
    default:
      return readText(value, schema);
  }
}

const FLAGS: Record<string, boolean> = {
  true: true,
  yes: true,
  да: true,
  1: true,
  false: false,
  no: false,
  нет: false,
  0: false,
};

function readFlag(value: unknown): unknown {
  const word = String(value).trim().toLowerCase();
  return Object.hasOwn(FLAGS, word) ? FLAGS[word] : value;
}

const NUMBER_IN_TEXT = /-?\d[\d\s.,]*(?:\s?(?:тыс|млн|[кk](?![а-яёa-z])))?/i;

/** «12 + 6», «3*3000 руб» */
const CALCULATED = /^\d[\d\s.,]*(?:[+*×xх]\s*\d[\d\s.,]*)+[а-яё₽.\s]*$/i;

function readNumber(value: unknown, schema: FieldSchema): unknown {
  if (typeof value === 'string' && CALCULATED.test(value)) {
    const productOf = (part: string) =>
      part.split(/[*×xх]/i).reduce((product, one) => product * Number(readNumber(one, schema)), 1);
    return value.split('+').reduce((sum, part) => sum + productOf(part), 0);
  }
  const { minimum } = schema;
  const written = typeof value === 'string' ? numeralsToDigits(value).match(NUMBER_IN_TEXT)?.[0] : undefined;
  const number = written === undefined ? value : readAmount(written.replace('-', ''));
  // «-2» of a write-off: the kind of movement says the direction.
  return typeof number === 'number' && minimum === 0 ? Math.abs(number) : (number ?? value);
}

function readList(value: unknown, items: FieldSchema | undefined): unknown {
  const parsed = typeof value === 'string' ? (parseJson(value) ?? value.split(/\s*[;,\n]\s*/)) : value;
  const list = (Array.isArray(parsed) ? parsed : [parsed]).map(withoutBullet);
  return items ? list.map((item) => readValue(item, items)).filter((item) => !isEmpty(item)) : list;
}

/** «- Вымыть», «2) Зачистить» */
const withoutBullet = (entry: unknown): unknown =>
  typeof entry === 'string' ? entry.replace(/^\s*(?:[-–•*]|\d{1,2}[.)])\s+/, '') : entry;

function readRecord(value: unknown, schema: FieldSchema): unknown {
  const parsed = typeof value === 'string' ? (parseJson(value) ?? value) : value;
  // «Зачистить» for {text: «Зачистить»}, "weekly" for {frequency: "weekly"}
  if (typeof parsed === 'string') return readOnlyField(parsed, schema) ?? value;
  if (typeof parsed !== 'object' || parsed === null || Array.isArray(parsed)) return value;
  const fields = readFields(parsed, schema, '', true);
  const known = Object.entries(fields).filter(([key]) => Object.hasOwn(schema.properties ?? {}, key));
  const [needed, ...others] = schema.required ?? [];
  // {title: «Выбрать»} for {text: «Выбрать»}
  const only = others.length === 0 && needed && !Object.hasOwn(fields, needed) && onlyText(parsed);
  return { ...Object.fromEntries(known), ...(only && { [needed]: only }) };
}

function readOnlyField(text: string, { required = [], properties = {} }: FieldSchema): object | undefined {
  if (required.length === 1) return { [required[0]]: text };
  // «Папки» for {name_match: «Папки»}
  const match = ['name_match', 'title_match'].find((key) => Object.hasOwn(properties, key));
  if (match) return { [match]: text };
  const readings = Object.entries(properties).flatMap(([key, field]) => {
    const code = field.enum && codeOf(text, field.enum);
    return code ? [{ [key]: code }] : [];
  });
  return readings.length === 1 ? readings[0] : undefined;
}

const onlyText = (record: object): string | undefined => {
  const texts = Object.values(record).filter((value): value is string => typeof value === 'string');
  return texts.length === 1 ? texts[0] : undefined;
};

function readText(value: unknown, { enum: codes }: FieldSchema): unknown {
  if (Array.isArray(value)) return value.map((entry) => readText(entry, {} as FieldSchema)).join(', ');
  // {name: «Дмитрий Крылов»} for the name itself
  const text = typeof value === 'number' ? String(value) : typeof value === 'object' ? onlyText(value ?? {}) : value;
  if (typeof text !== 'string') return text;
  return codes ? (codeOf(text, codes) ?? text) : text.replace(UNFILLED, '');
}

const parseJson = (text: string): unknown => (/^[[{]/.test(text.trim()) ? parseLooseJson(text) : null);
