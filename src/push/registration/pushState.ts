import { describeError } from '../../core/errors/describeError.ts';
import { isNetworkFailure } from '../../core/errors/networkFailure.ts';

interface PushModuleState {
  currentUser: string | null;
  /** The phone's push token or the browser's subscription as JSON; never the VoIP token. */
  currentToken: string | null;
  /** Untranslated; screens pass it through `tx`. */
  lastError: string | undefined;
}

export const pushState: PushModuleState = { currentUser: null, currentToken: null, lastError: undefined };

export function forgetPushUser(): void {
  Object.assign(pushState, { currentUser: null, currentToken: null, lastError: undefined });
}

export function isRegistered(userId: string): boolean {
  return pushState.currentUser === userId && pushState.currentToken !== null;
}

/** Push services and the backend are quoted as they answer: their words are what support needs. */
export function rememberFailure(failure: unknown): string {
  const { message } = (failure ?? {}) as { message?: string };
  pushState.lastError = message && !isNetworkFailure(failure) ? message : describeError(failure);
  return pushState.lastError;
}
