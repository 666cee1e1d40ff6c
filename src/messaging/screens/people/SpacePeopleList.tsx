/*
 * Lists the people of the current space without the user, narrowed by a search on their names,
 * with presence beside each. People come from useSpacePeople and presence from usePresenceOf, and
 * both are joined by id when a row is drawn. Pressing a row's button tells the host first and then
 * opens the direct chat.
 */
import { useState } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { openDirectChat } from '../../../core/navigation/openChat.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { AvatarWithPresence } from '../../../ui/avatar/AvatarWithPresence.tsx';
import { Button } from '../../../ui/controls/Button.tsx';
import { SearchField } from '../../../ui/controls/SearchField.tsx';
import { Tag } from '../../../ui/controls/Tag.tsx';
import { ListState } from '../../../ui/layout/ListState.tsx';
import { ListSurface } from '../../../ui/layout/ListSurface.tsx';
import { hapticSelection } from '../../../ui/motion/haptics.ts';
import { DisplayName } from '../../../ui/text/DisplayName.tsx';
import type { SpacePerson } from '../../data/chatLists.ts';
import { usePresenceOf } from '../../presence/presenceContext.ts';
import { useSpacePeople } from '../useSpacePeople.ts';

/** The other people of the current space, each a press away from a direct chat. */
export function SpacePeopleList({ onChosen }: { onChosen: () => void }) {
  const { user } = useAuth();
  const { currentWorkspace: space } = useWorkspace();
  const people = useSpacePeople(space, true);
  // Empty until the people are read, so the lines below need no check of their own. The list state
  // gets the loader itself and not just this array.
  const others = people.data?.filter(({ id }) => id !== user?.id) ?? [];
  // Asks for the presence of all the others and not only of those shown, so typing in the search
  // does not change the set of ids.
  const infoFor = usePresenceOf(others.map(({ id }) => id));
  const [search, setSearch] = useState('');
  // A search for " Ann " becomes "ann" and finds "Joanna". Blanks alone become '', which each name
  // includes, so the whole list stays.
  const wanted = search.trim().toLowerCase();
  const shown = others.filter(({ name }) => name.toLowerCase().includes(wanted));

  // onChosen comes before the chat opens, so the dialog is told to close before the screen under
  // it changes.
  const writeTo = ({ id, name, avatarUrl }: SpacePerson) => {
    hapticSelection();
    onChosen();
    openDirectChat(id, name, avatarUrl);
  };
  // An empty list has two meanings: with a search nobody matches, without one the user is alone in
  // the space and is told to share the code.
  const nobody = (
    <p className="text-balance py-4 text-center text-muted">
      {wanted ? tx('Никого не найдено') : tx('Пока здесь только вы. Поделитесь своим кодом, чтобы начать общаться.')}
    </p>
  );

  return (
    <>
      <div className="flex">
        <SearchField compact allTabs={false} value={search} onChange={setSearch} placeholder={tx('Найти участника')} />
      </div>
      <ListState list={people} isEmpty={shown.length === 0} empty={nobody}>
        <ListSurface>
          {shown.map((person) => (
            <div key={person.id} className="flex items-center gap-3 py-1.5 pr-1 pl-3">
              <AvatarWithPresence
                name={person.name}
                url={person.avatarUrl}
                size={36}
                visual={infoFor(person.id).visual}
              />
              <div className="min-w-0 flex-1">
                <p className="flex items-center gap-2 font-semibold">
                  <DisplayName name={person.name} />
                  {person.id === space?.owner_id && <Tag tone="accent">{tx('Хост')}</Tag>}
                </p>
                <p className="truncate text-muted text-small">{infoFor(person.id).label}</p>
              </div>
              <Button variant="ghost" size="sm" onClick={() => writeTo(person)} className="text-accent-text">
                {tx('Написать')}
              </Button>
            </div>
          ))}
        </ListSurface>
      </ListState>
    </>
  );
}
