/*
 * Draws the history of a card as a vertical line of dots, one for each entry. `ActivityTimeline`
 * relies on the order of its entries to tell each `TimelineEntry` whether it is the newest or the
 * last, and the entry turns the logged action, details and author into text in the current
 * language.
 */
import { activityActionLabel } from '../../core/activity/activityLabels.ts';
import { type ActivityLogEntry, activityDetailItems, activityTitle } from '../../core/activity/describeActivity.ts';
import { formatDate, MOSCOW_MOMENT } from '../../core/i18n/formats.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { formatDisplayName } from '../../core/people/names.ts';

interface ActivityTimelineProps {
  /** The card's entries, newest first. */
  entries: readonly ActivityLogEntry[];
  /** It stands in a section that has the title already. */
  untitled?: boolean;
}

/**
 * The entries aren't sorted here: index 0 is taken for the newest, so a list in another order
 * would highlight the wrong one. An empty list shows a short notice instead.
 */
export function ActivityTimeline({ entries, untitled = false }: ActivityTimelineProps) {
  const { tx } = useLanguage();
  return (
    <section>
      {!untitled && <h3 className="mb-3 font-semibold">{tx('История изменений')}</h3>}
      {entries.length === 0 && <p className="text-faint">{tx('Истории пока нет')}</p>}
      <ol>
        {entries.map((entry, index) => (
          <TimelineEntry key={entry.id} entry={entry} isNewest={index === 0} isLast={index === entries.length - 1} />
        ))}
      </ol>
    </section>
  );
}

interface TimelineEntryProps {
  entry: ActivityLogEntry;
  /**
   * Gives the entry an accented dot and lets it show its title; older entries leave the title out.
   */
  isNewest: boolean;
  /**
   * Leaves out the line below the dot, as no entry follows. A sole entry is both newest and last.
   */
  isLast: boolean;
}

function TimelineEntry({ entry, isNewest, isLast }: TimelineEntryProps) {
  const { tx, lang } = useLanguage();
  // A label 'A' with the value 'B' becomes 'A: B'. The pairs are later joined into one paragraph,
  // which is left out when there are none.
  const details = activityDetailItems(entry.details, lang).map(({ label, value }) => `${label}: ${value}`);
  return (
    <li className="relative pb-4 pl-6 last:pb-0">
      <span
        aria-hidden
        className={`absolute top-1.5 left-0.5 size-2.5 rounded-full ${isNewest ? 'bg-accent ring-4 ring-accent/18' : 'bg-border'}`}
      />
      {!isLast && <span aria-hidden className="absolute top-5 bottom-0 left-[6px] w-px bg-border" />}
      <p className="font-medium">{tx(activityActionLabel(entry.action))}</p>
      {isNewest && entry.title && <p className="text-small wrap-anywhere">{activityTitle(entry, lang)}</p>}
      {details.length > 0 && <p className="text-muted text-small wrap-anywhere">{details.join(' · ')}</p>}
      <p className="mt-0.5 text-caption text-faint">
        <time dateTime={entry.created_at}>{moscowTime(entry.created_at)}</time>
        {entry.author_name && ` · ${formatDisplayName(entry.author_name)}`}
      </p>
    </li>
  );
}

/**
 * Serves the visible text only; the `dateTime` attribute keeps the moment as it was logged.
 */
const moscowTime = (moment: string): string => formatDate(new Date(moment), MOSCOW_MOMENT);
