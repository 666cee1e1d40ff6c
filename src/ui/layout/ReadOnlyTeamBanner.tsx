import Lock from 'lucide-react/icons/lock';
import { tx } from '../../core/i18n/translate.ts';

export const READ_ONLY_TEAM_TEXT =
  'Только просмотр. В команде менять учёт может администратор. Duroz здесь не правит и закрытое хостом не показывает. Операции и создание — в своём личном пространстве (переключись в шапке).';

/** Tells a member of a team why he finds nothing to change the records with. */
export function ReadOnlyTeamBanner() {
  return (
    <p role="note" className="mt-1 mb-2 flex gap-2 rounded-card bg-warning/12 px-3 py-2 text-small text-warning">
      <Lock size={16} aria-hidden className="mt-0.5 shrink-0" />
      {tx(READ_ONLY_TEAM_TEXT)}
    </p>
  );
}
