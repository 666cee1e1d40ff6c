/*
 * Shows what went wrong and offers the ways out: reload, clear the device, report the problem or
 * copy its code. Each of the last three buttons keeps its own state, so one that fails leaves the
 * others usable. Texts go through the plain tx function, not the language hook, and so need no
 * provider.
 */
import Check from 'lucide-react/icons/check';
import Copy from 'lucide-react/icons/copy';
import { type ComponentType, useState } from 'react';
import { SUPPORT_MAIL_LINK } from '../../core/appIdentity.ts';
import { tx } from '../../core/i18n/translate.ts';
import { readMutations } from '../../core/offline/queueStore.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { copyText } from '../../ui/controls/copyText.ts';
import { Loader } from '../../ui/controls/Loader.tsx';
import { AppBackdrop } from '../../ui/layout/AppBackdrop.tsx';
import { describeErrorScreen } from './describeErrorScreen.ts';
import { resetCacheAndSession } from './resetCacheAndSession.ts';

interface ErrorScreenProps {
  /**
   * Unknown because JavaScript can throw any value, not just an Error.
   */
  error: unknown;
  /** Takes the whole window instead of the place of a view. */
  full: boolean;
}

/** Stands outside all providers: the error may have come from any of them. */
export function ErrorScreen({ error, full }: ErrorScreenProps) {
  const { title, subtitle, code } = describeErrorScreen(error);
  return (
    <div
      role="alert"
      className={`relative flex flex-col items-center px-6 py-8 text-center ${full ? 'min-h-dvh' : 'min-h-48 flex-1 overflow-y-auto'}`}
    >
      {full && <AppBackdrop />}
      {/* Centred by its margins: a window lower than the text scrolls from its beginning. */}
      <div className="relative my-auto flex w-full max-w-80 flex-col items-center gap-3">
        <span className="text-accent">
          <Loader compact size={96} />
        </span>
        <h1 className="mt-3 font-semibold text-title">{tx(title)}</h1>
        <p className="mb-3 text-balance text-muted">{tx(subtitle)}</p>
        <Button className="w-full" onClick={() => location.reload()}>
          {tx('Обновить страницу')}
        </Button>
        <ResetButton />
        <SupportButton code={code} />
        <CodeButton code={code} />
      </div>
    </div>
  );
}

/** Writes that never reached the backend would go too: then the first press only says so. */
function ResetButton() {
  // Doubles as the sign that the warning has been given: 0 means not yet.
  const [unsent, setUnsent] = useState(0);
  const reset = async () => {
    // With three unsent writes the first press shows the number and turns the button red, and the
    // second skips the check and clears. Writes in 'syncing' count too, as their arrival is not
    // confirmed. A queue that cannot be read counts as empty, otherwise a broken store would block
    // the reset.
    const drafts = unsent > 0 ? [] : await readMutations(['pending', 'error', 'syncing']).catch(() => []);
    if (drafts.length > 0) setUnsent(drafts.length);
    else await resetCacheAndSession();
  };
  return (
    <>
      {unsent > 0 && (
        <p role="status" className="text-danger text-small">
          {tx('Не отправлено изменений: {n}. Они будут удалены с этого устройства.', { n: unsent })}
        </p>
      )}
      <Button variant={unsent > 0 ? 'danger' : 'secondary'} className="w-full" onClick={reset}>
        {tx(unsent > 0 ? 'Удалить и очистить' : 'Очистить кэш и сессию')}
      </Button>
    </>
  );
}

/**
 * Only the props are described here, as the component itself is loaded on the press.
 */
type SupportDialog = ComponentType<{ open: boolean; onClose: () => void; initialMessage?: string }>;

function SupportButton({ code }: { code: string }) {
  const [Dialog, setDialog] = useState<SupportDialog | null>(null);
  const [isOpen, setIsOpen] = useState(false);
  const open = async () => {
    try {
      const { StandaloneSupportDialog } = await import('../../profile/support/StandaloneSupportDialog.tsx');
      // React calls a function given to a state setter as an updater, so the component is wrapped
      // in one that returns it.
      setDialog(() => StandaloneSupportDialog);
      setIsOpen(true);
    } catch {
      // What broke the page may have broken the form as well; the mailbox remains.
      if (SUPPORT_MAIL_LINK) location.href = SUPPORT_MAIL_LINK;
    }
  };
  return (
    <>
      <Button variant="ghost" className="w-full" onClick={open}>
        {tx('Сообщить о проблеме')}
      </Button>
      {Dialog && (
        <Dialog open={isOpen} onClose={() => setIsOpen(false)} initialMessage={tx('Код ошибки: {code}', { code })} />
      )}
    </>
  );
}

const COPIED_MS = 1600;

function CodeButton({ code }: { code: string }) {
  const [isCopied, setIsCopied] = useState(false);
  const copy = async () => {
    try {
      await copyText(code);
    } catch {
      // The label must not claim a copy that failed. The code stays readable on the button.
      return;
    }
    setIsCopied(true);
    // Brings back the label with the code, so that it can be read and copied again.
    setTimeout(() => setIsCopied(false), COPIED_MS);
  };
  const Icon = isCopied ? Check : Copy;
  return (
    <button type="button" onClick={copy} className="inline-flex min-h-11 items-center gap-2 px-3 text-muted text-small">
      <Icon size={14} aria-hidden />
      {isCopied ? tx('Скопировано') : tx('Код ошибки: {code} · Скопировать код', { code })}
    </button>
  );
}
