import { useEffect, useState } from 'react';
import { useGuardian } from '../../assistant/chat/card/guardianContext.ts';
import { useAuth } from '../../core/auth/authContext.ts';
import { readCompletedTours, saveCompletedTours } from '../../core/auth/onboardingFlags.ts';
import { INITIAL_VIEW, type ViewId } from '../../core/navigation/views.ts';
import { useFirstRun } from '../wizard/useFirstRun.ts';
import { nextUnfinishedTour, TOUR_VIEWS, type TourView, tourUsesDemo } from './tourOrder.ts';

/** Lets the screen under a tour draw before the overlay measures it. */
const START_DELAY_MS = 220;

interface Frame {
  show(view: ViewId): void;
  /** Goes to the first view and forgets the way back. */
  reset(): void;
}

interface Run {
  view: TourView;
  /** The tours of the course that follow; none for a tour that was started by itself. */
  remaining?: TourView[];
  hasBegun: boolean;
}

export type TourHost = ReturnType<typeof useTourHost>;

/** When the wizard shows, which tour runs and which is offered next. The frame is made anew for another user. */
export function useTourHost(userId: string, frame: Frame) {
  const { completeOnboarding } = useAuth();
  const { hasPendingActions } = useGuardian();
  const isFirstRun = useFirstRun();
  const [isRestarted, setIsRestarted] = useState(false);
  const [run, setRun] = useState<Run>();
  const [offeredTour, setOfferedTour] = useState<TourView>();
  const [showsPending, setShowsPending] = useState(false);
  const [completedTours, setCompletedTours] = useState(() => readCompletedTours(userId));
  const tour = run?.hasBegun ? run.view : undefined;
  const showsWizard = isFirstRun || isRestarted;

  useEffect(() => {
    if (!run || run.hasBegun) return;
    const timer = setTimeout(() => setRun({ ...run, hasBegun: true }), START_DELAY_MS);
    return () => clearTimeout(timer);
  }, [run]);

  useEffect(() => {
    if (!tour) return;
    document.documentElement.setAttribute('data-doroz-tour', tour);
    return () => document.documentElement.removeAttribute('data-doroz-tour');
  }, [tour]);

  function startTour(view: TourView, remaining?: TourView[]) {
    setOfferedTour(undefined);
    frame.show(tourUsesDemo(view) ? 'learning' : 'chat');
    setRun({ view, remaining, hasBegun: false });
  }

  function skipTour() {
    setRun(undefined);
    frame.show('learning');
  }

  function storeCompleted(views: string[]) {
    setCompletedTours(views);
    saveCompletedTours(userId, views);
  }

  function leaveWizard() {
    setIsRestarted(false);
    void completeOnboarding();
  }

  return {
    isShowing: showsWizard || showsPending || Boolean(run || offeredTour),
    showsWizard,
    isRestarted,
    showsPending,
    tour,
    hasMoreInCourse: Boolean(run?.remaining?.length),
    offeredTour,
    completedTours,
    skipTour,
    startSingleTour: (view: TourView) => startTour(view),
    dismissOffer: () => setOfferedTour(undefined),
    closePending: () => setShowsPending(false),

    finishOnboarding() {
      leaveWizard();
      frame.reset();
    },

    startCourse() {
      if (hasPendingActions) return setShowsPending(true);
      leaveWizard();
      startTour(TOUR_VIEWS[0], TOUR_VIEWS.slice(1));
    },

    finishTour() {
      if (!run) return;
      const completed = [...new Set([...completedTours, run.view])];
      storeCompleted(completed);
      if (run.remaining?.length) return startTour(run.remaining[0], run.remaining.slice(1));
      skipTour();
      if (!run.remaining) setOfferedTour(nextUnfinishedTour(completed, run.view));
    },

    restartOnboarding() {
      if (hasPendingActions) return setShowsPending(true);
      storeCompleted([]);
      setIsRestarted(true);
      frame.show(INITIAL_VIEW);
    },

    /** The back button ends a tour that runs or is about to. Under a wizard that can't be closed nothing moves. */
    goBack(): boolean {
      if (run) skipTour();
      return Boolean(run) || showsWizard;
    },
  };
}
