/*
 * Shows the installed version, tells whether a newer one is published and offers the step that
 * fits the platform. useUpdateCheck supplies the answer, first from its loader and later from a
 * check by hand, which replaces the loaded one. From that answer the panel derives the status line
 * and the buttons: inside the native shell an available update can be installed, while a browser
 * gets a download link.
 */
import { useState } from 'react';
import { APP_VERSION_LABEL } from '../../core/appIdentity.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { useLoader } from '../../core/live/useLoader.ts';
import { isNativeShell } from '../../core/native/platform.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { InlineLoader } from '../../ui/controls/Loader.tsx';
import { useToast } from '../../ui/toast/useToast.ts';
import { checkForUpdate, type UpdateCheckResult } from './checkForUpdate.ts';
import { useInstallUpdate } from './useInstallUpdate.ts';

const CHECK_FAILED = 'Не удалось проверить обновления. Попробуйте ещё раз.';
const NOTHING_PUBLISHED = 'Информация об обновлениях пока недоступна';
const UP_TO_DATE = 'Установлена актуальная версия';

/** Which version runs here, and the way to a newer one. */
export function AppUpdatePanel({ compact = false }: { compact?: boolean }) {
  const { tx } = useLanguage();
  const { answer, isChecking, checkAgain } = useUpdateCheck();
  const { isInstalling, install } = useInstallUpdate(
    tx('Разрешите установку из этого источника и нажмите «Обновить» ещё раз'),
  );
  // Only the answers "available" and "current" carry a manifest; "missing", "error" and a check
  // still under way all give null here.
  const remote = answer && 'remote' in answer ? answer.remote : null;
  // Decides which button is shown. Without an installable update the button repeats the check
  // instead.
  const canInstall = isNativeShell() && answer?.status === 'available';
  // Checking and installing block each other, so the answer isn't replaced by hand while a package
  // is being installed.
  const isBusy = isChecking || isInstalling;

  const look = { size: compact ? 'sm' : 'md', className: compact ? '' : 'w-full' } as const;
  // The link for a browser needs only a manifest, so it also appears when the web build itself is
  // current.
  const actions = (
    <>
      {remote && !isNativeShell() && (
        <a
          href={remote.apkUrl}
          target="_blank"
          rel="noopener noreferrer"
          className="inline-flex min-h-11 items-center font-semibold text-accent-text text-small"
        >
          {tx('Скачать для Android')}
        </a>
      )}
      {canInstall && remote ? (
        <Button disabled={isBusy} onClick={() => install(remote.apkUrl)} {...look}>
          {isInstalling && <InlineLoader size={18} />}
          {tx(isInstalling ? 'Скачиваем…' : 'Обновить')}
        </Button>
      ) : (
        <Button variant="secondary" disabled={isBusy} onClick={checkAgain} {...look}>
          {isChecking && <InlineLoader size={18} />}
          {tx(isChecking ? 'Проверяем…' : compact ? 'Проверить обновления' : 'Проверить')}
        </Button>
      )}
    </>
  );

  // The compact form puts the version into the heading and leaves out the release notes. The full
  // form shows an ellipsis for the version until the first answer is there.
  return (
    <section className="flex flex-col gap-1 p-4">
      <h3 className="font-semibold">{compact ? APP_VERSION_LABEL : tx('Обновление приложения')}</h3>
      {!compact && <p className="text-muted text-small">Doroz {answer?.localName ?? '…'}</p>}
      <p role="status" className="text-muted text-small">
        {statusLine(answer, tx)}
      </p>
      {!compact && answer?.status === 'available' && answer.remote.notes && <p>{tx(answer.remote.notes)}</p>}
      <div className={compact ? 'mt-2 flex flex-wrap items-center gap-x-4 gap-y-1' : 'mt-2 flex flex-col gap-2'}>
        {actions}
      </div>
    </section>
  );
}

type Translate = ReturnType<typeof useLanguage>['tx'];

function statusLine(answer: UpdateCheckResult | null, tx: Translate): string {
  // Null means that no answer has come yet. During a later check by hand the previous answer stays
  // in this line, and only the button tells of the check.
  if (!answer) return tx('Проверяем…');
  // In a browser "current" speaks of the web version, as there is no installed application to call
  // up to date. An available update is worded alike on both.
  if (answer.status === 'current' && !isNativeShell()) return tx('Веб-версия актуальна');
  return describeAnswer(answer, tx);
}

/**
 * Shared by the status line and the toast, so both say the same. For an error it gives one general
 * text and not the message inside the answer.
 */
function describeAnswer(answer: UpdateCheckResult, tx: Translate): string {
  if (answer.status === 'available') return tx('Доступна {version}', { version: answer.remote.versionName });
  if (answer.status === 'current') return tx(UP_TO_DATE);
  return tx(answer.status === 'missing' ? NOTHING_PUBLISHED : CHECK_FAILED);
}

/** Checks once by itself; a check that the user asked for also answers by a toast. */
function useUpdateCheck() {
  const toast = useToast();
  const { tx } = useLanguage();
  const { data: answer = null, change } = useLoader({
    key: 'app-update',
    read: () => checkForUpdate(),
    worksOffline: true,
  });
  const [isChecking, setIsChecking] = useState(false);

  // Calls checkForUpdate directly to have the result at hand for the toast, then puts it into the
  // loader's data so that the panel shows it too. No try is needed, because a failed check arrives
  // as an answer with the status "error".
  const checkAgain = async () => {
    setIsChecking(true);
    const next = await checkForUpdate();
    change(() => next);
    setIsChecking(false);
    if (next.status === 'error') toast.error(describeAnswer(next, tx));
    else toast.info(describeAnswer(next, tx));
  };
  return { answer, isChecking, checkAgain };
}
