import { tx } from '../i18n/translate.ts';

export const OFFLINE_SEND_ERROR = 'Нет сети — сообщение не отправлено';
export const CHAT_SEND_TIMEOUT_MS = 12_000;

/** Fails after the limit. The work itself goes on, and how it ends then is ignored. */
export async function withTimeout<Value>(
  work: PromiseLike<Value>,
  ms = CHAT_SEND_TIMEOUT_MS,
  message = OFFLINE_SEND_ERROR,
): Promise<Value> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const limit = new Promise<never>((_, fail) => {
    timer = setTimeout(() => fail(new Error(tx(message))), ms);
  });
  try {
    return await Promise.race([work, limit]);
  } finally {
    clearTimeout(timer);
  }
}

/** Fails after the limit, and then has the work aborted: a write that was reported as failed must not arrive later. */
export async function withAbortingTimeout<Value>(
  work: (signal: AbortSignal) => PromiseLike<Value>,
  ms?: number,
): Promise<Value> {
  const limit = new AbortController();
  try {
    return await withTimeout(work(limit.signal), ms);
  } finally {
    limit.abort();
  }
}

/** Gives the fallback when the work fails or takes too long. */
export function withFallbackTimeout<Value, Fallback>(
  work: PromiseLike<Value>,
  ms: number,
  fallback: Fallback,
): Promise<Value | Fallback> {
  return withTimeout<Value | Fallback>(work, ms).catch(() => fallback);
}
