import { AuthProvider } from '../core/auth/AuthProvider.tsx';
import { ThemeProvider } from '../ui/theme/ThemeProvider.tsx';
import { ToastProvider } from '../ui/toast/ToastProvider.tsx';
import { StartupGate } from './StartupGate.tsx';

/** What every screen relies on, signed in or not. */
export function AppRoot() {
  return (
    <AuthProvider>
      <ThemeProvider>
        <ToastProvider>
          <StartupGate />
        </ToastProvider>
      </ThemeProvider>
    </AuthProvider>
  );
}
