import { Component, type ErrorInfo, Fragment, type ReactNode } from 'react';
import { ErrorScreen } from './ErrorScreen.tsx';
import { LoadAttempt } from './lazyView.tsx';
import { isModuleLoadFailure } from './moduleLoadFailure.ts';

const REMOUNT_DELAY_MS = 120;

interface ViewErrorBoundaryProps {
  label?: string;
  children: ReactNode;
}

/** Keeps a broken view to itself: the rest of the frame goes on working. */
export class ViewErrorBoundary extends Component<
  ViewErrorBoundaryProps,
  { error: unknown; hasFailed: boolean; remount: number }
> {
  override state = { error: null, hasFailed: false, remount: 0 };
  private timer?: ReturnType<typeof setTimeout>;

  static getDerivedStateFromError(error: unknown) {
    return { error, hasFailed: true };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo): void {
    const { label } = this.props;
    console.error(label ? `[ViewErrorBoundary:${label}]` : '[ViewErrorBoundary]', error, componentStack);
    if (this.state.remount > 0 || !isModuleLoadFailure(error)) return;
    this.timer = setTimeout(() => this.setState({ error: null, hasFailed: false, remount: 1 }), REMOUNT_DELAY_MS);
  }

  override componentWillUnmount(): void {
    clearTimeout(this.timer);
  }

  override render() {
    const { error, hasFailed, remount } = this.state;
    if (hasFailed) return <ErrorScreen error={error} full={false} />;
    return (
      <LoadAttempt value={remount}>
        <Fragment key={remount}>{this.props.children}</Fragment>
      </LoadAttempt>
    );
  }
}
