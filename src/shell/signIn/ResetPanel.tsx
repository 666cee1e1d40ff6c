import KeyRound from 'lucide-react/icons/key-round';
import { useAuth } from '../../core/auth/authContext.ts';
import { asksForFirstPassword } from '../../core/auth/emailLinks.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { PasswordField } from '../../ui/controls/PasswordField.tsx';
import { hapticSuccess } from '../../ui/motion/haptics.ts';
import { AuthSubmitButton } from './AuthSubmitButton.tsx';
import { bindField } from './bindField.ts';
import type { SignInFields } from './findMistake.ts';
import { SignInPanelFrame } from './SignInPanelFrame.tsx';
import { saveNewPassword } from './saveNewPassword.ts';
import type { Notice, SignInForm } from './useSignInForm.ts';

/** Time to read that all went well. */
const ENTER_DELAY_MS = 1500;

/** Sets a new password for whoever came through the mail's link. */
export function ResetPanel({ form }: { form: SignInForm }) {
  const { t, tx } = useLanguage();
  const { user, finishPasswordRecovery } = useAuth();

  const reset = async ({ newPassword }: SignInFields): Promise<Notice> => {
    if (!user) {
      // The address was kept or copied, and the link that let somebody in has been used up.
      history.replaceState(null, '', '/');
      form.openPanel('forgot');
      return { error: tx('Ссылка из письма больше не действует. Запросите новую.') };
    }
    const { error } = await saveNewPassword(user.id, newPassword);
    if (error) return { error };
    hapticSuccess();
    finishPasswordRecovery();
    // The address still says that a password is to be set; the page begins anew without it.
    setTimeout(() => location.replace('/'), ENTER_DELAY_MS);
    return { info: tx('Пароль успешно изменён. Сейчас вы войдёте в систему...') };
  };

  return (
    <SignInPanelFrame
      form={form}
      title={t('auth.newPasswordTitle')}
      subtitle={tx(
        asksForFirstPassword(location.search)
          ? 'Почта подтверждена. Ссылка открыта не в том браузере, где создан аккаунт, поэтому пароль нужно задать заново.'
          : 'Придумайте пароль, с которым будете входить.',
      )}
      mark={
        <span className="grid size-11 shrink-0 place-items-center rounded-control bg-accent/12 text-accent-text">
          <KeyRound size={20} aria-hidden />
        </span>
      }
      onSubmit={() => form.submit(reset)}
    >
      <PasswordField
        {...bindField(form, 'newPassword')}
        label={t('auth.newPassword')}
        placeholder={t('auth.passwordPlaceholder')}
        autoComplete="new-password"
      />
      <AuthSubmitButton busy={form.work === 'submit'}>{t('auth.setNewPassword')}</AuthSubmitButton>
    </SignInPanelFrame>
  );
}
