import type { ReactNode } from 'react';
import { useWindowEvents } from '../../core/events/useWindowEvents.ts';
import { useLoader } from '../../core/live/useLoader.ts';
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
  const { data: answer, reload } = useLoader({
    key: isAndroidShell() ? 'app-update' : null,
    read: () => checkForUpdate(),
    pollMs: CHECK_EVERY_MS,
    worksOffline: true,
  });
  useWindowEvents({ 'app-update-prompt': reload });
  return answer?.status === 'available' ? answer.remote : null;
}
