import { allMatches, russian } from '../../text/russianPattern.ts';
import type { InventoryEventType } from '../stockVocabulary.ts';

interface OperationGroup {
  id: string;
  label: string;
  types: readonly InventoryEventType[];
}

const OPERATION_GROUPS: readonly OperationGroup[] = [
  { id: 'in', label: 'Приходы', types: ['received', 'incoming', 'check_in', 'returned', 'create_asset'] },
  { id: 'out', label: 'Расходы', types: ['issued', 'consumed'] },
  { id: 'writeoff', label: 'Списания', types: ['written_off'] },
  { id: 'move', label: 'Перемещения', types: ['transferred'] },
];

const OPERATION_GROUP_TYPES = OPERATION_GROUPS.flatMap(({ types }) => types);

// «Расходники» are goods.
const EXPENSE = 'расход(?!ник)';
const STEMS = ['приход', 'поступлен', 'приемк', EXPENSE, 'выдач', 'списан', 'перемещ'];
const OPERATION = `(?:${STEMS.join('|')})\\w{0,9}`;

/** A text without it names no movement-type filter. */
const OPERATION_WORD_PATTERN = russian`(?:${STEMS.join('|')})`;

const GROUP_WORDS = [
  russian`приход|поступлен|приемк|возврат`,
  russian`${EXPENSE}|выдач`,
  russian`списан`,
  russian`перемещ`,
];
const ALL_OPERATIONS = russian`все операц|все типы операц|любые операц|все приходы и расход`;
const ONLY_THESE = russian`только (?:по )?${OPERATION}|(?:отчет|выписк|сводк|pdf|пдф)\w{0,3} по ${OPERATION}|в аналитик\w{0,3} только ${OPERATION}`;
const WITHOUT = russian`(?:без|кроме|исключая) ${OPERATION}(?: и ${OPERATION}){0,6}`;

/** The movement types that a text names by their group, in the order of the groups. */
const operationTypesNamed = (text: string): InventoryEventType[] =>
  OPERATION_GROUPS.flatMap(({ types }, index) => (GROUP_WORDS[index].test(text) ? types : []));

/** The movement types a request is limited to; null for all of them, undefined when it says nothing about them. */
export function parseEventTypeFilter(text: string): InventoryEventType[] | null | undefined {
  if (!OPERATION_WORD_PATTERN.test(text)) return undefined;
  if (ALL_OPERATIONS.test(text)) return null;

  const excluded = new Set(allMatches(text, WITHOUT).flatMap(([words]) => operationTypesNamed(words)));
  const isWanted = (type: InventoryEventType) => !excluded.has(type);
  if (ONLY_THESE.test(text)) return operationTypesNamed(text).filter(isWanted);
  return excluded.size > 0 ? OPERATION_GROUP_TYPES.filter(isWanted) : undefined;
}

/** «Расходы, Инвентаризация»: whole groups by their label, other types by theirs. */
export function describeEventTypeFilter(
  types: readonly string[],
  labels: Readonly<Record<string, string>> = {},
): string {
  const groups = OPERATION_GROUPS.filter((group) => group.types.some((type) => types.includes(type)));
  const others = types.filter((type) => !(OPERATION_GROUP_TYPES as string[]).includes(type));
  return [...groups.map(({ label }) => label), ...others.map((type) => labels[type] ?? type)].join(', ');
}
