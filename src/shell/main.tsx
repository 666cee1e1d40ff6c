import '../ui/theme/styles.css';
import '../ui/chat/appearance.ts';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { lookForSession } from '../core/auth/lookForSession.ts';
import { prepareLanguage } from '../core/i18n/language.ts';
import { startPushTapListener } from '../push/taps/tapListener.ts';
import { AppRoot } from './AppRoot.tsx';
import { RootErrorBoundary } from './errors/RootErrorBoundary.tsx';
import { prepareServiceWorker } from './prepareServiceWorker.ts';
import { prepareApplication } from './StartupGate.tsx';

prepareServiceWorker();
startPushTapListener();
// No module may wait for this: what loads meanwhile imports from the same file, and would wait for it in turn.
void Promise.all([prepareLanguage(), lookForSession(), prepareApplication()]).then(() =>
  createRoot(document.getElementById('root')!).render(
    <StrictMode>
      <RootErrorBoundary>
        <AppRoot />
      </RootErrorBoundary>
    </StrictMode>,
  ),
);
