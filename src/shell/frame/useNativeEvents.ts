import { useEffect, useEffectEvent } from 'react';
import { dispatchAppResume } from '../../core/live/appResume.ts';
import { AppPlugin } from '../../core/native/appPlugin.ts';
import { isNativeShell } from '../../core/native/platform.ts';

/** The phone's own back button, and its word that the application is in front again. */
export function useNativeEvents(goBack: () => boolean): void {
  const pressBack = useEffectEvent(() => {
    if (!goBack()) void AppPlugin.minimizeApp().catch(() => undefined);
  });

  useEffect(() => {
    if (!isNativeShell()) return;
    const listeners = [
      AppPlugin.addListener('backButton', () => pressBack()),
      AppPlugin.addListener('appStateChange', ({ isActive }) => {
        if (isActive) dispatchAppResume();
      }),
    ];
    // An older shell lacks the plugin; the application works without it.
    for (const listener of listeners) listener.catch(() => undefined);
    return () => {
      for (const listener of listeners)
        void listener.then(
          ({ remove }) => remove(),
          () => undefined,
        );
    };
  }, []);
}
