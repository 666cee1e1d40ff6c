/*
 * Writes records and stock operations as lines of a message and reads them back. The formatters
 * and the parsers share the header, failure, saving and link patterns, so a change to one of these
 * affects messages that are already written. A message is split at its headers, and for text typed
 * by a person each part is cut again into the card and the words after it. Later changes work on
 * the text itself: a link is added or removed, a temporary id is replaced, a failure line is put
 * in or taken out.
 */
import { stripTaskNoteVudo } from '../tasks/materials/taskNote.ts';
import { trimText } from '../text/normalizeText.ts';
import { INVENTORY_EVENT_LABELS, isIncomingEventType, isOutgoingEventType } from '../warehouse/stockVocabulary.ts';

/**
 * Cards travel inside messages as plain lines: a header («Операция · Выдача»), what happened, and on the last line a
 * link that opens the record.
 */
const RECORD_LABELS = { task: 'Задача', problem: 'Проблема', memory: 'Память' } as const;

type RecordKind = keyof typeof RECORD_LABELS;
export type CardKind = RecordKind | 'event';

/** A line that begins any card. */
export const CARD_HEADER_PATTERN = /^(?:Задача|Проблема|Память|Операция) · /;
const RECORD_CARD_HEADER = /^(Задача|Проблема|Память) · (.+)$/;
const OPERATION_CARD_HEADER = /^Операция · (.+)$/;
/**
 * Without the g flag `test` keeps no position between calls, `match` gives the kind and the id,
 * and `stripOpenLink` takes out just the first link. An id can't contain square brackets.
 */
const OPEN_LINK_PATTERN = /\[\[open:(task|problem|memory|event):([^\][]+)\]\]/;

const FAILURE_START = 'не вышло · ';
const SAVING_LINE = 'записываю…';

const linesOf = (text: string): string[] => text.trim().split(/\r?\n/);
const joinLines = (lines: (string | false | null | undefined)[]): string => lines.filter(Boolean).join('\n');

/** The record exists only on the device, or is still being written. */
export const isLocalRecordId = (id: string | null | undefined): boolean => /^(?:local|tmp)-/.test(id ?? '');

export interface EntityCardInput {
  kind: RecordKind;
  title?: string | null;
  meta?: string | null;
  error?: string | null;
  /** The record is being saved. */
  pending?: boolean;
  id?: string | null;
}

export function formatEntityCard({ kind, title, meta, error, pending, id }: EntityCardInput): string {
  // A failure takes the place of the saving line, and a card with an id gets no saving line even
  // when it is pending. Parts that are empty leave no blank line.
  return joinLines([
    `${RECORD_LABELS[kind] ?? RECORD_LABELS.memory} · ${trimText(title) || 'без названия'}`,
    trimText(meta),
    trimText(error) ? FAILURE_START + trimText(error) : pending && !id && SAVING_LINE,
    id && openLink(kind, id),
  ]);
}

export interface OperationCardInput {
  eventType: string;
  quantity: number;
  unit?: string | null;
  assetName?: string | null;
  source?: string | null;
  target?: string | null;
  note?: string | null;
}

export function formatOperationCard(card: Partial<OperationCardInput>): string {
  const type = trimText(card.eventType);
  const label = Object.hasOwn(INVENTORY_EVENT_LABELS, type)
    ? INVENTORY_EVENT_LABELS[type as keyof typeof INVENTORY_EVENT_LABELS]
    : type || 'Операция';
  // The sign comes from the type of the event and not from the quantity, whose own sign is dropped
  // below: a write-off of −1.5 shows as −1.5 and an issue of 2 as −2. A type that is neither
  // incoming nor outgoing gets no sign, and a quantity that isn't a number counts as 0.
  const sign = isOutgoingEventType(type) ? '−' : isIncomingEventType(type) ? '+' : '';
  const amount = `${sign}${Math.abs(Number(card.quantity) || 0)} ${trimText(card.unit) || 'шт'}`;
  return joinLines([
    `Операция · ${label}`,
    `${amount} · ${trimText(card.assetName) || 'позиция'}`.replace(/\s+/g, ' '),
    formatEventRoute(type, card.source, card.target),
    stripTaskNoteVudo(card.note),
  ]);
}

