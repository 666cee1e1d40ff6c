import { AMOUNT, amountPattern, readAmount } from '../../../core/text/amount.ts';
import { nameStems } from '../../../core/text/matchNames.ts';
import { normalizeText } from '../../../core/text/normalizeText.ts';
import { firstMatch, russian, says } from '../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../core/text/unitWords.ts';
import type { InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { parseStockMoveSentence } from '../requests/stockMove.ts';
import {
  asksToRecordOperation,
  extractQuotedNote,
  NOTE_MAX_LENGTH,
  startsWithInstruction,
} from '../requests/textExtractors.ts';
import type { InventoryEventDraft } from './eventDraft.ts';

const OPERATION = russian`операц|выдач|приход|расход|поступл|списан|перемещ`;
const CHANGE =
  '(?:(?:измени|исправь|поправь|поменяй|перепиши|допиши|уточни)(?:те)?|(?:измен|исправ|поправ)ить|поменять)';
const CHANGED =
  '(?:последн|эт[уо]|той |ту |операц|выдач|приход|расход|поступл|списан|перемещ|количеств|сумм|мест|примечан|описан)';
/** Each names what is wrong: «уточни у Петра и запиши выдачу» corrects nothing. */
const CORRECTIONS = [
  russian`\<${CHANGE}[:,]? (?:в )?${CHANGED}`,
  // «в последнем приходе 5 дрелей, исправь»
  russian`, ?${CHANGE}[.!]?$`,
  russian`\<напиши(?:те)? в (?:[а-яё]{2,12} )?операц`,
  russian`\<не то (?:колич|описан|мест)`,
  // «в операции 5 дрелей вместо 3»
  russian`операци[ию].{0,80} вместо\>`,
];

/** Whether the text corrects an operation that is already recorded. */
export function isEventEditRequest(text: unknown): boolean {
  return says(text, OPERATION) && CORRECTIONS.some((wording) => says(text, wording)) && !asksToRecordOperation(text);
}

/** The first kind that the text names, also in a longer word. */
const KINDS: readonly [string, RegExp][] = [
  ['written_off', /списан/],
  ['issued', /выдач/],
  ['received', /приход|поступ/],
  ['transferred', /перемещ/],
];
const ANY_AMOUNT = russian`${AMOUNT}`;
const THIS_ONE = /эту операц|этой операц|эту выдач|этот приход|в этой|в той/;

/** Which recent movement a correction means; null when several fit equally well, or none does. */
export function pickEventToEdit(movements: readonly InventoryEvent[], text: string): InventoryEvent | null {
  const events = movements.filter(({ id }) => id);
  const request = normalizeText(text);
  const [newest] = events;
  if (!newest) return null;
  const kind = KINDS.find(([, word]) => word.test(request))?.[0];
  if (request.includes('последн')) return lastOf(events, request, kind);

  const quantity = readAmount(request.match(ANY_AMOUNT)?.[0]);
  const scores = events.map((event) => scoreOf(event, request, kind, quantity));
  const best = Math.max(...scores);
  const leader = events[scores.indexOf(best)];
  const isTied = scores.filter((score) => score === best).length > 1;
  if (isTied && best >= 2) return null;
  if (best >= 3) return leader;

  const ofKind = events.filter((event) => kind && event.event_type === kind);
  if (ofKind.length === 1) return ofKind[0];
  return (best === 2 && leader === newest) || THIS_ONE.test(request) ? newest : null;
}

/** «последний приход молока» is the newest movement of that kind and item, not the newest of all. */
function lastOf(events: readonly InventoryEvent[], request: string, kind: string | undefined): InventoryEvent | null {
  const ofKind = events.filter((event) => !kind || event.event_type === kind);
  return ofKind.find((event) => namesItem(event, request)) ?? ofKind[0] ?? null;
}

const SHORTEST_STEM = 3;

function namesItem({ asset_name }: InventoryEvent, request: string): boolean {
  const said = nameStems(request).split(' ');
  return nameStems(asset_name ?? '')
    .split(' ')
    .some((word) => word.length >= SHORTEST_STEM && said.includes(word));
}

function scoreOf(event: InventoryEvent, request: string, kind: string | undefined, quantity: number | null): number {
  const holds = (text: string | null) => {
    const place = normalizeText(text);
    return place.length >= 2 && request.includes(place);
  };
  const nameScore = holds(event.asset_name) ? 4 : namesItem(event, request) ? 2 : 0;
  return (
    (kind && event.event_type === kind ? 3 : 0) +
    nameScore +
    (quantity !== null && quantity === Math.abs(event.quantity_change) ? 2 : 0) +
    (holds(event.source_location) ? 2 : 0) +
    (holds(event.target_location) ? 2 : 0)
  );
}

const CURRENCY = '(?:рублей|руб|₽)';
const NEW_QUANTITIES = [
  // «количество с 5 на 7»
  russian`(?:количеств[а-яё]{0,3}|сумм[а-яё]{0,3}|штук|шт) ?[:=]? ?(?:(?:с ${amountPattern('old')} (?:${CURRENCY} )?)?на )?${AMOUNT}`,
  // «исправь приход цемента на 15», but not «на 12 и цену на 90»
  russian`^(?:(?! на \d).){0,300} на ${AMOUNT} ?(?:${UNIT_WORD}|руб[а-яё]{0,4}|₽)?\.?$`,
  // «не 40, а 30»
  russian`\<не ${amountPattern('old')},? а ${AMOUNT}`,
  // «надо было 30»
  russian`^[^\d]{0,200}\<(?:было|надо|нужно|правильно|должно быть) ${AMOUNT}[^\d]{0,200}$`,
];
const NEW_ROUTE = russian`\<(?:со?|из) (?<source>.{1,120}?) (?:на|в) (?<target>.{1,120}?)(?:[.!?]|$)`;
const ONLY_NUMBER = russian`^[\d\s.,]{1,20}${CURRENCY}?$`;
const COMMAND = russian`^ ?(?:поправь|измени|исправь|допиши|уточни|перепиши) ?(?:последн[а-яё]{0,4} )?(?:операц|выдач|приход|списан|перемещ)[а-яё]{0,5}[:,\s]{0,9}`;
const POINTS_AT_EVENT = russian`^(?:последн|эту\>|этой\>)`;
/** «в операции количество на 5»: the field to change, not its new note. */
const NAMES_FIELD = russian`^(?:количеств|сумм|мест|(?:примечан\w{0,3}|кому|куда|откуда)$|не то\>)`;

/** The fields that a correction changes, possibly none. */
export function eventEditFromText(text: string): InventoryEventDraft {
  const move = parseStockMoveSentence(text);
  if (move) {
    return {
      event_type: move.eventType,
      quantity_change: move.qty,
      asset_name: move.assetHint,
      source_location: move.source,
      target_location: move.target,
    };
  }
  const changes: InventoryEventDraft = {};
  const note = extractQuotedNote(text);
  if (note && !says(note, NAMES_FIELD)) changes.note = note;

  const quantity = readAmount(firstMatch(text, NEW_QUANTITIES)?.groups?.amount);
  if (quantity) changes.quantity_change = quantity;

  const route = text.match(NEW_ROUTE)?.groups;
  if (route && !(quantity && says(route.source, ONLY_NUMBER))) {
    changes.source_location = route.source.trim();
    changes.target_location = route.target.trim();
  }
  return Object.keys(changes).length > 0 ? changes : noteLeftOver(text);
}

/** «поправь выдачу: забрал сам» → the note «забрал сам» */
function noteLeftOver(text: string): InventoryEventDraft {
  const note = text.replace(COMMAND, '').trim().slice(0, NOTE_MAX_LENGTH);
  const isOther = startsWithInstruction(note) || [POINTS_AT_EVENT, NAMES_FIELD].some((sign) => says(note, sign));
  return says(text, COMMAND) && note.length >= 3 && !isOther ? { note } : {};
}
