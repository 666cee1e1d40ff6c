/*
 * Parses a message into the one shape that the card is drawn from. An entity card is tried first,
 * then an operation card; a text that is neither gives null. An open link in the text decides
 * which kind of record opens.
 */
import {
  type CardKind,
  isLocalRecordId,
  operationCardNote,
  parseEntityCard,
  parseOpenLink,
  parseOperationCard,
} from '../../core/records/cardText.ts';
import { readableQtyLine } from '../../core/records/readableQtyLine.ts';

export interface WorkCard {
  kind: CardKind;
  id: string | null;
  /**
   * Chooses icon and colour only; `kind` decides what opens.
   */
  look: CardKind | 'incoming' | 'outgoing';
  typeLabel: string;
  amount: string;
  title: string;
  meta: string;
  route: string;
  note: string;
  pending: boolean;
  error: string | null;
}

/** The piece of work that a message reports; null for an ordinary text. */
export function describeWorkCard(text: string, eventId?: string | null): WorkCard | null {
  const link = parseOpenLink(text);
  const record = parseEntityCard(text);
  if (record) {
    return { ...record, kind: link?.kind ?? record.kind, look: record.kind, amount: '', route: '', note: '' };
  }
  const operation = parseOperationCard(text);
  if (!operation) return null;
  // The link's id wins over the `eventId` passed in. With neither, the card has no id.
  const id = link?.id ?? eventId ?? null;
  // A line 'A · B · C' gives the amount 'A' and the title 'B · C'. With no separator the title
  // falls back to the raw line.
  const [amount, ...subject] = readableQtyLine(operation.qtyLine).split(' · ');
  return {
    kind: link?.kind ?? 'event',
    id,
    look: directionOf(operation.typeLabel),
    typeLabel: operation.typeLabel || 'Операция',
    amount,
    title: subject.join(' · ') || operation.qtyLine,
    meta: '',
    route: operation.route,
    note: operationCardNote(text),
    pending: isLocalRecordId(id),
    error: null,
  };
}

function directionOf(typeLabel: string): WorkCard['look'] {
  // Stems match in any case and ending. Outgoing is tested first, so it wins where a label holds
  // both; an unknown label stays a neutral 'event'.
  if (/выдач|расход|списан|потреб/i.test(typeLabel)) return 'outgoing';
  return /приход|поступ/i.test(typeLabel) ? 'incoming' : 'event';
}
