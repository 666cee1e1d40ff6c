import { useEffect, useState } from 'react';
import { APP_VERSION, APP_VERSION_TITLE } from '../../core/appIdentity.ts';
import { useIsNewcomer } from '../../core/auth/useIsNewcomer.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { deviceValues } from '../../core/storage/storedValues.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { SheetDialog } from '../../ui/dialogs/SheetDialog.tsx';

const SEEN_RELEASE_KEY = 'doroz:seen-release';
const RELEASE_NOTE =
  'Новый фирменный знак Dudov: мятное стекло и графит. Обновлены иконки приложения, чатов, браузера и установочных сборок.';

/** Tells once on each device what a version has brought. Newcomers have their first steps to take instead. */
export function ReleaseNotesDialog() {
  const { tx } = useLanguage();
  const isNewcomer = useIsNewcomer();
  const [isSeen, setIsSeen] = useState(wasReleaseSeen);
  const close = () => {
    rememberRelease();
    setIsSeen(true);
  };

  // Else the notes would open as soon as the first steps end.
  useEffect(() => {
    if (!isNewcomer) return;
    rememberRelease();
    setIsSeen(true);
  }, [isNewcomer]);

  return (
    <SheetDialog
      open={isNewcomer === false && !isSeen}
      onClose={close}
      title={tx(APP_VERSION_TITLE)}
      footer={
        <Button onClick={close} className="h-12 w-full">
          {tx('Понятно')}
        </Button>
      }
    >
      <div className="flex flex-col gap-3">
        <p className="text-muted text-small">{tx('Doroz {version}', { version: APP_VERSION })}</p>
        <p>{tx(RELEASE_NOTE)}</p>
        <ul className="flex flex-col gap-1">
          <li>{tx('• Задачи и склад без лишних экранов')}</li>
          <li>{tx('• Накладные с фото и акты')}</li>
        </ul>
      </div>
    </SheetDialog>
  );
}

/** Without a memory the notes would come back at every start, so they stay away. */
function wasReleaseSeen(): boolean {
  const seen = deviceValues.read(SEEN_RELEASE_KEY);
  return seen === APP_VERSION || !deviceValues.write(SEEN_RELEASE_KEY, seen ?? '');
}

function rememberRelease(): void {
  deviceValues.write(SEEN_RELEASE_KEY, APP_VERSION);
}
