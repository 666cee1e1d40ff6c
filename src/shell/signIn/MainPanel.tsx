/*
 * Signs a person in or up by e-mail and password, or sends them to Google. One form serves both
 * modes, and the mode decides the fields, the words and the handler. Each handler asks the auth
 * context and gives the form a Notice with an error, a message or nothing. Where the address still
 * has to be confirmed, signing in and signing up meet in askForCode, which leads to the code
 * panel.
 */
import { useState } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { readSettings } from '../../core/backend/settings.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { CheckRow } from '../../ui/controls/CheckRow.tsx';
import { InlineLoader } from '../../ui/controls/Loader.tsx';
import { PasswordField } from '../../ui/controls/PasswordField.tsx';
import { hapticSuccess } from '../../ui/motion/haptics.ts';
import { AuthSubmitButton } from './AuthSubmitButton.tsx';
import { bindField } from './bindField.ts';
import type { SignInFields } from './findMistake.ts';
import { GoogleMark } from './GoogleMark.tsx';
import { readRememberedLogin, saveRememberedLogin } from './rememberedLogin.ts';
import { SignInField } from './SignInField.tsx';
import { SignInPanelFrame } from './SignInPanelFrame.tsx';
import { TextLink } from './TextLink.tsx';
import type { Notice, SignInForm } from './useSignInForm.ts';

/**
 * The refusal is known only by its text, in Russian or English. The Russian word is cut short so
 * that its different endings match.
 */
const NOT_CONFIRMED = /не подтвержд|not confirmed/i;

/** Signing in and signing up. */
export function MainPanel({ form }: { form: SignInForm }) {
  const { t, tx } = useLanguage();
  const auth = useAuth();
  // Given as a function, so the remembered login is read for the first render only.
  const [remember, setRemember] = useState(() => readRememberedLogin().remember);
  const isSignUp = form.mode === 'signup';

  // Prepares the code panel before showing it: an old code is emptied, and the pause begins
  // because a mail is just being sent. The words for the notice are returned, so that the caller
  // decides what to show.
  const askForCode = (email: string): string => {
    form.change({ code: '' });
    form.pauseResend();
    form.openPanel('email-otp');
    return t('auth.emailOtpSent', { email });
  };

  const signIn = async ({ email, password }: SignInFields): Promise<Notice> => {
    const { error } = await auth.signIn(email, password);
    if (error && NOT_CONFIRMED.test(error)) {
      // Not awaited, so the code panel opens at once. If no mail comes, it can be asked for again
      // there after the pause.
      void auth.resendConfirmation(email);
      return { error, info: askForCode(email) };
    }
    if (error) return { error };
    hapticSuccess();
    // Saved after the success only, so an address that was refused is not remembered.
    saveRememberedLogin(email, remember);
    return {};
  };

  const signUp = async ({ email, password, fullName }: SignInFields): Promise<Notice> => {
    const { error, needsConfirmation } = await auth.signUp(email, password, fullName.trim());
    // An error together with needsConfirmation does not end the sign-up: the person goes on to the
    // code, and the error's text is shown as a message.
    if (error && !needsConfirmation) return { error };
    hapticSuccess();
    // askForCode has to run even when the error's text replaces its words, because it also opens
    // the panel.
    const told = needsConfirmation ? askForCode(email) : t('auth.afterSignup');
    return { info: error ?? told };
  };

  const continueWithGoogle = async (): Promise<Notice> => {
    const { error } = await auth.signInWithGoogle();
    if (error) return { error };
    // Keeps the work unfinished while the browser is leaving, so that the buttons do not come back
    // to life before the page is gone.
    await pageShownAgain();
    return {};
  };

  return (
    <SignInPanelFrame
      form={form}
      title={t(isSignUp ? 'auth.tabRegister' : 'auth.emailLogin')}
      action={
        <TextLink onClick={form.switchMode}>{isSignUp ? tx('Войти в аккаунт') : t('auth.createAccount')}</TextLink>
      }
      onSubmit={() => form.submit(isSignUp ? signUp : signIn)}
    >
      {isSignUp && (
        <SignInField
          form={form}
          name="fullName"
          label={t('auth.fullName')}
          placeholder={t('auth.namePlaceholder')}
          autoComplete="name"
        />
      )}
      <SignInField
        form={form}
        name="email"
        type="email"
        label={t('auth.email')}
        placeholder={t('auth.emailPlaceholder')}
        autoComplete="username"
      />
      <PasswordField
        {...bindField(form, 'password')}
        label={t('auth.password')}
        placeholder={isSignUp ? t('auth.passwordPlaceholder') : undefined}
        autoComplete={isSignUp ? 'new-password' : 'current-password'}
      />
      <div className="-my-2 flex min-h-11 items-center justify-between gap-4">
        <CheckRow checked={remember} onChange={setRemember} className="gap-2 text-muted text-small">
          {t('auth.rememberMe')}
        </CheckRow>
        {!isSignUp && <TextLink onClick={() => form.openPanel('forgot')}>{t('auth.forgotPassword')}</TextLink>}
      </div>
      <AuthSubmitButton busy={form.work === 'submit'} disabled={form.work === 'google'}>
        {t(isSignUp ? 'auth.signUp' : 'auth.signIn')}
      </AuthSubmitButton>
      {readSettings().hasGoogleSignIn && (
        <>
          <p className="-my-1 flex items-center gap-3 text-muted text-small before:h-px before:flex-1 before:bg-border after:h-px after:flex-1 after:bg-border">
            {t('auth.or')}
          </p>
          <Button
            variant="secondary"
            disabled={form.work !== null}
            onClick={() => form.run('google', continueWithGoogle)}
            className="h-12 w-full text-body"
          >
            {form.work === 'google' ? <InlineLoader size={18} /> : <GoogleMark />}
            {t('auth.continueWithGoogle')}
          </Button>
        </>
      )}
    </SignInPanelFrame>
  );
}

/** The page has left for Google. Whoever turns back finds it as it was, and the form must work again. */
function pageShownAgain(): Promise<void> {
  // 'pageshow' also fires when the browser restores a page from its back-forward cache, where
  // 'load' does not. If the page is loaded anew instead, this promise is gone together with the
  // old page.
  return new Promise((resolve) => addEventListener('pageshow', () => resolve(), { once: true }));
}
