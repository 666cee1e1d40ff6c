/*
 * Draws the whole sign-in page and chooses the panel in its card. The form state is created here,
 * above the panels, so typed texts and notices outlive a switch from one panel to another.
 * `form.panel` decides three things: the component taken from PANELS, whether the promise is
 * shown, and what a step back does.
 */
import { useDeferredValue } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Logo } from '../../ui/controls/Logo.tsx';
import { dispatchHardwareBack } from '../../ui/dialogs/hardwareBack.ts';
import { AppBackdrop } from '../../ui/layout/AppBackdrop.tsx';
import { useBrowserBack } from '../frame/useBrowserBack.ts';
import { useNativeEvents } from '../frame/useNativeEvents.ts';
import { CodePanel } from './CodePanel.tsx';
import { ForgotPanel } from './ForgotPanel.tsx';
import { LanguageButton } from './LanguageButton.tsx';
import { LegalConsent } from './LegalConsent.tsx';
import { MainPanel } from './MainPanel.tsx';
import { ProductPromise } from './ProductPromise.tsx';
import { ResetPanel } from './ResetPanel.tsx';
import { type SignInForm, useSignInForm } from './useSignInForm.ts';
import './signIn.css';

/**
 * Needs an entry for each value of SignInPanel, and each component has to work with `form` as its
 * only prop.
 */
const PANELS = { main: MainPanel, 'email-otp': CodePanel, forgot: ForgotPanel, reset: ResetPanel };

/** The first thing that anybody sees of Duroz. */
export function SignInScreen() {
  const form = useSignInForm();
  useWayBack(form);
  const { t, tx } = useLanguage();
  // Another panel is another component, so React drops the state that the old one kept for itself;
  // only what lies in `form` is carried over.
  const Panel = PANELS[form.panel];
  // Drawn right after the form, which can be used before.
  const hasPromise = useDeferredValue(form.panel === 'main', false);

  return (
    <main className="sign-in">
      <AppBackdrop />
      <LanguageButton />
      <div className="sign-in-column">
        <div className="sign-in-head">
          <Logo size={58} alt="" className="sign-in-logo" />
          <div>
            <h1 className="font-display font-semibold text-heading tracking-tight">{t('app.name')}</h1>
            <p className="sign-in-tagline">
              {tx('Общайтесь. Делайте. Успевайте.')}
              <span>{tx('Личное, семейное и рабочее — в своих пространствах.')}</span>
            </p>
          </div>
        </div>
        <div className="sign-in-card">
          <Panel form={form} />
        </div>
        <LegalConsent mode={form.mode} />
      </div>
      {hasPromise && <ProductPromise />}
    </main>
  );
}

/** Back leaves the code and the forgotten password for the first panel, and only from there the application. */
function useWayBack({ panel, openPanel }: SignInForm): void {
  // `reset` doesn't count as aside: a step back from there is answered as on `main`.
  const isAside = panel === 'email-otp' || panel === 'forgot';
  const goBack = () => {
    // Comes first, so that a step already used up there doesn't change the panel as well.
    if (dispatchHardwareBack()) return true;
    if (isAside) openPanel('main');
    // True tells the caller that the step was used here. From `forgot` this opens `main` and gives
    // true; from `main` it changes nothing and gives false.
    return isAside;
  };
  useNativeEvents(goBack);
  useBrowserBack(isAside ? 1 : 0, goBack);
}
