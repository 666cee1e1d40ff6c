/*
 * Fills the screen with a notice that a newer version is needed and a button that installs it.
 * UpdateGate mounts it while an update is pending and takes it away when an answer no longer
 * reports one, so the card has no open state and passes no close handler. The manifest supplies
 * the texts and the link; useInstallUpdate runs the installation and reports whether it is under
 * way.
 */
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { AppPlugin } from '../../core/native/appPlugin.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { InlineLoader } from '../../ui/controls/Loader.tsx';
import { Logo } from '../../ui/controls/Logo.tsx';
import { DialogFrame } from '../../ui/dialogs/DialogFrame.tsx';
import { useHardwareBack } from '../../ui/dialogs/hardwareBack.ts';
import type { UpdateManifest } from './updateManifest.ts';
import { useInstallUpdate } from './useInstallUpdate.ts';

/**
 * Stands in when the manifest has no notes; parseUpdateManifest gives an empty string then, which
 * is why the choice below uses || and not ??.
 */
const DEFAULT_UPDATE_NOTE = 'Доступна новая версия. Нажмите «Обновить».';

/** Covers everything but the toasts, which tell how the installation goes on. */
export function UpdateCard({ update }: { update: UpdateManifest }) {
  const { tx } = useLanguage();
  // While isInstalling is true the button is disabled, so a second press doesn't start the same
  // installation again.
  const { isInstalling, install } = useInstallUpdate(tx('Разрешите установку из этого источника и нажмите ещё раз'));
  // Otherwise the back button would move the frame underneath.
  useHardwareBack(true, () => void AppPlugin.minimizeApp().catch(() => undefined));

  // The notes keep their line breaks through whitespace-pre-line, so a release can be described in
  // several lines of plain text.
  return (
    <DialogFrame
      open
      layer="block"
      backdrop={false}
      aria-labelledby="update-title"
      layerClassName="overflow-y-auto bg-bg p-4"
      className="m-auto w-full max-w-96 gap-3 rounded-sheet border border-border bg-card p-6 shadow-raised"
    >
      <Logo size={48} alt="" />
      <h1 id="update-title" className="mt-1 font-semibold text-heading">
        {tx('Вышло обновление')}
      </h1>
      <p className="whitespace-pre-line text-muted">{tx(update.notes || DEFAULT_UPDATE_NOTE)}</p>
      <p className="font-medium text-small">{tx('Нужна {version}', { version: update.versionName })}</p>
      <Button disabled={isInstalling} onClick={() => install(update.apkUrl)} className="mt-2 h-12 w-full">
        {isInstalling && <InlineLoader size={18} />}
        {tx(isInstalling ? 'Скачиваем…' : 'Обновить')}
      </Button>
    </DialogFrame>
  );
}
