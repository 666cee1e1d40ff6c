/*
 * Draws one history entry as an article: a tinted domain icon, the title with its tags, the author
 * and the time, and a list of details that can unfold. It keeps no state of its own: the parent
 * says through a prop whether the details are open and is called back when the button is pressed.
 * The texts come ready-worded in the line, so only the date and the button's label are worded
 * here.
 */
import ChevronRight from 'lucide-react/icons/chevron-right';
import Clock from 'lucide-react/icons/clock';
import { formatDate } from '../../../core/i18n/formats.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { Tag, TONE_TEXT_CLASS } from '../../../ui/controls/Tag.tsx';
import type { HistoryLine } from './historyLines.ts';

/**
 * One object for all rows, as the wanted parts of the date don't depend on the line.
 */
const MOMENT: Intl.DateTimeFormatOptions = { day: 'numeric', month: 'short', hour: '2-digit', minute: '2-digit' };

export function HistoryRow({ line, open, onToggle }: { line: HistoryLine; open: boolean; onToggle: () => void }) {
  // `details` decides about the button and `open` alone about the list. An entry without details
  // thus gives the user no way to call `onToggle`.
  const { domain, action, title, details } = line;
  // `bg-current/10` takes the text colour at a tenth of its strength, so the one tone class
  // colours both the icon and the tile behind it.
  return (
    <article className="py-2 pr-1 pl-3">
      <div className="flex items-center gap-3">
        <span
          aria-hidden
          className={`grid size-9 shrink-0 place-items-center rounded-control bg-current/10 ${TONE_TEXT_CLASS[domain.tone]}`}
        >
          <domain.icon size={18} />
        </span>
        <div className="min-w-0 flex-1">
          <div className="flex flex-wrap items-center gap-x-1.5">
            <h3 className="line-clamp-3 max-w-full wrap-anywhere font-semibold">{title}</h3>
            <div className="flex flex-wrap gap-1.5">
              <Tag tone={action.tone}>{action.label}</Tag>
              <Tag>{domain.label}</Tag>
            </div>
          </div>
          {line.hasAmount && <p className="line-clamp-2 text-small wrap-anywhere">{line.summary}</p>}
          <p className="mt-0.5 flex items-center gap-1 text-caption text-muted">
            <span className="mr-1 truncate">{line.author}</span>
            <Clock size={12} aria-hidden className="shrink-0" />
            <time className="whitespace-nowrap">{formatDate(line.moment, MOMENT)}</time>
          </p>
        </div>
        {details.length > 0 && (
          <IconButton hint label={`${tx('Подробности')}: ${title}`} aria-expanded={open} onClick={onToggle}>
            <ChevronRight size={18} aria-hidden className={`transition-transform ${open ? 'rotate-90' : ''}`} />
          </IconButton>
        )}
      </div>
      {open && (
        <dl className="mt-2 mr-2 grid grid-cols-[auto_minmax(0,1fr)] gap-x-3 gap-y-1 rounded-control bg-sunken px-3 py-2 text-small">
          {details.map(({ label, value }) => (
            <div key={label + value} className="contents">
              <dt className="text-muted">{label}</dt>
              <dd className="wrap-anywhere">{value}</dd>
            </div>
          ))}
        </dl>
      )}
    </article>
  );
}
