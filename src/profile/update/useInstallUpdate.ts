/*
 * Runs the installation through useAction, which supplies the busy state handed out as
 * isInstalling. What the work throws becomes an error toast, and what it returns decides between a
 * warning and an information toast.
 */
import { describeError } from '../../core/errors/describeError.ts';
import { tx } from '../../core/i18n/translate.ts';
import { useAction } from '../../ui/controls/useAction.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import { installUpdate } from './installUpdate.ts';

/** Starts the installation and tells the user what the phone asks for next. `permissionHint` is translated. */
export function useInstallUpdate(permissionHint: string) {
  const toast = useToast();
  const { isBusy, run } = useAction();
  const install = (url: string) =>
    run(
      (failure) => toast.error(describeError(failure)),
      async () => {
        const { needsInstallPermission } = await installUpdate(url);
        // A missing permission comes back as a result, not as a failure, so it gets the hint.
        if (needsInstallPermission) toast.warning(permissionHint);
        else toast.info(tx('Подтвердите установку в системном окне'));
      },
    );
  return { isInstalling: isBusy, install };
}
