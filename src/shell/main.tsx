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
await Promise.all([prepareLanguage(), lookForSession(), prepareApplication()]);

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <RootErrorBoundary>
      <AppRoot />
    </RootErrorBoundary>
  </StrictMode>,
);
