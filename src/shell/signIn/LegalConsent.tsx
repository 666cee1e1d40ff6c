/*
 * Shows the sentence of consent for signing in or signing up, and opens the terms or the privacy
 * policy in a dialog over it.
 */
import { Suspense, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { lazyPart } from '../../ui/layout/lazyPart.tsx';
import type { SignInMode } from './signInStart.ts';
import { TextLink } from './TextLink.tsx';

/**
 * The dialog is imported apart from this panel. It is exported by name, so it is handed on as
 * `default`.
 */
const LegalDocumentsDialog = lazyPart(async () => ({
  default: (await import('../../onboarding/legal/LegalDocumentsDialog.tsx')).LegalDocumentsDialog,
}));

/** What people agree to, with the documents themselves one press away. */
export function LegalConsent({ mode }: { mode: SignInMode }) {
  const { t } = useLanguage();
  // Tells both whether the dialog is there and which document it begins with. Closing removes it,
  // so the next press starts at its own document.
  const [shown, setShown] = useState<'terms' | 'privacy' | null>(null);
  return (
    <>
      <p className="text-balance text-center text-muted text-small">
        {t(mode === 'signup' ? 'auth.termsRegisterConsent' : 'auth.termsConsent')}{' '}
        <TextLink onClick={() => setShown('terms')}>{t('auth.terms')}</TextLink> {t('auth.and')}{' '}
        <TextLink onClick={() => setShown('privacy')}>{t('auth.privacy')}</TextLink>
      </p>
      {shown && (
        <Suspense>
          <LegalDocumentsDialog open initialDoc={shown} onClose={() => setShown(null)} />
        </Suspense>
      )}
    </>
  );
}
