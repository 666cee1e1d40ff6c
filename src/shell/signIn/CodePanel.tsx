/*
 * Takes the code from the mail and sends it as soon as the last digit is in, while the button
 * allows another try with the same code. Checking and resending both run through the shared form,
 * which holds the fields, the notice and the work in progress, and each gives back a Notice with
 * an error or a message. A way back to the password is offered too, for those whom no code will
 * help.
 */
import { useEffect, useRef } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { FieldLabel } from '../../ui/controls/FieldLabel.tsx';
import { TextInput } from '../../ui/controls/TextInput.tsx';
import { hapticSuccess } from '../../ui/motion/haptics.ts';
import { AuthSubmitButton } from './AuthSubmitButton.tsx';
import { bindField } from './bindField.ts';
import type { SignInFields } from './findMistake.ts';
import { SignInPanelFrame } from './SignInPanelFrame.tsx';
import { TextLink } from './TextLink.tsx';
import { useSecondsUntil } from './useSecondsUntil.ts';
import type { Notice, SignInForm } from './useSignInForm.ts';

/**
 * Limits the input, sets off the sending and enables the button, so it has to equal the length of
 * the code that is mailed.
 */
const CODE_LENGTH = 6;
/** The panel has to stand before phones open the keyboard for it. */
const FOCUS_DELAY_MS = 80;

/** Confirms the e-mail by the code that was sent to it. */
export function CodePanel({ form }: { form: SignInForm }) {
  const { t, tx } = useLanguage();
  const auth = useAuth();
  const codeField = useRef<HTMLInputElement>(null);
  const { code, email } = form.fields;
  // While this is above zero, the countdown stands in place of the link that sends the code again.
  const secondsLeft = useSecondsUntil(form.resendAt);

  useEffect(() => {
    const timer = setTimeout(() => codeField.current?.focus(), FOCUS_DELAY_MS);
    // Leaving the panel within the delay cancels the focus.
    return () => clearTimeout(timer);
  }, []);

  // Works with the fields it is handed, not with those of this render, because typeCode submits
  // before the last digit has been rendered.
  const verify = async (fields: SignInFields): Promise<Notice> => {
    const { error } = await auth.verifyEmailOtp(fields.email, fields.code);
    // Naming the field also brings up the hint below it about a link that was already opened.
    if (error) return { error, field: 'code' };
    hapticSuccess();
    return { info: t('auth.loginSuccess') };
  };

  /** Mail programs copy the code with spaces or with words around it. */
  const typeCode = (text: string) => {
    // '123 456' becomes 123456, and so does '1234567', whose last digit is cut off.
    const digits = text.replace(/\D/g, '').slice(0, CODE_LENGTH);
    // A seventh digit changes nothing, and a refused code must not go out again by itself.
    if (digits === code) return;
    form.change({ code: digits });
    // The digits go along because `code` in this render is still the one from before the change.
    if (digits.length === CODE_LENGTH) form.submit(verify, { code: digits });
  };

  // Only a success starts the pause, so after a failure the link remains for another try. It is
  // run without fields, so the address is read from the form and trimmed here.
  const resend = async (): Promise<Notice> => {
    const { error } = await auth.resendConfirmation(email.trim());
    if (error) return { error };
    hapticSuccess();
    form.pauseResend();
    return { info: t('auth.emailCodeSentSuccess', { email: email.trim() }) };
  };

  const goBack = () => form.openPanel('main');
  // switchMode goes to the other mode, whichever that is, so it is called only from signing up.
  // Whoever came here by signing in is in the right mode already.
  const signInInstead = () => {
    if (form.mode === 'signup') form.switchMode();
    goBack();
  };

  return (
    <SignInPanelFrame
      form={form}
      title={t('auth.confirmEmailTitle')}
      subtitle={t('auth.enterEmailCodePrompt')}
      onBack={goBack}
      onSubmit={() => form.submit(verify)}
    >
      <div className="flex items-end justify-between gap-4 text-small">
        <p className="min-w-0 text-muted">
          {t('auth.codeSentTo')}
          <span className="block truncate font-medium text-body text-text">{email.trim()}</span>
        </p>
        <TextLink onClick={goBack}>{t('auth.change')}</TextLink>
      </div>
      <div>
        <FieldLabel htmlFor="code">{t('auth.emailCodeLabel')}</FieldLabel>
        <TextInput
          ref={codeField}
          {...bindField(form, 'code')}
          onChange={typeCode}
          inputMode="numeric"
          autoComplete="one-time-code"
          placeholder="••••••"
          className="h-14 text-center font-mono text-heading tracking-[0.4em]"
        />
        {form.notice.field === 'code' && (
          <p className="mt-2 text-muted text-small">
            {tx('Уже открыли ссылку из письма? Тогда почта подтверждена, и код не нужен:')}{' '}
            <TextLink onClick={signInInstead}>{tx('войдите с паролем')}</TextLink>.{' '}
            {tx('Если ссылка открылась в другом браузере, прежний пароль не подойдёт: нужен тот, что задан там.')}
          </p>
        )}
      </div>
      <AuthSubmitButton busy={form.work === 'submit'} disabled={code.length < CODE_LENGTH}>
        {t('auth.verifyAndEnter')}
      </AuthSubmitButton>
      <div className="flex flex-col items-center gap-4 text-center text-muted text-small">
        {secondsLeft > 0 ? (
          <p>{t('auth.resendIn', { sec: secondsLeft })}</p>
        ) : (
          <TextLink disabled={form.work !== null} onClick={() => form.run('resend', resend)}>
            {t(form.work === 'resend' ? 'common.loading' : 'auth.resendEmailCode')}
          </TextLink>
        )}
        {/* A known address gets no code, and the service tells nobody which addresses it knows. */}
        <p>
          {tx('Письма нет? Загляните в «Спам». Если аккаунт с этой почтой уже есть, кода не будет:')}{' '}
          <TextLink onClick={signInInstead}>{tx('войдите с паролем')}</TextLink>
        </p>
      </div>
    </SignInPanelFrame>
  );
}
