/*
 * Turns Russian phrases and assistant payloads into planned stock movements. One path tries
 * whole-line patterns on a text and takes a single item; another cuts the request after
 * «подготовь» into several items that share one operation; a third reads named payload fields. The
 * two text paths end in the same check of quantity and name, and all three map operation words
 * through one function and fall back to 'issued'.
 */
import { AMOUNT, readAmount } from '../../text/amount.ts';
import { normalizeText, singleSpaced, trimText } from '../../text/normalizeText.ts';
import { russian, textAfter } from '../../text/russianPattern.ts';
import { PIECE_WORD } from '../../text/unitWords.ts';
import { isResourceOp, type ResourceLine, type ResourceOp } from './resourceLine.ts';

export type ParsedResource = Pick<ResourceLine, 'qty' | 'assetName' | 'op'>;

const PREPARE = '\\<подготов(?:ить|ь)?';
const UNIT = `(?:${PIECE_WORD} )?`;
/**
 * Lazy, so each form must put something after it; otherwise the name would stop at its first
 * character.
 */
const NAME = '(?<name>[^\\r\\n]{1,200}?)';
/**
 * Stems without endings. «перемещ» is not among them, so only the first form, which spells out its
 * own group, reads it as an operation.
 */
const OPERATION = '(?<op>выдач|списан|приход)';
const TRANSFER = '\\<(?:перевезти|перевези|доставить|доставь|передать|передай|отправить|отправь)';
/** The name ends before a place («на склад») or with its line. */
const PLACE_OR_END = '(?= (?:с|из|на|в)(?:\\s|$)|[\\r\\n]|$)';

/** The ways to write one line of materials; the first that fits counts. */
const LINE_FORMS = [
  russian`${PREPARE} ${AMOUNT} ${UNIT}${NAME} на (?<op>выдач|списан|приход|перемещ)`,
  russian`${AMOUNT} ?[×xх] ?${NAME} ?· ?${OPERATION}`,
  russian`${AMOUNT} ${NAME} на ${OPERATION}`,
  russian`(?<transfer>${TRANSFER}) ${AMOUNT} ${UNIT}${NAME}${PLACE_OR_END}`,
  russian`${PREPARE} ${AMOUNT} ${UNIT}${NAME}${PLACE_OR_END}`,
];

/** «подготовь 5 досок на списание», «2 × Кабель · Выдача», «перевези 5 досок на склад». */
export function parseResourceLine(text: string): ParsedResource | null {
  const match = LINE_FORMS.map((form) => text.match(form)).find(Boolean);
  if (!match?.groups) return null;
  const { amount, name, op } = match.groups;
  // A transfer verb inside the matched text outranks the operation word, wherever in the match it
  // stands.
  const isTransfer = match.groups.transfer || russian`${TRANSFER}`.test(match[0]);
  return resourceOf(amount, beforePlace(cleanQuotedName(name)), isTransfer ? 'transferred' : eventTypeFromWord(op));
}

const PREPARE_START = russian`\<подготов(?:ить|ь)\s`;
const OPERATION_END = russian` на (?<op>(?:выдач|списан|приход|перемест|перемещ)\w{0,9})\s{0,9}$`;
const LISTED_ITEM = russian`^${AMOUNT} (?<name>.{1,200})$`;
/**
 * The lookahead leaves the second digit unread, so a comma right after it can match too, as in
 * «1,2,3».
 */
const DECIMAL_COMMA = /(\d),(?=\d)/g;
const KEPT_COMMA = '\u0000';

export interface PrepareList {
  heading: string;
  lines: ParsedResource[];
}

/** «подготовь 2,5 кг гвоздей и 3 доски на списание»: several items after one verb. */
export function parsePrepareList(text: string): PrepareList | null {
  const start = text.match(PREPARE_START);
  if (!start) return null;
  const request = textAfter(start).trim();
  const ending = request.match(OPERATION_END);
  const op = eventTypeFromWord(ending?.groups?.op) ?? 'issued';
  const list = ending ? request.slice(0, ending.index) : request;

  const firstNumber = list.search(/\d/);
  if (firstNumber < 0) return null;
  // Decimal commas are swapped out before the split and put back in each piece, so «2,5 кг гвоздей
  // и 3 доски» gives two pieces, not three.
  const lines = list
    .slice(firstNumber)
    .replace(DECIMAL_COMMA, `$1${KEPT_COMMA}`)
    .split(/\s*,\s*|\s+и\s+/i)
    .flatMap((piece) => {
      const { amount, name } = piece.replaceAll(KEPT_COMMA, ',').trim().match(LISTED_ITEM)?.groups ?? {};
      // The empty array removes a piece that has no leading number, an amount that is not above
      // zero, or a name of one character.
      return (amount && resourceOf(amount, cleanQuotedName(name), op)) || [];
    });
  return lines.length > 0 ? { heading: list.slice(0, firstNumber).trim(), lines } : null;
}

/** A line of materials as an action of the assistant names it. */
export function resourceLineFromPayload(payload: Record<string, unknown>): ResourceLine | null {
  const op = payload.event_type ?? payload.op;
  const qty = Number(payload.quantity ?? payload.qty);
  const assetName = trimText(payload.asset_name) || trimText(payload.assetName);
  // Written as a negation so that NaN, from a missing or unreadable quantity, is refused too; a
  // plain test for zero or less would let it pass.
  if (!(qty > 0) || assetName.length < 2) return null;
  // A known movement code is kept, a Russian word is mapped to its code, and anything else becomes
  // 'issued'. No key is set.
  return {
    qty,
    assetName,
    assetId: trimText(payload.asset_id) || null,
    op: isResourceOp(op) ? op : (eventTypeFromWord(trimText(op)) ?? 'issued'),
    source: trimText(payload.source_location) || trimText(payload.source),
    target: trimText(payload.target_location) || trimText(payload.target),
    reason: trimText(payload.reason),
  };
}

/** The movement that a Russian word names. */
function eventTypeFromWord(word: string | null | undefined): ResourceOp | null {
  const text = normalizeText(word);
  if (text.includes('выдач')) return 'issued';
  if (text.includes('списан')) return 'written_off';
  if (/приход|поступлен/.test(text)) return 'received';
  return /перемест|перемещ/.test(text) ? 'transferred' : null;
}

export const cleanQuotedName = (text: string): string => singleSpaced(text.replace(/[«»"]/g, ''));

/**
 * The outer trim matters for an empty heading, which gives just «Подготовить».
 */
export const prepareTaskTitle = (heading: string): string => `Подготовить ${heading.trim()}`.trim();

function resourceOf(amount: string, assetName: string, op: ResourceOp | null): ParsedResource | null {
  const qty = readAmount(amount) ?? 0;
  return qty > 0 && assetName.length > 1 ? { qty, assetName, op: op ?? 'issued' } : null;
}

/** «досок на склад» names the boards. */
const beforePlace = (name: string): string =>
  ['с', 'из', 'на', 'в'].reduce((rest, preposition) => rest.split(` ${preposition} `, 1)[0], name).trim();
