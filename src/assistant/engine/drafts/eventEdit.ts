import { type AssigneeCandidate, peopleCalled } from '../../../core/tasks/assignees/assigneeMatching.ts';
import { AMOUNT, amountPattern, readAmount } from '../../../core/text/amount.ts';
import { nameStems } from '../../../core/text/matchNames.ts';
import { normalizeText } from '../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { firstMatch, russian, says, textAfter } from '../../../core/text/russianPattern.ts';
import { ANY_UNIT, UNIT_WORD } from '../../../core/text/unitWords.ts';
import type { StockMoveType } from '../../../core/warehouse/movementTable.ts';
import { movementWords } from '../../../core/warehouse/movementWords.ts';
import type { Asset, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import {
  asksToRecordOperation,
  extractQuotedNote,
  NOTE_MAX_LENGTH,
  startsWithInstruction,
} from '../requests/textExtractors.ts';
import type { InventoryEventDraft } from './eventDraft.ts';

const calledSo = (type?: StockMoveType): string => movementWords(['cases'], type);
/** What moves money alone. */
const PAYMENT = '(?:расход|платеж|оплат|трат)[а-яё]{0,4}';
const TRANSFER = 'перевод[а-яё]{0,3}';
/** «Операция», «выдачу», «в приходе» */
const OPERATION = `(?:операц[а-яё]{0,4}|${calledSo()}|${PAYMENT}|${TRANSFER})`;
const NAMES_OPERATION = russian`\<${OPERATION}`;
const CHANGE =
  '(?:(?:измени|исправь|поправь|поменяй|перепиши|допиши|уточни)(?:те)?|(?:измен|исправ|поправ)ить|поменять)';
const CHANGED = `(?:последн|эт[уо]|той |ту |${OPERATION}|количеств|сумм|мест|примечан|описан)`;
/** Each names what is wrong: «уточни у Петра и запиши выдачу» corrects nothing. */
const CORRECTIONS = [
  russian`\<${CHANGE}[:,]? (?:в )?(?:(?:мо|сво)[а-яё]{1,2} )?${CHANGED}`,
  // «в последнем приходе 5 дрелей, исправь»
  russian`, ?${CHANGE}[.!]?$`,
  russian`\<напиши(?:те)? в (?:[а-яё]{2,12} )?операц`,
  russian`\<не то (?:колич|описан|мест)`,
  // «в операции 5 дрелей вместо 3»
  russian`операци[ию].{0,80} вместо\>`,
];

/** Whether the text corrects an operation that is already recorded. */
export function isEventEditRequest(text: unknown): boolean {
  return (
    says(text, NAMES_OPERATION) && CORRECTIONS.some((wording) => says(text, wording)) && !asksToRecordOperation(text)
  );
}

type Book = 'goods' | 'money';

interface Kind {
  word: RegExp;
  types: readonly string[];
  /** Operations of two movements, which are called otherwise than either of them. */
  halves?: InventoryEvent['half_of'];
  /** What moves so, unless the text says otherwise. */
  book?: Book;
}

/** The first kind that the text names. */
const KINDS: readonly Kind[] = [
  { word: russian`\<${calledSo('written_off')}`, types: ['written_off'] },
  { word: russian`\<${calledSo('issued')}`, types: ['issued'], book: 'goods' },
  { word: russian`\<${PAYMENT}\>`, types: ['issued', 'consumed'], halves: 'payment', book: 'money' },
  { word: russian`\<${calledSo('received')}`, types: ['received'] },
  { word: russian`\<${calledSo('transferred')}`, types: ['transferred'], halves: 'relocation', book: 'goods' },
  { word: russian`\<${TRANSFER}\>`, types: [], halves: 'transfer' },
];
const MONEY = russian`\<(?:сумм|деньг|денег|денеж|зарплат|аванс|касс|счет|долг|оплат)|руб|₽`;
const GOODS = russian`\<(?:количеств|товар)|\d ?${UNIT_WORD}`;
const ANY_AMOUNT = russian`${AMOUNT}`;
const THIS_ONE = russian`\<эт(?:у|ой|от|о) ${OPERATION}|в этой|в той`;

/** What tells one movement from another beside its own row. */
export interface KnownBeside {
  speakerId?: string;
  assets?: readonly Asset[];
  assignees?: readonly AssigneeCandidate[];
}

const BY_SOMEBODY = /операци[юи] (?<who>[А-ЯЁ][а-яё]{2,20})/;

/** «Последняя операция» is the speaker's own, «последняя операция Олега» is his. */
function authorOf(text: string, { speakerId, assignees = [] }: KnownBeside): string | undefined {
  const who = text.match(BY_SOMEBODY)?.groups?.who;
  const called = who ? peopleCalled(who, assignees, ({ name, label }) => name ?? label) : [];
  return called.length === 1 ? called[0].id : speakerId;
}

const LAST = russian`последн`;

/** «Последняя операция»: that of whoever speaks. */
export const meansLastEvent = (text: string): boolean => says(text, LAST);

/** Which recent movement a correction means; null when several fit equally well, or none does. */
export function pickEventToEdit(
  movements: readonly InventoryEvent[],
  text: string,
  known: KnownBeside = {},
): InventoryEvent | null {
  const events = movements.filter(({ id }) => id);
  const request = normalizeText(text);
  const kind = KINDS.find(({ word }) => word.test(request));
  const author = authorOf(text, known);
  // One that waits on the device has nobody's name yet.
  const own = events.filter(({ user_id: by = known.speakerId }) => by === author);
  const book = says(text, MONEY) ? 'money' : says(text, GOODS) ? 'goods' : undefined;
  const isUsual = isOfBook(book ?? kind?.book, known.assets);
  if (meansLastEvent(text)) {
    const ofKind = (some: readonly InventoryEvent[]) => some.filter((event) => isOfKind(event, kind));
    // «Последний приход молока» may be a colleague's when nobody else has brought any; all else is one's own.
    const candidates = [...ofKind(own), ...ofKind(events)];
    const named = candidates.map((event) => wordsNamed(event, text));
    const most = Math.max(...named);
    if (most > 0) return candidates[named.indexOf(most)];
    return ofKind(own).find(isUsual) ?? ofKind(own).find(isOfBook(book, known.assets)) ?? null;
  }
  const newest = own.find(isUsual) ?? events[0];
  if (!newest) return null;

  const quantity = readAmount(request.match(ANY_AMOUNT)?.[0]);
  const scores = events.map((event) => scoreOf(event, request, kind, quantity));
  const best = Math.max(...scores);
  const leader = events[scores.indexOf(best)];
  const isTied = scores.filter((score) => score === best).length > 1;
  if (isTied && best >= 2) return null;
  if (best >= 3) return leader;

  const ofKind = events.filter((event) => isOfKind(event, kind));
  if (kind && ofKind.length === 1) return ofKind[0];
  return (best === 2 && leader === newest) || says(request, THIS_ONE) ? newest : null;
}

const isOfKind = ({ event_type, half_of: half }: InventoryEvent, kind?: Kind): boolean =>
  !kind || (half ? kind.halves === half : kind.types.includes(event_type));

const isOfBook =
  (book?: Book, assets: readonly Asset[] = []) =>
  ({ asset_id, deleted_item }: InventoryEvent): boolean => {
    const item = assets.find(({ id }) => id === asset_id) ?? deleted_item;
    return !book || !item || (item.kind === 'goods') === (book === 'goods');
  };

const SHORTEST_STEM = 3;

/** How many words of the item's name the text says. A number alone is none: «на 500» is no «Контейнер 500 мл». */
function wordsNamed({ asset_name }: InventoryEvent, text: string): number {
  const amount = newAmountIn(text)?.written.split(' ') ?? [];
  const said = nameStems(text)
    .split(' ')
    .filter((word) => !amount.includes(word));
  const named = nameStems(asset_name ?? '')
    .split(' ')
    .filter((word) => said.includes(word));
  return named.some((word) => word.length >= SHORTEST_STEM && /\D/.test(word)) ? named.length : 0;
}

function scoreOf(event: InventoryEvent, request: string, kind: Kind | undefined, quantity: number | null): number {
  const holds = (text: string | null) => {
    const place = normalizeText(text);
    return place.length >= 2 && request.includes(place);
  };
  const nameScore = holds(event.asset_name) ? 4 : wordsNamed(event, request) > 0 ? 2 : 0;
  return (
    (kind && isOfKind(event, kind) ? 3 : 0) +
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
  // «исправь последнюю операцию: 5500», «… операцию с мукой: 1 кг», «… выдачу муки: 1 кг»
  russian`${OPERATION}(?: [^:,]{2,60})?[:,] ?${AMOUNT} ?(?:${UNIT_WORD}|руб[а-яё]{0,4}|₽)?[.!]?$`,
  // «не 40, а 30»
  russian`\<не ${amountPattern('old')},? а ${AMOUNT}`,
  // «надо было 30»
  russian`^[^\d]{0,200}\<(?:было|надо|нужно|правильно|должно быть) ${AMOUNT}[^\d]{0,200}$`,
  // «исправь последнюю: выдал 5 дрелей»
  russian`\<${movementWords(['order', 'told'])} ${AMOUNT}`,
];
const NEW_ROUTE = russian`\<(?:со?|из) (?<source>.{1,120}?) (?:на|в) (?<target>.{1,120}?)(?:[.!?]|$)`;
/** «Не из кассы, а со Сбера», «не Петру, а Глебу»: without a preposition, only a capital sets people apart from goods. */
export const OTHER_PLACES = [
  russian`\<не (?:со?|из|от|во?|на) [^,]{2,60}, а (?<way>со?|из|от|во?|на) (?<place>.{2,120}?)(?:[.!?]|$)`,
  /(?:^|[ :,])не [А-ЯЁ][а-яё]+(?: [А-ЯЁ][а-яё]+)?(?:[уюе]|[ое]й), а (?<place>[А-ЯЁ][а-яё]+(?: [А-ЯЁ][а-яё]+)?(?:[уюе]|[ое]й))(?:[.!?]|$)/,
];
/** «исправь последнюю выдачу: на Садовую», «… выдачу: Анне Беловой» */
const OTHER_TARGET =
  /(?:выдач|перемещен)[а-яё]{1,3}(?: [^:]{2,60})?: (?:(?:на|во?) (?<place>[А-ЯЁ].{1,120}?)|(?<person>[А-ЯЁ][а-яё]+(?: [А-ЯЁ][а-яё]+)?(?:[уюе]|[ое]й)))[.!]?$/;
const LEAVES_FROM = russian`^(?:со?|из|от)$`;
const ONLY_AMOUNT = russian`^${AMOUNT} ?(?:${ANY_UNIT}|${CURRENCY})?$`;
const COMMAND = russian`^ ?(?:поправь|измени|исправь|допиши|уточни|перепиши) ?(?:последн[а-яё]{0,4} )?${OPERATION}[:,\s]{0,9}`;
const POINTS_AT_EVENT = russian`^(?:последн|эту\>|этой\>)`;
/** «в операции количество на 5»: the field to change, not its new note. */
const NAMES_FIELD = russian`^(?:количеств|сумм|мест|(?:примечан\w{0,3}|кому|куда|откуда)$|не то\>)`;

/** «На 950 и примечание: масло» */
const NOTE_BEHIND = russian`,?(?: и)? (?:описани[ея]|примечани[ея])\>.{0,${NOTE_MAX_LENGTH}}$`;

/** How much it was really, and the text from there on, which tells the unit. */
export function newAmountIn(text: string): { written: string; counted: string } | null {
  const said = numeralsToDigits(text);
  const found = firstMatch(said, NEW_QUANTITIES) ?? firstMatch(said.replace(NOTE_BEHIND, ''), NEW_QUANTITIES);
  const written = found?.groups?.amount;
  return written ? { written, counted: found[0].slice(found[0].lastIndexOf(written)) + textAfter(found) } : null;
}

/** The fields that a correction changes, possibly none. */
export function eventEditFromText(text: string): InventoryEventDraft {
  const changes: InventoryEventDraft = {};
  const note = extractQuotedNote(text);
  if (note && !says(note, NAMES_FIELD)) changes.note = note;

  const quantity = readAmount(newAmountIn(text)?.written);
  if (quantity) changes.quantity_change = quantity;

  const { way, place } = firstMatch(text, OTHER_PLACES)?.groups ?? {};
  const route = text.match(NEW_ROUTE)?.groups;
  if (place) {
    changes[says(way, LEAVES_FROM) ? 'source_location' : 'target_location'] = place.trim();
  } else if (route && ![route.source, route.target].some((said) => says(numeralsToDigits(said), ONLY_AMOUNT))) {
    changes.source_location = route.source.trim();
    changes.target_location = route.target.trim();
  }
  if (Object.keys(changes).length > 0) return changes;
  const target = text.match(OTHER_TARGET)?.groups;
  return target ? { target_location: target.place ?? target.person } : noteLeftOver(text);
}

/** «поправь выдачу: забрал сам» → the note «забрал сам» */
function noteLeftOver(text: string): InventoryEventDraft {
  const note = text.replace(COMMAND, '').trim().slice(0, NOTE_MAX_LENGTH);
  const isOther = startsWithInstruction(note) || [POINTS_AT_EVENT, NAMES_FIELD].some((sign) => says(note, sign));
  return says(text, COMMAND) && note.length >= 3 && !isOther ? { note } : {};
}
