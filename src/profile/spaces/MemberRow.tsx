/*
 * Shows one member with picture, title, status and a button that opens their rights. Title and
 * status both depend on whether the person has joined: an active member goes by name, an invited
 * one by the code or email used to invite them.
 */
import ShieldCheck from 'lucide-react/icons/shield-check';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import type { TeamMember } from '../../core/workspace/members.ts';
import { Avatar } from '../../ui/avatar/Avatar.tsx';
import { Button } from '../../ui/controls/Button.tsx';
import { TONE_TEXT_CLASS, type Tone } from '../../ui/controls/Tag.tsx';
import type { People } from './loadProfileCabinet.ts';
import { lacksSections } from './memberRules.ts';

export function MemberRow({ row, person, onOpen }: { row: TeamMember; person: People[string]; onOpen: () => void }) {
  const { tx } = useLanguage();
  const title =
    row.status === 'active'
      ? person?.name || tx('Участник')
      : row.invite_code || row.invited_email || tx('Приглашённый');

  // The order of the tests sets the priority. An active editor with no sections gets the warning
  // about sections, not the editor label, because that is what needs attention first. The success
  // tone is returned for editors alone, so it also decides whether the shield icon is shown.
  function describeStatus(): [string, Tone] {
    if (row.status !== 'active') return [tx('Ожидает'), 'warning'];
    if (lacksSections(row)) return [tx('Разделы не выданы'), 'warning'];
    return row.can_edit ? [tx('Редактор'), 'success'] : [tx('Участник'), 'quiet'];
  }
  const [status, tone] = describeStatus();

  return (
    <div data-member-row className="flex min-h-12 items-center gap-3">
      <Avatar name={title} url={person?.avatarUrl} size={36} />
      <div className="min-w-0 flex-1">
        <p className="truncate font-semibold">{title}</p>
        <p className={`flex items-center gap-1 text-small ${TONE_TEXT_CLASS[tone]}`}>
          {tone === 'success' && <ShieldCheck size={14} aria-hidden />}
          {status}
        </p>
      </div>
      <Button size="sm" variant="secondary" onClick={onOpen} className="px-2.5">
        {tx(lacksSections(row) ? 'Настроить разделы' : 'Права')}
      </Button>
    </div>
  );
}
