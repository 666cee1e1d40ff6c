/*
 * Draws a chat message either as plain text or as a button that opens the record it reports.
 * `describeWorkCard` decides which by parsing the text. For a card, `CardButton` picks the icon
 * and colours from its look and passes its kind, id and workspace to `useOpenRecord`, which
 * supplies the click handler and the busy state.
 */
import ArrowDownLeft from 'lucide-react/icons/arrow-down-left';
import ArrowLeftRight from 'lucide-react/icons/arrow-left-right';
import ArrowUpRight from 'lucide-react/icons/arrow-up-right';
import Bookmark from 'lucide-react/icons/bookmark';
import ChevronRight from 'lucide-react/icons/chevron-right';
import ListChecks from 'lucide-react/icons/list-checks';
import MapPin from 'lucide-react/icons/map-pin';
import TriangleAlert from 'lucide-react/icons/triangle-alert';
import type { ReactNode } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { stripOpenLink } from '../../core/records/cardText.ts';
import { LongText } from '../text/LongText.tsx';
import { CARD_TONES } from './cardTones.ts';
import { describeWorkCard, type WorkCard } from './describeWorkCard.ts';
import { useOpenRecord } from './useOpenRecord.ts';

/**
 * Indexed by the card's look, not by its kind: a movement opens as one kind of record but is drawn
 * by its direction. `as const` keeps each tone a literal, so that it can index `CARD_TONES`.
 */
const LOOKS = {
  task: { Icon: ListChecks, tone: 'accent' },
  problem: { Icon: TriangleAlert, tone: 'accent' },
  memory: { Icon: Bookmark, tone: 'accent' },
  incoming: { Icon: ArrowDownLeft, tone: 'success' },
  outgoing: { Icon: ArrowUpRight, tone: 'warning' },
  event: { Icon: ArrowLeftRight, tone: 'accent' },
} as const;

interface WorkMagicCardProps {
  /** The message's text without its stickers. */
  text: string;
  /** The workspace that the record must belong to. */
  workspaceId?: string | null;
  /** The movement that a posted operation brings along. */
  eventId?: string | null;
  /** The message's time and ticks, for the card's foot. */
  stamp?: ReactNode;
}

/** A message that reports work, as a card that opens its record. Any other text is drawn as it is. */
export function WorkMagicCard({ text, workspaceId, eventId, stamp }: WorkMagicCardProps) {
  // Null means that the text reports no work. The open link is then stripped, so the reader
  // doesn't see it in the message.
  const card = describeWorkCard(text, eventId);
  if (!card) {
    return (
      <span className="wrap-anywhere whitespace-pre-wrap">
        <LongText text={stripOpenLink(text)} />
      </span>
    );
  }
  return <CardButton card={card} workspaceId={workspaceId} stamp={stamp} />;
}

/**
 * A component of its own because hooks can't follow the early return above: `useOpenRecord` runs
 * only for messages that are cards.
 */
function CardButton({ card, workspaceId, stamp }: { card: WorkCard } & Omit<WorkMagicCardProps, 'text'>) {
  const { tx } = useLanguage();
  const { open, isOpening } = useOpenRecord(card.kind, card.id, workspaceId);
  const { Icon, tone } = LOOKS[card.look];
  // An error overrides the look's tone, so the icon and the amount both turn to the error colours
  // while the icon itself stays.
  const { chip } = CARD_TONES[card.error ? 'error' : tone];
  // A card with an error, or one still being written, can't be opened: the button is disabled and
  // the line inviting to open it is left out.
  const canOpen = !card.error && !card.pending;

  // The button is also disabled while opening, so a second click can't start the same work again.
  // The foot appears for a stamp alone too, so a card that can't be opened still shows its time.
  // An error takes the place of the pending notice, and the two don't show together.
  return (
    <button
      type="button"
      disabled={!canOpen || isOpening}
      aria-busy={isOpening}
      onClick={open}
      className="btn-press wrap-anywhere flex w-72 max-w-full flex-col gap-1.5 rounded-card border border-border bg-card p-3 text-left text-small shadow-card"
    >
      <span className="flex items-center gap-2">
        <span className={`grid size-7 shrink-0 place-items-center rounded-[8px] ${chip}`}>
          <Icon size={16} aria-hidden />
        </span>
        <span className="flex-1 font-medium text-muted">{tx(card.typeLabel)}</span>
        {card.amount && (
          <span className={`shrink-0 rounded-chip px-2 py-0.5 font-semibold ${chip}`}>{card.amount}</span>
        )}
      </span>
      <span className="font-semibold text-body">{card.title}</span>
      {card.meta && <span className="whitespace-pre-wrap text-muted">{card.meta}</span>}
      {card.route && (
        <span className="flex items-center gap-1.5 text-muted">
          <MapPin size={14} aria-hidden className="shrink-0" />
          {card.route}
        </span>
      )}
      {card.note && <span className="text-muted italic">{card.note}</span>}
      {card.error && <span className="text-danger">{card.error}</span>}
      {!card.error && card.pending && <span className="text-muted">{tx('записываю…')}</span>}
      {(canOpen || stamp) && (
        <span className="mt-0.5 flex items-center gap-1 border-border border-t pt-2">
          {canOpen && (
            <span className="flex items-center gap-1 font-semibold text-accent-text">
              {tx(isOpening ? 'Открываю…' : 'Открыть карточку')}
              <ChevronRight size={14} aria-hidden />
            </span>
          )}
          <span className="ml-auto">{stamp}</span>
        </span>
      )}
    </button>
  );
}
