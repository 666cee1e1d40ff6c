import { Component, type ErrorInfo, type ReactNode } from 'react';
import { isModuleLoadFailure } from '../../core/errors/moduleLoadFailure.ts';
import { tabValues } from '../../core/storage/storedValues.ts';
import { MissingPart } from '../../ui/layout/lazyPart.tsx';
import { ErrorScreen } from './ErrorScreen.tsx';

const LAST_RELOAD_KEY = 'doroz_chunk_reload';
const RELOAD_PAUSE_MS = 10_000;

/** The last resort of the whole application. Leaving its screen takes a reload. */
export class RootErrorBoundary extends Component<{ children: ReactNode }, { error: unknown; hasFailed: boolean }> {
  override state = { error: null, hasFailed: false };

  static getDerivedStateFromError(error: unknown) {
    return { error, hasFailed: true };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo): void {
    console.error('[RootErrorBoundary]', error, componentStack);
    if (isModuleLoadFailure(error)) reloadOnce();
    if (error instanceof MissingPart) void error.arrival.then(() => location.reload());
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    return (
      <main>
        <ErrorScreen error={this.state.error} full />
      </main>
    );
  }
}

/** A new version is usually out and the page of the old one asks for files that are gone. */
function reloadOnce(): void {
  if (Date.now() - Number(tabValues.read(LAST_RELOAD_KEY) ?? 0) <= RELOAD_PAUSE_MS) return;
  // Without a memory of the last time the page might reload for ever.
  if (!tabValues.write(LAST_RELOAD_KEY, String(Date.now()))) return;
  location.reload();
}