/** «Склад → Иванов»; a write-off has only a source. */
export function formatEventRoute(
  eventType: string,
  source: string | null | undefined,
  target: string | null | undefined,
): string {
  const places = eventType === 'written_off' ? [source] : [source, target];
  return places.map(trimText).filter(Boolean).join(' → ');
}

export interface EntityCard {
  kind: RecordKind;
  typeLabel: string;
  title: string;
  meta: string;
  id: string | null;
  pending: boolean;
  error: string | null;
}

/** The first task, problem or memory card of a message. */
export function parseEntityCard(text: string): EntityCard | null {
  const lines = linesOf(text);
  const start = lines.findIndex((line) => RECORD_CARD_HEADER.test(line));
  if (start < 0) return null;

  const [, typeLabel, title] = lines[start].match(RECORD_CARD_HEADER) as RegExpMatchArray;
  const kind = (Object.keys(RECORD_LABELS) as RecordKind[]).find((key) => RECORD_LABELS[key] === typeLabel) ?? 'memory';
  const body = lines.slice(start + 1).map((line) => line.trim());
  const failure = body.find((line) => line.startsWith(FAILURE_START));
  // The meta has no mark of its own: it is the first line that isn't blank, a status or a link.
  const isMeta = (line: string) =>
    line && line !== SAVING_LINE && !line.startsWith(FAILURE_START) && !OPEN_LINK_PATTERN.test(line);
  // The search begins at the header, so a link in the words or cards before it isn't taken for
  // this card's.
  const id = parseOpenLink(lines.slice(start).join('\n'))?.id ?? null;
  return {
    kind,
    typeLabel,
    title: title.trim(),
    meta: body.find(isMeta) ?? '',
    id,
    pending: body.includes(SAVING_LINE) || isLocalRecordId(id),
    error: failure ? failure.slice(FAILURE_START.length).trim() : null,
  };
}

export interface OperationCard {
  typeLabel: string;
  qtyLine: string;
  route: string;
}

export function parseOperationCard(text: string): OperationCard | null {
  const lines = linesOf(text);
  const start = lines.findIndex((line) => OPERATION_CARD_HEADER.test(line));
  if (start < 0) return null;
  // Links and failure lines go first, since the remaining lines are told apart by position alone.
  // Header, quantity and link thus give an empty route.
  const [header, qtyLine, route = ''] = lines
    .slice(start)
    .filter((line) => !OPEN_LINK_PATTERN.test(line) && !line.startsWith(FAILURE_START));
  const typeLabel = header?.match(OPERATION_CARD_HEADER)?.[1].trim() ?? '';
  // A header with nothing after it is no card: «Операция · сегодня в семь» alone gives null.
  return qtyLine === undefined ? null : { typeLabel, qtyLine, route: route.trim() };
}

/** The note of an operation card: its fourth line. */
export const operationCardNote = (text: string): string => stripTaskNoteVudo(linesOf(stripOpenLink(text))[3]);

/** A message's spoken part and the cards that follow it. */
export function splitMessageCards(text: string): { say: string; cards: string[] } {
  const say: string[] = [];
  const cards: string[][] = [];
  for (const line of text.split(/\r?\n/)) {
    if (CARD_HEADER_PATTERN.test(line.trim())) cards.push([]);
    // Until the first header there is no card, and the line belongs to the words. After it each
    // line goes to the latest card, even if it is really somebody's words.
    (cards[cards.length - 1] ?? say).push(line);
  }
  return { say: say.join('\n').trim(), cards: cards.map((lines) => lines.join('\n').trim()) };
}

export interface MessagePiece {
  text: string;
  isCard: boolean;
}

/** The cards of a message that a person wrote, and the words before, between and after them. */
export function splitCardsAndWords(text: string): MessagePiece[] {
  const { say, cards } = splitMessageCards(text);
  const pieces: MessagePiece[] = [];
  for (const piece of [say, ...cards.flatMap(cutCard)]) {
    // A header alone doesn't make a card; the piece must also parse as one.
    const isCard = Boolean(parseEntityCard(piece) ?? parseOperationCard(piece));
    const last = pieces.at(-1);
    // Words next to words become one piece, so a line that only looked like a header returns to
    // the text before it.
    if (last && !last.isCard && !isCard) last.text = joinLines([last.text, piece]);
    else if (piece) pieces.push({ text: piece, isCard });
  }
  return pieces;
}

