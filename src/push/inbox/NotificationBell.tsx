/*
 * Shows the bell with its dropdown and joins the hooks behind them. useInbox supplies the listed
 * notices, useActors adds the people they tell of, and useInboxActions works on that same list and
 * closes the dropdown once a notice is opened or answered. Whether the dropdown is open is state
 * of the bell, switched by the button, by those actions and by window events.
 */
import Bell from 'lucide-react/icons/bell';
import { useRef, useState } from 'react';
import { useWindowEvents } from '../../core/events/useWindowEvents.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { useLoader } from '../../core/live/useLoader.ts';
import { fetchProfileNameRows, type ProfileNameRow } from '../../core/people/profileRows.ts';
import { distinctIds } from '../../core/records/ids.ts';
import { IconButton } from '../../ui/controls/IconButton.tsx';
import { ListState } from '../../ui/layout/ListState.tsx';
import { EmptyState } from '../../ui/text/EmptyState.tsx';
import { InboxDropdown } from './InboxDropdown.tsx';
import type { Notice } from './inboxRows.ts';
import { NotificationCard } from './NotificationCard.tsx';
import { useInbox } from './useInbox.ts';
import { useInboxActions } from './useInboxActions.ts';

/** The bell in the frame's header, with the list of unread notices under it. */
export function NotificationBell({ userId }: { userId: string }) {
  const { tx } = useLanguage();
  // InboxDropdown uses this button twice: to find the header it hangs under, and to leave presses
  // on the bell out of its outside presses. Without that exception a press would close the
  // dropdown in the capture phase, before the button's own click handler runs.
  const bell = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const inbox = useInbox(userId);
  const actors = useActors(inbox.notices);
  const close = () => setIsOpen(false);
  // Shows the rows at hand at once and reads them anew alongside. Called while already open, it
  // just reloads.
  const open = () => {
    setIsOpen(true);
    void inbox.reload();
  };
  const actions = useInboxActions(userId, inbox, close);
  useWindowEvents({ 'open-notification-bell': open, navigate: close });

  const title = tx('Уведомления');
  // The inbox is cut at INBOX_SIZE, so with 60 unread notices the label says 40 at most.
  const count = inbox.notices.length;
  return (
    <>
      <IconButton
        ref={bell}
        label={count > 0 ? `${title}, ${count}` : title}
        title={title}
        aria-expanded={isOpen}
        data-tour="notification-bell"
        onClick={isOpen ? close : open}
        className="relative aria-expanded:text-accent-text"
      >
        <Bell size={22} aria-hidden />
        {count > 0 && (
          <span className="avatar-pulse absolute top-2.5 right-2.75 size-2 rounded-full bg-danger ring-2 ring-card" />
        )}
      </IconButton>
      <InboxDropdown open={isOpen} onClose={close} bellRef={bell}>
        <div className="flex h-12 shrink-0 items-center justify-between pl-4">
          <h2 className="font-bold text-heading sm:font-semibold sm:text-title">{title}</h2>
          {count > 0 && (
            <button
              type="button"
              onClick={actions.readAll}
              className="min-h-11 px-4 font-semibold text-accent-text text-small"
            >
              {tx('Прочитать все')}
            </button>
          )}
        </div>
        <div className="min-h-0 overflow-y-auto overscroll-contain pb-1.5 *:[[role=status]]:mx-4">
          <ListState
            list={inbox}
            isEmpty={count === 0}
            empty={<EmptyState icon={<Bell size={28} className="opacity-60" />} title={tx('Нет уведомлений')} />}
          >
            <ul>
              {inbox.notices.map((notice) => (
                <NotificationCard
                  key={notice.id}
                  notice={notice}
                  actor={actors.get(notice.actor_id ?? '')}
                  isAnswering={actions.answeringIds.has(notice.id)}
                  onOpen={() => actions.openNotification(notice)}
                  onAnswer={(isAccepted) => actions.answerInvite(notice, isAccepted)}
                />
              ))}
            </ul>
          </ListState>
        </div>
      </InboxDropdown>
    </>
  );
}

/**
 * Whom the notices tell of, by id. Each message of a chat takes the place of the notice before it, whose author is known.
 */
function useActors(notices: readonly Notice[]) {
  // One map for the life of the component, filled in place. People stay in it after their notices
  // are gone, so they need no second fetch.
  const [known] = useState(() => new Map<string, ProfileNameRow>());
  // Sorted, so that the key depends on who is listed and not on the order of notices: b, a and a,
  // b both give notice-actors-a,b.
  const ids = distinctIds(notices.map(({ actor_id }) => actor_id)).sort();
  useLoader({
    key: ids.length > 0 ? `notice-actors-${ids.join()}` : null,
    async read() {
      // Asks just for people not in the map yet. With a known and b new, the key names both but b
      // alone is fetched.
      const people = await fetchProfileNameRows(ids.filter((id) => !known.has(id)));
      for (const person of people) known.set(person.id, person);
      return people;
    },
  });
  // The loader's own data holds the latest fetch alone, while the map holds everybody fetched so
  // far.
  return known;
}
