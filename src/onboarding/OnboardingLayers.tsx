/*
 * Chooses which onboarding layers to draw from the state in `host`, and wires their buttons back
 * to its methods. It keeps no state itself: finishing, skipping or dismissing calls the host,
 * whose next state removes the layer. The conditions are independent of one another, so keeping
 * two layers from showing together is up to the host. A running tour draws two parts from the same
 * view, the sample screen and the overlay that explains it.
 */
import { TourDemoScreen } from './demo/TourDemoScreen.tsx';
import { PendingActionsDialog } from './PendingActionsDialog.tsx';
import { NextTourPrompt } from './tour/NextTourPrompt.tsx';
import { TourOverlay } from './tour/TourOverlay.tsx';
import { findTourForView } from './tour/tourCourse.ts';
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
      {host.tour && (
        <>
          <TourDemoScreen view={host.tour} />
          <TourOverlay
            tour={findTourForView(host.tour)}
            hasMoreInCourse={host.hasMoreInCourse}
            onComplete={host.finishTour}
            onSkip={host.skipTour}
          />
        </>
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
