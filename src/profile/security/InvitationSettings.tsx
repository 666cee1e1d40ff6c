/*
 * Shows who may invite the user, and folds away the invite code with its actions. It holds no
 * state: the values come in through own, and each press goes to a callback of the parent, so a
 * switch moves only when own arrives with a changed flag.
 */
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { CopyButton } from '../../ui/controls/CopyButton.tsx';
import { SettingsSwitch } from '../../ui/controls/SettingsSwitch.tsx';
import { CollapsibleSection } from '../../ui/layout/CollapsibleSection.tsx';
import { ListSurface } from '../../ui/layout/ListSurface.tsx';
import { Hint } from '../ProfileCard.tsx';
import type { OwnSettings } from '../spaces/loadProfileCabinet.ts';

interface InvitationSettingsProps {
  own: OwnSettings;
  /**
   * Gets the name of the flag only. The parent reads the current value and asks for its opposite.
   */
  onSwitch: (flag: 'block_chat_invites' | 'block_team_invites') => void;
  onInvite: () => void;
  onChangeCode: () => void;
}

export function InvitationSettings({ own, onSwitch, onInvite, onChangeCode }: InvitationSettingsProps) {
  const { t, tx } = useLanguage();
  // The stored flags say "blocked" while the switches say "allowed", hence the negation:
  // block_chat_invites true draws the switch as off. The dash stands in for an empty code on
  // screen only, as the copy button gets own.invite_code itself. The class on ListSurface pads the
  // contents of the fold to line up with the block above.
  return (
    <section aria-label={tx('Приглашения')}>
      <ListSurface className="[&>.fold>*]:px-4">
        <div className="px-4 pt-3 pb-2">
          <Hint>{tx('Кто может приглашать вас')}</Hint>
          <SettingsSwitch
            label={tx('В чаты')}
            on={!own.block_chat_invites}
            onClick={() => onSwitch('block_chat_invites')}
          />
          <SettingsSwitch
            label={tx('В общие пространства')}
            on={!own.block_team_invites}
            onClick={() => onSwitch('block_team_invites')}
          />
        </div>
        <CollapsibleSection title={tx('ID и приглашения')}>
          <div className="flex flex-col gap-2">
            <Hint>{tx('По этому ID вас можно пригласить в личный чат или общее пространство.')}</Hint>
            <div className="flex items-center justify-between gap-3 rounded-control bg-sunken px-3">
              <span className="font-mono font-semibold tracking-wider">{own.invite_code || '—'}</span>
              <CopyButton value={own.invite_code} copyLabel={tx('Скопировать ID')} />
            </div>
            <Button variant="secondary" onClick={onInvite}>
              {tx('Пригласить в чат')}
            </Button>
            <Button variant="ghost" onClick={onChangeCode}>
              {t('profile.rotateCode')}
            </Button>
          </div>
        </CollapsibleSection>
      </ListSurface>
    </section>
  );
}
