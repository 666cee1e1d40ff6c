import { type ReactNode, useEffect, useState } from 'react';
import { APP_UPDATE_PROMPT_EVENT } from '../../core/appIdentity.ts';
import { onWindowEvent } from '../../core/events/windowEvents.ts';
import { onAppResume } from '../../core/live/appResume.ts';
import { isAndroidShell } from '../../core/native/platform.ts';
import { checkForUpdate } from './checkForUpdate.ts';
import { ReleaseNotesDialog } from './ReleaseNotesDialog.tsx';
import { UpdateCard } from './UpdateCard.tsx';
import type { UpdateManifest } from './updateManifest.ts';

const CHECK_EVERY_MS = 15_000;

/**
 * Holds back an outdated Android application until it is updated. What it holds back stays as it is underneath, so that
 * nothing typed is lost.
 */
export function UpdateGate({ children }: { children: ReactNode }) {
  const update = usePendingUpdate();
  return (
    <>
      <div className="contents" inert={update !== null}>
        {children}
      </div>
      {update ? <UpdateCard update={update} /> : <ReleaseNotesDialog />}
    </>
  );
}

/** The newest answer counts: one that knows of no newer build lifts the block. */
function usePendingUpdate(): UpdateManifest | null {
  const [update, setUpdate] = useState<UpdateManifest | null>(null);

  useEffect(() => {
    if (!isAndroidShell()) return;
    let isMounted = true;
    const check = async () => {
      const answer = await checkForUpdate();
      if (isMounted) setUpdate(answer.status === 'available' ? answer.remote : null);
    };
    void check();
    const timer = setInterval(check, CHECK_EVERY_MS);
    const stopResume = onAppResume(check);
    const stopHearing = onWindowEvent(APP_UPDATE_PROMPT_EVENT, check);
    return () => {
      isMounted = false;
      clearInterval(timer);
      stopResume();
      stopHearing();
    };
  }, []);

  return update;
}
