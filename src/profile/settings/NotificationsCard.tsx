/*
 * Shows the state of message notifications and of the permissions for calls, each with a button to
 * change it. The hook supplies the state and the actions, the describe functions turn the state
 * into a status line, and PermissionRow draws both rows alike.
 */
import { useAuth } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { isNativeShell, isStandaloneApp } from '../../core/native/platform.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { CARD_TITLE_CLASS } from '../../ui/layout/surfaceClasses.ts';
import { Divider, Hint, ProfileCard } from '../ProfileCard.tsx';
import { describeCallPermissions, describePushStatus } from './notificationTexts.ts';
import { useNotificationSettings } from './useNotificationSettings.ts';

export function NotificationsCard() {
  const { t, tx } = useLanguage();
  const { user } = useAuth();
  // A hook can't be skipped when there is no user, so it gets an empty id then. The two busy flags
  // are separate, so work on one row leaves the other usable.
  const { push, calls, isPushBusy, isCallsBusy, togglePush, requestCalls } = useNotificationSettings(user?.id ?? '');
  const isNative = isNativeShell();

  // The row for calls appears in the native shell or an installed web app, and an ordinary browser
  // tab doesn't get it. Once push is enabled its button reads as allowed but still calls
  // togglePush.
  return (
    <ProfileCard label={tx('Уведомления')}>
      <PermissionRow
        title={tx('Уведомления о сообщениях')}
        status={describePushStatus(push, isNative)}
        action={push?.enabled ? t('profile.allowed') : tx('Включить')}
        isBusy={isPushBusy}
        onClick={togglePush}
      />
      {(isNative || isStandaloneApp()) && (
        <>
          <Divider />
          <PermissionRow
            title={t(isNative ? 'profile.callLock' : 'profile.callLockWeb')}
            status={describeCallPermissions(calls, isNative)}
            action={t('profile.allow')}
            isBusy={isCallsBusy}
            onClick={requestCalls}
          />
        </>
      )}
    </ProfileCard>
  );
}

interface PermissionRowProps {
  title: string;
  status: string;
  action: string;
  isBusy: boolean;
  onClick: () => void;
}

/**
 * While busy the button is disabled and shows dots, and its minimum width keeps the row from
 * jumping as the text changes.
 */
function PermissionRow({ title, status, action, isBusy, onClick }: PermissionRowProps) {
  return (
    <div className="flex items-center gap-3">
      <div className="min-w-0 flex-1">
        <h3 className={CARD_TITLE_CLASS}>{title}</h3>
        <Hint>{status}</Hint>
      </div>
      <Button size="sm" variant="secondary" disabled={isBusy} onClick={onClick} className="min-w-26 shrink-0">
        {isBusy ? '…' : action}
      </Button>
    </div>
  );
}
