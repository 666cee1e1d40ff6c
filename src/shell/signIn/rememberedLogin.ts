const KEY = 'doroz_remembered_login';

/** What the sign-in form begins with. The password is never kept. */
export interface RememberedLogin {
  email: string;
  remember: boolean;
}

export function readRememberedLogin(): RememberedLogin {
  try {
    const { email, remember } = JSON.parse(localStorage.getItem(KEY) ?? '{}') as Partial<RememberedLogin>;
    return { email: typeof email === 'string' ? email : '', remember: remember !== false };
  } catch {
    return { email: '', remember: true };
  }
}

export function saveRememberedLogin(email: string, remember: boolean): void {
  try {
    localStorage.setItem(KEY, JSON.stringify({ email: remember ? email : '', remember }));
  } catch {
    // He types it again next time.
  }
}
