import { PendingActionsDialog } from './PendingActionsDialog.tsx';
import { NextTourPrompt } from './tour/NextTourPrompt.tsx';
import type { TourHost } from './tour/useTourHost.ts';
import { OnboardingWizard } from './wizard/OnboardingWizard.tsx';

/** What the first steps lay over the frame. The frame loads it only while `host.isShowing`. */
export default function OnboardingLayers({ host, chatHasPending }: { host: TourHost; chatHasPending: boolean }) {
  return (
    <>
      {host.showsWizard && (
        <OnboardingWizard
          preferFullCourse={host.isRestarted}
          onComplete={host.finishOnboarding}
          onStartTraining={host.startCourse}
        />
      )}
      {host.offeredTour && (
        <NextTourPrompt
          view={host.offeredTour}
          completedTours={host.completedTours}
          onContinue={() => host.startSingleTour(host.offeredTour!)}
          onDismiss={host.dismissOffer}
        />
      )}
      {host.showsPending && <PendingActionsDialog chatHasPending={chatHasPending} onClose={host.closePending} />}
    </>
  );
}
