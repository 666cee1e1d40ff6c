/*
 * Catches what its children throw while rendering, logs it under the optional label and shows a
 * small error screen in their place.
 */
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { MissingPart } from '../../ui/layout/lazyPart.tsx';
import { ErrorScreen } from './ErrorScreen.tsx';

interface ViewErrorBoundaryProps {
  label?: string;
  children: ReactNode;
}

/** Keeps a broken view to itself: the rest of the frame goes on working. */
export class ViewErrorBoundary extends Component<ViewErrorBoundaryProps, { error: unknown; hasFailed: boolean }> {
  override state = { error: null, hasFailed: false };

  /**
   * The flag stands apart from the error because even null can be thrown, and `error` alone
   * couldn't tell that from no failure.
   */
  static getDerivedStateFromError(error: unknown) {
    return { error, hasFailed: true };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo): void {
    const { label } = this.props;
    console.error(label ? `[ViewErrorBoundary:${label}]` : '[ViewErrorBoundary]', error, componentStack);
    // Clearing the state renders the children again without a reload; other errors stay on the
    // screen.
    if (error instanceof MissingPart) void error.arrival.then(() => this.setState({ error: null, hasFailed: false }));
  }

  override render() {
    const { error, hasFailed } = this.state;
    return hasFailed ? <ErrorScreen error={error} full={false} /> : this.props.children;
  }
}
