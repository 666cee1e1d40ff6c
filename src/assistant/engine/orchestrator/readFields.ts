import { readAmount } from '../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { codeOf } from './codeWords.ts';
import { withKnownNames } from './fieldNames.ts';
import type { FieldSchema } from './fieldSchema.ts';
import { parseLooseJson } from './looseJson.ts';
import type { ActionPayload } from './requestTypes.ts';

/**
 * The arguments of a call as its tool takes them. Models write numbers as text, labels in place of codes, one value in
 * place of a list, and many fill every field they have nothing to say about with "", 0 or []. What can't be read stays as
 * it is, for the check that follows.
 */
export function readFields(given: object, schema: FieldSchema): ActionPayload {
  const known = schema.properties ?? {};
  const { clear, ...named } = withKnownNames(given, known);
  const read = Object.entries(named)
    .map(([key, value]) => [key, Object.hasOwn(known, key) ? readValue(value, known[key]) : value] as const)
    .filter(([, value]) => !isEmpty(value));
  const fillsAll = Object.values(named).filter((value) => value === 0 || isEmpty(value)).length > 1;
  const told = fillsAll ? read.filter(([key, value]) => !isFiller(key, value)) : read;
  const saysEnough = told.some(([key]) => !NAMES_RECORD.test(key));
  const fields: ActionPayload = Object.fromEntries(saysEnough ? told : read);
  return 'clear' in known ? withCleared(fields, [clear].flat(), known) : fields;
}

/** Texts and lists of an edit are added to what is there, unless the same call clears it. */
export const ADDED: readonly [field: string, mark: string][] = [
  ['description', '_adds_text'],
  ['content', '_adds_text'],
  ['checklist', '_adds_steps'],
  ['serial_number', '_adds_to_list'],
  ['serial_numbers', '_adds_to_list'],
  ['depends_on', '_adds_to_list'],
];
export const MARKS: readonly string[] = [...new Set(ADDED.map(([, mark]) => mark))];

function withCleared(fields: ActionPayload, listed: unknown[], known: Record<string, FieldSchema>): ActionPayload {
  const cleared = listed
    .filter((field) => !isEmpty(field))
    .flatMap((field) => Object.keys(withKnownNames({ [String(field)]: '' }, known)))
    .filter((field) => Object.hasOwn(known, field));
  const added = ADDED.filter(([field]) => fields[field] && !cleared.includes(field));
  return {
    ...Object.fromEntries(cleared.map((field) => [field, CLEARED[known[field].type] ?? null])),
    ...fields,
    ...Object.fromEntries(added.map(([, mark]) => [mark, true])),
  };
}

/** Fields that say which record is meant, and nothing about it. */
export const NAMES_RECORD = /^(?:ids?|items|mode|(?:asset|entity|member)_id|.*_match|entity_type)$/;

/** Every other kind of field is cleared by null. */
const CLEARED: Partial<Record<FieldSchema['type'], unknown>> = { string: '', array: [], boolean: false };

/** What stands in fields that nobody has thought of. */
const USUAL: Record<string, readonly unknown[]> = {
  priority: ['normal'],
  status: ['todo', 'available'],
  unit: ['шт'],
  category: ['material'],
};
const isFiller = (key: string, value: unknown): boolean =>
  value === 0 || (Object.hasOwn(USUAL, key) && USUAL[key].includes(value));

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

const YES = ['true', 'yes', 'да', '1'];
const NO = ['false', 'no', 'нет', '0'];

function readFlag(value: unknown): unknown {
  const word = String(value).trim().toLowerCase();
  return YES.includes(word) || (NO.includes(word) ? false : value);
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

/** «- Вымыть», «2) Зачистить», «[ ] Высушить» */
const withoutBullet = (entry: unknown): unknown =>
  typeof entry === 'string' ? entry.replace(/^(?:\s*(?:[-–•*]|\d{1,2}[.)]|\[[ xх]?\])\s+){1,3}/i, '') : entry;

function readRecord(value: unknown, schema: FieldSchema): unknown {
  const parsed = typeof value === 'string' ? (parseJson(value) ?? value) : value;
  // «Зачистить» for {text: «Зачистить»}, "weekly" for {frequency: "weekly"}
  if (typeof parsed === 'string') return readOnlyField(parsed, schema) ?? value;
  if (typeof parsed !== 'object' || parsed === null || Array.isArray(parsed)) return value;
  const fields = readFields(parsed, schema);
  const known = Object.entries(fields).filter(
    ([key]) => Object.hasOwn(schema.properties ?? {}, key) || MARKS.includes(key),
  );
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
