import { useEffect, useEffectEvent, useState } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { readEndedSession } from '../../core/auth/endedSession.ts';
import { errorToText } from '../../core/auth/errorToText.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { useAnsweredByTyping } from '../../ui/controls/useAnsweredByTyping.ts';
import { useReentryLock } from '../../ui/controls/useReentryLock.ts';
import { hapticError } from '../../ui/motion/haptics.ts';
import { findMistake, type SignInFields } from './findMistake.ts';
import { readRememberedLogin } from './rememberedLogin.ts';
import { readGoogleRefusal, type SignInPanel, startMode, startPanel } from './signInStart.ts';

/** What stands above the fields, in the user's language. */
export interface Notice {
  info?: string;
  error?: string;
  /** The field that the error is about. */
  field?: keyof SignInFields;
}

export type SignInForm = ReturnType<typeof useSignInForm>;
type Work = 'submit' | 'resend' | 'google';

const RESEND_PAUSE_MS = 60_000;
const END_TEXTS = {
  'signed out': 'Вход на этом устройстве завершён. Войдите снова.',
  'account deleted': 'Ваш аккаунт удалён. Войти в него больше нельзя.',
};

/** What all panels of the sign-in screen share: the typed texts, the one request under way, and what came of it. */
export function useSignInForm() {
  const { passwordRecovery, emailLinkError } = useAuth();
  const { lang, tx } = useLanguage();
  const [fields, setFields] = useState<SignInFields>(startFields);
  const [mode, setMode] = useState(() => startMode(location));
  const [panel, setPanel] = useState(() => startPanel(location));
  const [notice, setNotice] = useState<Notice>(() => {
    const end = readEndedSession();
    return end ? { error: tx(END_TEXTS[end]) } : {};
  });
  const [work, setWork] = useState<Work | null>(null);
  const [resendAt, setResendAt] = useState(0);
  const lock = useReentryLock();

  // The notice was worded in the language of its moment.
  const [noticeLanguage, setNoticeLanguage] = useState(lang);
  if (noticeLanguage !== lang) {
    setNoticeLanguage(lang);
    setNotice({});
  }

  useAnsweredByTyping(notice.error !== undefined, () => setNotice(({ info }) => ({ info })));
  const say = (next: Notice) => {
    if (next.error) hapticError();
    setNotice(next);
  };
  const openPanel = (next: SignInPanel, said: Notice = {}) => {
    setPanel(next);
    say(said);
  };

  const run = async (kind: Work, request: () => Promise<Notice>) => {
    if (!lock.tryLock()) return;
    setWork(kind);
    setNotice(({ info }) => (kind === 'resend' ? { info } : {}));
    try {
      say(await request());
    } catch (failure) {
      say({ error: errorToText(failure, tx('Не удалось выполнить запрос.')) });
    } finally {
      lock.unlock();
      setWork(null);
    }
  };

  const followMails = useEffectEvent(() => {
    if (emailLinkError) openPanel(passwordRecovery ? panel : 'forgot', { error: emailLinkError });
    else if (passwordRecovery) setPanel('reset');
    else setPanel(startPanel(location));
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change is a mail's link that has been judged.
  useEffect(followMails, [passwordRecovery, emailLinkError]);

  const tellGoogleRefusal = useEffectEvent(() => {
    const refusal = readGoogleRefusal(location);
    if (refusal === null) return;
    history.replaceState(null, '', location.pathname + location.search);
    say({ error: errorToText(refusal, tx('Не удалось войти через Google.')) });
  });
  useEffect(tellGoogleRefusal, []);

  return {
    fields,
    mode,
    panel,
    notice,
    work,
    /** When another code may be asked for. */
    resendAt,
    openPanel,
    run,
    change: (patch: Partial<SignInFields>) => setFields((now) => ({ ...now, ...patch })),
    pauseResend: () => setResendAt(Date.now() + RESEND_PAUSE_MS),
    switchMode() {
      setMode(mode === 'signin' ? 'signup' : 'signin');
      setNotice({});
    },
    /** Sends the form once nothing in it is missing or wrong. `typed` is what the fields don't hold yet. */
    submit(request: (fields: SignInFields) => Promise<Notice>, typed: Partial<SignInFields> = {}) {
      const sent = { ...fields, ...typed };
      const mistake = findMistake(panel, mode, sent);
      if (!mistake) return run('submit', () => request({ ...sent, email: sent.email.trim() }));
      say({ error: tx(mistake.text), field: mistake.field });
      document.getElementById(mistake.field)?.focus();
    },
  };
}

function startFields(): SignInFields {
  return { email: readRememberedLogin().email, password: '', fullName: '', code: '', newPassword: '' };
}
