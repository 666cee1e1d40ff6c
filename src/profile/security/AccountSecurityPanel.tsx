/*
 * Draws the account card: a row for the email address, a row for the password and a switch for
 * privacy mode. It changes nothing itself. A press on a row passes 'email' or 'password' to
 * onRequest, a press on the switch calls onSwitchPrivacy, and the shown values come from useAuth.
 */
import type { ReactNode } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { SettingsSwitch } from '../../ui/controls/SettingsSwitch.tsx';
import { Divider, Hint, ProfileCard } from '../ProfileCard.tsx';
import type { AccountRequest } from './accountForms.ts';

interface AccountSecurityPanelProps {
  onRequest: (request: AccountRequest) => void;
  /**
   * Carries no value: the parent works out the new setting from the profile it holds.
   */
  onSwitchPrivacy: () => void;
}

export function AccountSecurityPanel({ onRequest, onSwitchPrivacy }: AccountSecurityPanelProps) {
  const { t, tx } = useLanguage();
  // Either can be missing. Without an email the row shows a dash, and without a profile the switch
  // is drawn as off.
  const { user, profile } = useAuth();
  // Both rows have the same visible button text, so the label goes into aria-label to tell them
  // apart for a screen reader.
  const row = (request: AccountRequest, label: string, content: ReactNode) => (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-2">
      <div className="min-w-0 grow basis-36">{content}</div>
      <Button
        size="sm"
        variant="secondary"
        aria-label={`${t('auth.change')}: ${label}`}
        onClick={() => onRequest(request)}
      >
        {t('auth.change')}
      </Button>
    </div>
  );
  return (
    <ProfileCard>
      {row(
        'email',
        tx('Сменить почту'),
        <>
          <p className="font-medium">{t('auth.email')}</p>
          <Hint>{user?.email || '—'}</Hint>
          {user?.new_email && (
            <p className="text-small text-warning wrap-anywhere">
              {tx('Ожидает подтверждения: {email}', { email: user.new_email })}
            </p>
          )}
        </>,
      )}
      {row(
        'password',
        tx('Сменить пароль'),
        <>
          <p className="font-medium">{tx('Пароль аккаунта')}</p>
          <Hint>{tx('Смена пароля с подтверждением по почте')}</Hint>
        </>,
      )}
      <Divider />
      <div className="-mt-2">
        <SettingsSwitch
          label={tx('Режим конфиденциальности')}
          on={Boolean(profile?.block_chat_share)}
          onClick={onSwitchPrivacy}
        />
        <Hint>
          {tx('При пересылке скрываем ссылку на ваш профиль. Скриншоты блокируются на поддерживаемых устройствах.')}
        </Hint>
      </div>
    </ProfileCard>
  );
}