/** A card has few lines of its own, and its link comes last. The others are somebody's words. */
function cutCard(text: string): [card: string, words: string] {
  // The link marks the end of the card, and what follows it is words, even on the same line.
  const [link = ''] = text.match(OPEN_LINK_PATTERN) ?? [];
  const [before, ...after] = link ? text.split(link) : [text];
  const lines = linesOf(before);
  // After its header an operation has room for quantity, route and note, a record only for its
  // meta.
  let free = OPERATION_CARD_HEADER.test(lines[0]) ? 3 : 1;
  // Failure and saving lines don't use up the room. A blank line is never the card's own and
  // therefore ends it.
  const isOwn = (line: string) => line.startsWith(FAILURE_START) || line === SAVING_LINE || (line !== '' && free-- > 0);
  // The header at place 0 is skipped. For «Задача · Позвонить», «до пятницы», «возьмёшь?» the
  // second line uses the only room, so `end` is 2 and the question becomes words.
  const end = lines.findIndex((line, place) => place > 0 && !isOwn(line.trim()));
  const own = end < 0 ? lines : lines.slice(0, end);
  const others = end < 0 ? [] : lines.slice(end);
  // The link goes back to the card even if words stood between them; those words come before what
  // followed the link.
  return [joinLines([...own, link]), [...others, after.join('')].join('\n').trim()];
}

const openLink = (kind: CardKind, id: string): string => `[[open:${kind}:${id}]]`;

export function parseOpenLink(text: string): { kind: CardKind; id: string } | null {
  const match = text.match(OPEN_LINK_PATTERN);
  return match && { kind: match[1] as CardKind, id: match[2].trim() };
}

export const stripOpenLink = (text: string): string =>
  text
    .replace(OPEN_LINK_PATTERN, '')
    .replace(/\n{3,}/g, '\n\n')
    .trim();

export function withOpenLink(text: string, kind: CardKind, id: string | null | undefined): string {
  // The old link goes first, so repeated calls don't pile up links. With a blank id the card stays
  // without one.
  const card = stripOpenLink(text);
  return card && trimText(id) ? `${card}\n${openLink(kind, trimText(id))}` : card;
}

/** A record that was being saved has got its real id. */
function replaceOpenLinkId(text: string, oldId: string, newId: string): string {
  const [from, to] = [oldId.trim(), newId.trim()];
  // The colon and the brackets belong to the match, so "tmp-1" doesn't touch "tmp-12". The
  // replacement is a function because "$&" in a string would be expanded.
  return from && to ? text.replaceAll(`:${from}]]`, () => `:${to}]]`) : text;
}

/** A card that failed opens nothing. */
export function appendFailureLine(text: string, reason?: string | null): string {
  const card = stripOpenLink(text);
  // A card keeps its first reason, but its link is gone in this case too.
  if (linesOf(card).some((line) => line.startsWith(FAILURE_START))) return card;
  return `${card}\n${FAILURE_START}${trimText(reason) || 'не вышло'}`;
}

/** What failed has succeeded at the next try. */
export const removeFailureLine = (text: string): string =>
  text
    .split('\n')
    .filter((line) => !line.startsWith(FAILURE_START))
    .join('\n');

/** Gives a message's card its real id, or puts the new card in the place of the old one. */
export function replaceCardInMessage(message: string, oldId: string, newId: string, newCard = ''): string {
  // If the old id still stands in the message, the text is changed in place and `newCard` isn't
  // used.
  if (oldId.trim() && newId.trim() && message.includes(oldId.trim())) {
    return replaceOpenLinkId(message, oldId, newId).replaceAll(`\n${SAVING_LINE}`, '');
  }
  if (!newCard) return message;
  const { say, cards } = splitMessageCards(message);
  const id = parseOpenLink(newCard)?.id;
  // Cards with the new card's id are left out so that it doesn't appear twice. The others keep
  // their order, and the new card comes last.
  const others = cards.filter((card) => !id || parseOpenLink(card)?.id !== id);
  return [say, ...others, newCard].filter(Boolean).join('\n\n');
}
