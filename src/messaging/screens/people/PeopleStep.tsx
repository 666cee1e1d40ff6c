/*
 * The first step of a new chat: the people of the current space, and below them a card that leads
 * to the team section of the settings. Both ways out call onLeave, which lets the host close its
 * dialog; the code form is not part of this step.
 */
import ChevronRight from 'lucide-react/icons/chevron-right';
import Users from 'lucide-react/icons/users';
import { tx } from '../../../core/i18n/translate.ts';
import { navigate } from '../../../core/navigation/views.ts';
import { TAPPABLE_CARD_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { SpacePeopleList } from './SpacePeopleList.tsx';

/** `onLeave`: the user goes to a chat or to the settings. */
export function PeopleStep({ onLeave }: { onLeave: () => void }) {
  // Leaves first and navigates second, the same order in which the list calls onChosen before it
  // opens a chat, so that the dialog does not remain over the new screen.
  const openSettings = () => {
    onLeave();
    navigate({ view: 'profile', section: 'team' });
  };
  return (
    <div className="flex flex-col gap-3">
      <p className="text-muted text-small">
        {tx('Выберите участника пространства или пригласите человека по его коду.')}
      </p>
      <SpacePeopleList onChosen={onLeave} />
      <button type="button" onClick={openSettings} className={`${TAPPABLE_CARD_CLASS} flex items-center gap-3 p-3`}>
        <span className="grid size-10 shrink-0 place-items-center rounded-control bg-accent/12 text-accent-text">
          <Users size={20} aria-hidden />
        </span>
        <span className="min-w-0 flex-1">
          <span className="block font-semibold">{tx('Семья или команда')}</span>
          <span className="block text-muted text-small">{tx('Настроить общий чат и пригласить участников')}</span>
        </span>
        <ChevronRight size={18} aria-hidden className="shrink-0 text-muted" />
      </button>
    </div>
  );
}
