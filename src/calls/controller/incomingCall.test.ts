/*
 * Checks that an incoming call on a page without `crypto.subtle` ends in a single error toast and
 * does not become the line's current call.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { CallRow } from '../signals/callRows.ts';
import type { CallLine } from './call.ts';
import { receiveCall } from './incomingCall.ts';

afterEach(() => vi.unstubAllGlobals());

test('a page without ciphers says why it does not ring, and leaves the call to the other devices', () => {
  vi.stubGlobal('crypto', { subtle: undefined });
  const error = vi.fn();
  const line = { toast: { error }, current: null, heard: new Set() } as unknown as CallLine;
  const row = { id: 'call', conversation_id: 'chat', caller_id: 'anna', kind: 'audio', started_at: '2026-01-01' };
  // Announces the same call twice: the second pass stops at `heard`, so the toast shows once.
  for (const _ of ['push', 'row']) receiveCall(line, row as CallRow);
  expect(error.mock.calls).toEqual([['Нет ключа чата', 'Откройте переписку и пусть наберут снова.']]);
  expect(line.current).toBeNull();
});
