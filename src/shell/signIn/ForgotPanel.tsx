/*
 * Sends the mail for a new password to the address in the form. The password itself is not changed
 * here: that begins with the link in the mail. Submitting passes requestMail to the shared form,
 * and the Notice it returns is either the error or the message on what to do next.
 */
import { useAuth } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { hapticSuccess } from '../../ui/motion/haptics.ts';
import { AuthSubmitButton } from './AuthSubmitButton.tsx';
import type { SignInFields } from './findMistake.ts';
import { SignInField } from './SignInField.tsx';
import { SignInPanelFrame } from './SignInPanelFrame.tsx';
import { TextLink } from './TextLink.tsx';
import type { Notice, SignInForm } from './useSignInForm.ts';

/** Asks for the mail that leads to a new password. */
export function ForgotPanel({ form }: { form: SignInForm }) {
  const { t, tx } = useLanguage();
  const { resetPassword } = useAuth();
  const goBack = () => form.openPanel('main');

  // Opens no other panel after a success, since the message with the next step has yet to be read.
  const requestMail = async ({ email }: SignInFields): Promise<Notice> => {
    const { error } = await resetPassword(email);
    if (error) return { error };
    hapticSuccess();
    return {
      info: tx(
        'Письмо для восстановления пароля отправлено на вашу почту. Перейдите по ссылке из письма, чтобы задать новый пароль.',
      ),
    };
  };

  // The field is bound to the same `email` of the form as the one on the main panel.
  return (
    <SignInPanelFrame
      form={form}
      title={t('auth.passwordRecoveryTitle')}
      subtitle={t('auth.forgotPasswordSubtitle')}
      onBack={goBack}
      onSubmit={() => form.submit(requestMail)}
    >
      <SignInField
        form={form}
        name="email"
        type="email"
        label={t('auth.email')}
        placeholder={t('auth.emailPlaceholder')}
        autoComplete="email"
      />
      <AuthSubmitButton busy={form.work === 'submit'}>{t('auth.sendLink')}</AuthSubmitButton>
      <TextLink onClick={goBack} className="self-center">
        {t('auth.backToLogin')}
      </TextLink>
    </SignInPanelFrame>
  );
}
