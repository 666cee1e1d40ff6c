/*
 * Puts together the security part of the profile and owns the steps behind its buttons. Privacy
 * switches, a new invite code and signing out each go through ask, which gets the texts along with
 * the work to run, and the question itself is drawn by dialog at the end. Email, password and
 * deletion go through the request state instead, which opens the matching AccountDialog. The
 * online status card stands apart and saves without a question.
 */
import LogOut from 'lucide-react/icons/log-out';
import { useState } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { countPendingMutations } from '../../core/offline/queueStore.ts';
import { usePresence } from '../../messaging/presence/presenceContext.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { SettingsSwitch } from '../../ui/controls/SettingsSwitch.tsx';
import { useAction } from '../../ui/controls/useAction.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import { regenerateInviteCode } from '../identity/regenerateInviteCode.ts';
import { useOwnProfile } from '../identity/useOwnProfile.ts';
import { Hint, ProfileCard } from '../ProfileCard.tsx';
import type { Cabinet } from '../spaces/useCabinet.ts';
import { useQuestion } from '../useQuestion.tsx';
import { AccountDialog } from './AccountDialog.tsx';
import { AccountSecurityPanel } from './AccountSecurityPanel.tsx';
import type { AccountRequest } from './accountForms.ts';
import { InvitationSettings } from './InvitationSettings.tsx';
import { type PrivacyFlag, privacyQuestion } from './privacyQuestions.ts';

/**
 * Each kind gets its own dialog, and all of them stay mounted while the section is shown. Only
 * open differs between them.
 */
const REQUESTS: AccountRequest[] = ['email', 'password', 'deletion'];

export function SecuritySection({ cabinet, onInvite }: { cabinet: Cabinet; onInvite: () => void }) {
  const { t, tx } = useLanguage();
  const toast = useToast();
  const { signOut } = useAuth();
  const { profile, store } = useOwnProfile();
  const { ask, dialog } = useQuestion();
  // Null means that no account dialog is open. One value holds the request, so two of them can't
  // be open together.
  const [request, setRequest] = useState<AccountRequest | null>(null);

  // isBlocked is the value to store, not the present one. With block_chat_invites false, a press
  // passes true and the question is the one for blocking. The cabinet is reloaded after the save
  // because InvitationSettings reads its flags from there, and a rejected save skips the reload.
  const askToSet = (flag: PrivacyFlag, isBlocked: boolean) =>
    ask({ ...privacyQuestion(flag, isBlocked), work: () => store({ [flag]: isBlocked }).then(cabinet.reload) });

  const askForNewCode = () =>
    ask({
      title: tx('Сменить код?'),
      description: tx('Вы уверены, что хотите сменить код? По старому вас не найдут.'),
      confirmLabel: tx('Сменить'),
      danger: true,
      failureTitle: tx('Не удалось сменить код'),
      // The callback lets regenerateInviteCode store the new code in the profile. An empty result
      // ends the work with an error toast and no reload. Otherwise the success toast waits for the
      // reload, so the new code is loaded before it is announced.
      async work() {
        const code = await regenerateInviteCode(cabinet.own.invite_code, (invite_code) => store({ invite_code }));
        if (!code) return toast.error(tx('Не удалось сменить код'));
        await cabinet.reload();
        toast.success(tx('Код обновлён'));
      },
    });

  const askToSignOut = async () => {
    // Counted before the question opens, because the number is part of its text. A failed count is
    // taken as 0, so trouble with the queue can't keep the user from signing out.
    const unsent = await countPendingMutations('').catch(() => 0);
    const closing = tx('На этом устройстве сессия закроется. Чтобы снова войти, понадобятся почта и пароль.');
    const waiting = tx('Не отправлено изменений: {n}. Они уйдут, когда вы снова войдёте на этом устройстве.', {
      n: unsent,
    });
    // With 3 unsent changes the description has both sentences. With 0 it has only the one about
    // the session.
    ask({
      title: tx('Выйти из аккаунта?'),
      description: unsent > 0 ? `${closing} ${waiting}` : closing,
      confirmLabel: tx('Выйти'),
      danger: true,
      failureTitle: tx('Не удалось выйти'),
      work: signOut,
    });
  };

  return (
    <>
      <AccountSecurityPanel
        onRequest={setRequest}
        onSwitchPrivacy={() => askToSet('block_chat_share', !profile?.block_chat_share)}
      />
      <OnlineStatusCard />
      <InvitationSettings
        own={cabinet.own}
        onSwitch={(flag) => askToSet(flag, !cabinet.own[flag])}
        onInvite={onInvite}
        onChangeCode={askForNewCode}
      />
      <Button variant="secondary" onClick={askToSignOut}>
        <LogOut size={18} aria-hidden />
        {t('profile.logout')}
      </Button>
      <Button variant="dangerText" onClick={() => setRequest('deletion')}>
        {tx('Удалить аккаунт')}
      </Button>
      {REQUESTS.map((kind) => (
        <AccountDialog key={kind} request={kind} open={request === kind} onClose={() => setRequest(null)} />
      ))}
      {dialog}
    </>
  );
}

function OnlineStatusCard() {
  const { tx } = useLanguage();
  const { hideOnline, setHideOnline } = usePresence();
  // The switch is disabled while isBusy is set, which keeps a second press from starting another
  // change. The text given to run is for a failed save.
  const { isBusy, run } = useAction();
  return (
    <ProfileCard>
      <div className="-mt-2">
        <SettingsSwitch
          label={tx('Скрыть статус «В сети»')}
          on={hideOnline}
          disabled={isBusy}
          onClick={() => run(tx('Не удалось сохранить'), () => setHideOnline(!hideOnline))}
        />
        <Hint>{tx('Другие не видят, в сети вы или нет')}</Hint>
      </div>
    </ProfileCard>
  );
}
