import Lock from 'lucide-react/icons/lock';
import { tx } from '../../core/i18n/translate.ts';

const READ_ONLY_TEAM_TEXT =
  'Только просмотр. В команде менять учёт может администратор. Duroz здесь не правит и закрытое хостом не показывает. Операции и создание — в своём личном пространстве (переключись в шапке).';

/** Tells a member of a team why there is nothing to change the records with. */
export function ReadOnlyTeamBanner() {
  return (
    <p role="note" className="flex gap-1.5 px-3 py-1 text-caption text-muted">
      <Lock size={12} aria-hidden className="mt-0.5 shrink-0" />
      {tx(READ_ONLY_TEAM_TEXT)}
    </p>
  );
}
