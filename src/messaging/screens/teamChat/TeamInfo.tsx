/*
 * Shows the details of a shared space: faces, number of people, description, a way to the settings
 * and the list of members. The content is built once and put either into a card beside the chat or
 * into a drawer. The host owns whether it is open and decides what a press on a member does.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { navigate } from '../../../core/navigation/views.ts';
import { formatMemberCount } from '../../../core/people/teamFaces.ts';
import type { Workspace } from '../../../core/workspace/workspaceContext.ts';
import { Avatar } from '../../../ui/avatar/Avatar.tsx';
import { DetailDrawer } from '../../../ui/cards/DetailDrawer.tsx';
import { Button } from '../../../ui/controls/Button.tsx';
import { CloseButton } from '../../../ui/dialogs/CloseButton.tsx';
import { SURFACE_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { DisplayName } from '../../../ui/text/DisplayName.tsx';
import type { SpacePerson } from '../../data/chatLists.ts';
import { facesOf, SpaceFaces, spaceKindLabel } from '../SpaceFaces.tsx';

interface TeamInfoProps {
  open: boolean;
  /** A card in the column beside the chat, where there is room for one; otherwise a drawer. */
  beside: boolean;
  onClose: () => void;
  space: Workspace;
  people: readonly SpacePerson[];
  /**
   * Marks the user's own row, which is listed but disabled.
   */
  userId: string;
  /**
   * Not called for the user's own row. The name and picture go along, so the host need not look
   * them up.
   */
  onPerson: (personId: string, name: string, avatarUrl: string | null) => void;
}

/** What the space is for and who is in it. */
export function TeamInfo({ open, beside, onClose, space, people, userId, onPerson }: TeamInfoProps) {
  // A space without a name is titled by its kind, in the drawer and in the card alike.
  const title = space.name || spaceKindLabel(space);
  // Closes the details before leaving, so that the host does not keep them open behind the
  // settings.
  const openSettings = () => {
    onClose();
    navigate({ view: 'profile', section: 'team' });
  };

  // The heading is added only for the card, because the drawer receives the title as a prop and
  // would otherwise have it twice. The host's mark in the list compares ids with the owner of the
  // space, not with the user.
  const content = (
    <>
      <div className="flex flex-col items-center pt-2 text-center">
        <SpaceFaces space={space} faces={facesOf(people)} size={96} />
        {beside && <h2 className="wrap-anywhere mt-3.5 -mb-2.5 font-semibold text-title">{title}</h2>}
        <p className="mt-3 text-muted text-small">{formatMemberCount(people.length)}</p>
        <p className="wrap-anywhere mt-3 whitespace-pre-line text-balance">{describeSpace(space)}</p>
        <Button variant="ghost" onClick={openSettings} className="mt-4 w-full bg-accent/12 text-accent-text">
          {tx('Пространства и участники')}
        </Button>
      </div>
      <ul className="-mx-2 mt-2">
        {people.map(({ id, name, avatarUrl }) => (
          <li key={id}>
            <button
              type="button"
              disabled={id === userId}
              onClick={() => onPerson(id, name, avatarUrl)}
              className="flex min-h-11 w-full items-center gap-3 rounded-control px-2 text-left enabled:hover:bg-sunken"
            >
              <Avatar name={name} url={avatarUrl} size={32} />
              <DisplayName name={name} className="flex-1" />
              {id === space.owner_id && <span className="text-muted text-small">{tx('хост')}</span>}
            </button>
          </li>
        ))}
      </ul>
    </>
  );

  // The drawer is rendered even while closed and gets open as a prop. The card further down has no
  // such prop, and is left out altogether instead.
  if (!beside) {
    return (
      <DetailDrawer open={open} onClose={onClose} title={title}>
        {content}
      </DetailDrawer>
    );
  }
  return (
    open && (
      <section aria-label={title} className={`${SURFACE_CLASS} relative px-4 pt-4 pb-2`}>
        <div className="absolute top-1 right-1">
          <CloseButton onClick={onClose} />
        </div>
        {content}
      </section>
    )
  );
}

/**
 * Picks the text under the number of people. "  Our flat " gives "Our flat"; a description that is
 * missing or only blanks gives a standard text, one for the purpose 'family' and one for any
 * other.
 */
function describeSpace({ description, purpose }: Workspace): string {
  if (description?.trim()) return description.trim();
  return purpose === 'family'
    ? tx('Общий чат для близких. Обсуждайте планы и договаривайтесь о домашних делах.')
    : tx('Описание пространства пока не добавлено');
}
