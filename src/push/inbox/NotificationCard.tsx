/*
 * Draws one notice as a list row: icon, title, time and text, plus answer buttons for a team
 * invitation. The row keeps no state; its texts come from noticeTexts, and presses go back to the
 * parent through callbacks. The kind of notice, looked up in notificationSpec, decides the icon
 * and its tone.
 */
import Bell from 'lucide-react/icons/bell';
import ChevronRight from 'lucide-react/icons/chevron-right';
import ListChecks from 'lucide-react/icons/list-checks';
import Package from 'lucide-react/icons/package';
import Users from 'lucide-react/icons/users';
import { DAY_AND_TIME, formatDate } from '../../core/i18n/formats.ts';
import { notificationSpec } from '../../core/navigation/notificationKinds.ts';
import type { PersonName } from '../../core/people/names.ts';
import { AnswerButtons } from '../../ui/controls/AnswerButtons.tsx';
import { mergeClassNames } from '../../ui/controls/classNames.ts';
import { CARD_TITLE_CLASS, ROW_TITLE_CLASS } from '../../ui/layout/surfaceClasses.ts';
import { isChatNotice, isTeamInvitation, type Notice } from './inboxRows.ts';
import { noticeTexts } from './noticeTexts.ts';

interface NotificationCardProps {
  /**
   * While it is undefined, noticeTexts leaves the stored full name in place; the short form
   * appears with the render that brings the person.
   */
  notice: Notice;
  /** Whom it tells of, once that is known. */
  actor?: PersonName;
  /**
   * Disables the answer buttons while an answer to this notice is under way, so that it is not
   * sent twice.
   */
  isAnswering: boolean;
  /**
   * Called from the title button, which an invitation does not have.
   */
  onOpen: () => void;
  onAnswer: (isAccepted: boolean) => void;
}

/** An invitation is answered in place; every other notice leads to what it is about. */
export function NotificationCard({ notice, actor, isAnswering, onOpen, onAnswer }: NotificationCardProps) {
  // Chooses between plain title with answer buttons and a title that is a button. It looks at
  // entity_type as well as type, whereas the icon goes by type alone.
  const isInvitation = isTeamInvitation(notice);
  const { title, body } = noticeTexts(notice, actor);
  return (
    <li className={mergeClassNames('group relative flex gap-3 pl-4', !isInvitation && 'hover:bg-text/4')}>
      <NoticeIcon type={notice.type} />
      <div className="min-w-0 flex-1 border-border/60 border-t py-3 pr-4 group-first:border-t-0">
        <div className="flex items-baseline justify-between gap-2">
          {isInvitation ? (
            <p className={CARD_TITLE_CLASS}>{title}</p>
          ) : (
            <button type="button" onClick={onOpen} className={ROW_TITLE_CLASS}>
              {title}
            </button>
          )}
          <time dateTime={notice.created_at} className="shrink-0 text-caption text-muted">
            {formatDate(Date.parse(notice.created_at), DAY_AND_TIME)}
          </time>
        </div>
        <div className="mt-px flex gap-2 text-muted leading-[1.35]">
          {/* A long message would push all other notices out of sight; its chat shows it whole. */}
          <p
            className={mergeClassNames(
              'min-w-0 flex-1 whitespace-pre-line wrap-anywhere',
              isChatNotice(notice) && 'line-clamp-3',
            )}
          >
            {body}
          </p>
          <ChevronRight size={18} aria-hidden className="-mr-1 mt-px shrink-0" />
        </div>
        {isInvitation && (
          <div className="mt-2.5">
            <AnswerButtons disabled={isAnswering} onAnswer={onAnswer} />
          </div>
        )}
      </div>
    </li>
  );
}

/** What waits for an answer stands out. */
function NoticeIcon({ type }: { type: string }) {
  // A type without a spec leaves all three undefined and ends up as a muted Bell.
  const { assignment, isInvitation, opens } = notificationSpec(type) ?? {};
  // The order matters: a kind that asks for an assignment shows ListChecks even if it is an
  // invitation too. An assignment that 'waits' is not asking.
  const asking = assignment === 'asks' ? ListChecks : isInvitation ? Users : null;
  // For example, a spec with assignment 'waits' that opens 'movement' has null in asking, so it
  // gets Package in the muted tone.
  const Icon = asking ?? (opens === 'movement' ? Package : Bell);
  const tone = asking ? 'bg-accent/12 text-accent-text' : 'bg-text/6 text-muted';
  return (
    <span className={`mt-3.5 grid size-9 shrink-0 place-items-center rounded-control ${tone}`}>
      <Icon size={18} aria-hidden />
    </span>
  );
}
