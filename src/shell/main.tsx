import '../ui/theme/styles.css';
import '../ui/chat/appearance.ts';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { readCachedSession } from '../core/auth/restoreSession.ts';
import { supabase } from '../core/backend/client.ts';
import { withFallbackTimeout } from '../core/backend/withTimeout.ts';
import { prepareLanguage } from '../core/i18n/language.ts';
import { AppRoot } from './AppRoot.tsx';
import { RootErrorBoundary } from './errors/RootErrorBoundary.tsx';
import { prepareServiceWorker } from './prepareServiceWorker.ts';

prepareServiceWorker();
await Promise.all([prepareLanguage(), lookForSession()]);

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <RootErrorBoundary>
      <AppRoot />
    </RootErrorBoundary>
  </StrictMode>,
);

/**
 * A visitor is a stranger until the device's second copy of the session has been looked at. That takes a moment, and
 * less than drawing a loader for it. An address with a mail's link is for the application to deal with.
 */
async function lookForSession(): Promise<void> {
  if (readCachedSession() || location.hash || location.search) return;
  await withFallbackTimeout(supabase.auth.getSession(), 500, null);
}
