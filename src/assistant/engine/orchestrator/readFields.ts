import { TASK_PRIORITY_LABELS, TASK_STATUS_LABELS } from '../../../core/tasks/taskVocabulary.ts';
import { readAmount } from '../../../core/text/amount.ts';
import { nameStems } from '../../../core/text/matchNames.ts';
import { normalizeText } from '../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { ASSET_STATUS_LABELS, INVENTORY_EVENT_LABELS } from '../../../core/warehouse/stockVocabulary.ts';
import type { FieldSchema } from './fieldSchema.ts';
import type { ActionPayload } from './requestTypes.ts';

/**
 * The arguments of a call as its tool takes them. Models write numbers as text, labels in place of codes, one value in
 * place of a list, and many fill every field they have nothing to say about with "", 0 or []. What can't be read stays as
 * it is, for the check that follows.
 */
export function readFields(given: object, schema: FieldSchema): ActionPayload {
  const known = schema.properties ?? {};
  const { clear, ...said } = given as ActionPayload;
  const read = Object.entries(said)
    .map(([key, value]) => [key, Object.hasOwn(known, key) ? readValue(value, known[key]) : value] as const)
    .filter(([, value]) => !isEmpty(value));
  const fillsAll = Object.values(said).filter(isEmpty).length > 1;
  const saying = [
    read.filter(([key, value]) => !isFiller(key, value, fillsAll)),
    // «Верни в строй» gives the usual status, «саморезы закончились» a 0: alone, they say something.
    read.filter(([, value]) => value !== 0),
  ];
  const meant = saying.find((fields) => fields.some(([key]) => !NAMES_RECORD.test(key))) ?? read;
  const fields: ActionPayload = Object.fromEntries(meant);
  for (const field of 'clear' in known ? [clear].flat().map(String) : []) {
    if (Object.hasOwn(known, field)) fields[field] = CLEARED[known[field].type];
  }
  return fields;
}

const NAMES_RECORD = /^(?:id|ids|items|mode|.*_id|.*_match|entity_type)$/;

const CLEARED: Record<FieldSchema['type'], unknown> = {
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
const isFiller = (key: string, value: unknown, fillsAll: boolean): boolean =>
  value === 0 || (fillsAll && Object.hasOwn(USUAL, key) && USUAL[key].includes(value));

const NOTHING = /^(?:null|none|undefined|n\/a|-|нет)?$/i;

function isEmpty(value: unknown): boolean {
  if (value === null || value === undefined) return true;
  if (typeof value === 'string') return NOTHING.test(value.trim());
  return typeof value === 'object' && Object.keys(value).length === 0;
}

function readValue(value: unknown, schema: FieldSchema): unknown {
  if (isEmpty(value)) return undefined;
  switch (schema.type) {
    case 'number':
    case 'integer':
      return readNumber(value, schema);
    case 'boolean':
      return typeof value === 'string' && /^(?:true|false|да)$/i.test(value) ? !/false/i.test(value) : value;
    case 'array':
      return readList(value, schema.items);
    case 'object':
      return readRecord(value, schema);
    default:
      return readText(value, schema);
  }
}

const NUMBER_IN_TEXT = /-?\d[\d\s.,]*(?:\s?(?:тыс|млн|[кk](?![а-яёa-z])))?/i;

function readNumber(value: unknown, { minimum }: FieldSchema): unknown {
  const written = typeof value === 'string' ? numeralsToDigits(value).match(NUMBER_IN_TEXT)?.[0] : undefined;
  const number = written === undefined ? value : readAmount(written.replace('-', ''));
  // «-2» of a write-off: the kind of movement says the direction.
  return typeof number === 'number' && minimum === 0 ? Math.abs(number) : (number ?? value);
}

function readList(value: unknown, items: FieldSchema | undefined): unknown {
  const parsed = typeof value === 'string' ? (parseJson(value) ?? value.split(/\s*[;,\n]\s*/)) : value;
  const list = Array.isArray(parsed) ? parsed : [parsed];
  return items ? list.map((item) => readValue(item, items)).filter((item) => !isEmpty(item)) : list;
}

function readRecord(value: unknown, schema: FieldSchema): unknown {
  const parsed = typeof value === 'string' ? (parseJson(value) ?? value) : value;
  // «Зачистить» for {text: «Зачистить»}
  if (typeof parsed === 'string' && schema.required?.length === 1) return { [schema.required[0]]: parsed };
  if (typeof parsed !== 'object' || parsed === null || Array.isArray(parsed)) return value;
  const fields = readFields(parsed, schema);
  const known = Object.entries(fields).filter(([key]) => Object.hasOwn(schema.properties ?? {}, key));
  return Object.fromEntries(known);
}

function readText(value: unknown, { enum: codes }: FieldSchema): unknown {
  const text = Array.isArray(value) ? value.join(', ') : typeof value === 'number' ? String(value) : value;
  return codes && typeof text === 'string' ? codeOf(text, codes) : text;
}

const LABELS: Record<string, string> = {
  ...ASSET_STATUS_LABELS,
  ...INVENTORY_EVENT_LABELS,
  ...TASK_PRIORITY_LABELS,
  ...TASK_STATUS_LABELS,
};

/** «Высокий» → «high» */
function codeOf(text: string, codes: readonly string[]): string {
  const key = normalizeText(text);
  const stems = nameStems(text);
  return codes.find((code) => code === key) ?? codes.find((code) => nameStems(LABELS[code] ?? '') === stems) ?? text;
}

function parseJson(text: string): unknown {
  try {
    return /^[[{]/.test(text.trim()) ? JSON.parse(text) : undefined;
  } catch {
    return undefined;
  }
}
