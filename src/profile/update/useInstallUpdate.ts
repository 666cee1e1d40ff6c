import { useState } from 'react';
import { describeError } from '../../core/errors/describeError.ts';
import { tx } from '../../core/i18n/translate.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import { installUpdate } from './installUpdate.ts';

/** Starts the installation and tells the user what the phone asks for next. `permissionHint` is translated. */
export function useInstallUpdate(permissionHint: string) {
  const toast = useToast();
  const [isInstalling, setIsInstalling] = useState(false);

  const install = async (url: string) => {
    setIsInstalling(true);
    try {
      const { needsInstallPermission } = await installUpdate(url);
      if (needsInstallPermission) toast.warning(permissionHint);
      else toast.info(tx('Подтвердите установку в системном окне'));
    } catch (failure) {
      toast.error(describeError(failure));
    } finally {
      setIsInstalling(false);
    }
  };
  return { isInstalling, install };
}
