/*
 * Keeps the e-mail and the choice to remember it on the device, as one JSON value.
 */
import { deviceValues } from '../../core/storage/storedValues.ts';

const KEY = 'doroz_remembered_login';

/** What the sign-in form begins with. The password is never kept. */
export interface RememberedLogin {
  email: string;
  remember: boolean;
}

export function readRememberedLogin(): RememberedLogin {
  const { email, remember } = (deviceValues.readJson(KEY) ?? {}) as Partial<RememberedLogin>;
  // Stored data may be absent or misshapen. Only an explicit false turns remembering off, so it
  // starts switched on.
  return { email: typeof email === 'string' ? email : '', remember: remember !== false };
}

export function saveRememberedLogin(email: string, remember: boolean): void {
  // Opting out overwrites an earlier address but keeps the choice.
  deviceValues.writeJson(KEY, { email: remember ? email : '', remember });
}
