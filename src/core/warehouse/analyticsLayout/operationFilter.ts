import { allMatches, russian, says } from '../../text/russianPattern.ts';
import type { StockMoveType } from '../movementTable.ts';
import { ASKED_MOVEMENT, movementsAsked, movementWords } from '../movementWords.ts';
import type { InventoryEventType } from '../stockVocabulary.ts';

interface OperationGroup {
  move: StockMoveType;
  label: string;
  types: readonly InventoryEventType[];
}

const OPERATION_GROUPS: readonly OperationGroup[] = [
  { move: 'received', label: 'Приходы', types: ['received', 'incoming', 'check_in', 'returned', 'create_asset'] },
  { move: 'issued', label: 'Расходы', types: ['issued', 'consumed'] },
  { move: 'written_off', label: 'Списания', types: ['written_off'] },
  { move: 'transferred', label: 'Перемещения', types: ['transferred'] },
];

const OPERATION_GROUP_TYPES = OPERATION_GROUPS.flatMap(({ types }) => types);

const OPERATION = movementWords(['cases', 'spoken']);
const ALL_OPERATIONS = russian`все операц|все типы операц|любые операц|все приходы и расход`;
/** «Только списания», «только то, что выдали» */
const ONLY_THESE = russian`только (?:по )?${OPERATION}|только (?:то,? )?что ${movementWords(ASKED_MOVEMENT)}|(?:отчет|выписк|сводк|pdf|пдф)\w{0,3} по ${OPERATION}|в аналитик\w{0,3} только ${OPERATION}`;
const WITHOUT = russian`(?:без|кроме|исключая) ${OPERATION}(?: и ${OPERATION}){0,6}`;

/** The movement types that a text names by their group, in the order of the groups. */
function operationTypesNamed(text: string): InventoryEventType[] {
  const asked = movementsAsked(text);
  return OPERATION_GROUPS.flatMap(({ move, types }) => (asked.includes(move) ? types : []));
}

const USED_UP = russian`расход(?!ник)`;

/** The same for a question: what was written off is used up, too. «Расход муки» then has what «сколько муки ушло» has. */
export function operationTypesAsked(text: string): InventoryEventType[] {
  const types = operationTypesNamed(text);
  return says(text, USED_UP) && !types.includes('written_off') ? [...types, 'written_off'] : types;
}

/** «Сколько списали с карты»: from an account that is whatever was spent. */
export const ofAccount = (types: string[]): string[] =>
  types.includes('written_off') ? [...types, 'issued', 'consumed'] : types;

/** The movement types a request is limited to; null for all of them, undefined when it says nothing about them. */
export function parseEventTypeFilter(text: string): InventoryEventType[] | null | undefined {
  if (movementsAsked(text).length === 0) return undefined;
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
