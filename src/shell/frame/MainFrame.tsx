/*
 * Builds the screen around the views: dock, header, offline strip, panes and onboarding. One
 * navigation object holds the state; hooks for events, taps, gestures and the back button change
 * it, and the render derives from it which bars are visible. The open sections are read once here
 * and handed to navigation, guard, dock, search and panes, so that these agree on what is open.
 * Hooks that take the navigation have to come after it, and the tours before the back handler that
 * asks them.
 */
import { Suspense, useEffect, useRef, useState } from 'react';
import type { Profile } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { startOfflineAutoFlush } from '../../core/offline/autoFlush.ts';
import { flushOfflineQueue } from '../../core/offline/flushQueue.ts';
import { useOfflineStatus } from '../../core/offline/useOfflineStatus.ts';
import { useVisibleTabs } from '../../core/workspace/visibleTabs.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { workspaceKind } from '../../core/workspace/workspaceKind.ts';
import { useTourHost } from '../../onboarding/tour/useTourHost.ts';
import { NotificationBell } from '../../push/inbox/NotificationBell.tsx';
import { useTapRouting } from '../../push/taps/useTapRouting.ts';
import { useChatKeyboard } from '../../ui/chat/useChatKeyboard.ts';
import { dispatchHardwareBack } from '../../ui/dialogs/hardwareBack.ts';
import { AppBackdrop } from '../../ui/layout/AppBackdrop.tsx';
import { FrameSlotsContext, useFrameSlots } from '../../ui/layout/FrameSlot.tsx';
import { lazyPart } from '../../ui/layout/lazyPart.tsx';
import { isAlwaysSecure } from '../../ui/media/secureScreen.ts';
import { useSecureScreen } from '../../ui/media/useSecureScreen.ts';
import { Dock } from '../dock/Dock.tsx';
import { neighbourDockSlot } from '../dock/dockOrder.ts';
import { useDockUnreadCounter } from '../dock/useDockUnreadCounter.ts';
import { SearchPalette } from '../search/SearchPalette.tsx';
import { FrameHeader } from './FrameHeader.tsx';
import { headerTitle, WORK_LABELS } from './headerTitle.ts';
import { firstOpenTab } from './navigationState.ts';
import { OfflineStrip } from './OfflineStrip.tsx';
import { useAnnouncedTasks } from './useAnnouncedTasks.ts';
import { useBrowserBack } from './useBrowserBack.ts';
import { useFrameEvents } from './useFrameEvents.ts';
import { useNativeEvents } from './useNativeEvents.ts';
import { useNavigation } from './useNavigation.ts';
import { useQueuedDrafts } from './useQueuedDrafts.ts';
import { useSwipeNavigation } from './useSwipeNavigation.ts';
import { useViewGuard } from './useViewGuard.ts';
import { ViewPanes } from './ViewPanes.tsx';
import './frame.css';

const OnboardingLayers = lazyPart(() => import('../../onboarding/OnboardingLayers.tsx'));

/** Views that bring a search of their own. */
const VIEWS_WITHOUT_SEARCH = ['shift', 'direct_chat', 'chat', 'team_chat'];

/** The one screen of the signed-in application: it holds all views and knows which one is shown. */
export function MainFrame({ profile }: { profile: Profile }) {
  const speech = useLanguage();
  const frame = useRef<HTMLDivElement>(null);
  const main = useRef<HTMLElement>(null);
  const { workspaces, currentWorkspace, currentWorkspaceId } = useWorkspace();
  // The list of open sections and whether it is still loading; a null list means that nothing is
  // restricted.
  const sections = useVisibleTabs();
  const offline = useOfflineStatus();
  const drafts = useQueuedDrafts(currentWorkspaceId);
  const isTyping = useChatKeyboard(frame);
  // The dock and the header attach their elements through `slotRef`, and the context around the
  // panes hands the slots down, so a view can fill places outside its own tree.
  const { slots, slotRef } = useFrameSlots();

  const navigation = useNavigation(sections);
  const { state, move, goToView, openWork } = navigation;
  // Both values come from events rather than from the navigation state: the pending mark goes to
  // the dock and the onboarding, the request counter through the panes to the profile.
  const { chatHasPending, openSpaceRequest } = useFrameEvents(navigation);
  useViewGuard(navigation, sections);
  useTapRouting();
  useAnnouncedTasks(profile.id);
  // The function itself is given to useState, so React calls it for the initial state and keeps
  // the answer for later renders.
  const [isDeviceSecure] = useState(isAlwaysSecure);
  // Either reason is enough: the device's own setting or the flag in the profile, which has to be
  // exactly true, so a missing one doesn't count.
  useSecureScreen(isDeviceSecure || profile.block_chat_share === true);
  useAutoFlush(currentWorkspaceId);
  useDockUnreadCounter(profile.id, workspaces);

  const tours = useTourHost(profile.id, { show: (view) => move({ view }), reset: navigation.reset });

  // The order matters: the first handler with a truthy result ends the chain. Navigation takes a
  // step only when neither dispatchHardwareBack nor the tours have used the press, so one press
  // never does two things.
  const goBack = () => dispatchHardwareBack() || tours.goBack() || navigation.goBack();
  useNativeEvents(goBack);
  useBrowserBack(navigation.stepsBack, goBack);

  const { view, peer } = state;
  // The team chat is a thread as soon as it is shown, while direct_chat with a null peer is still
  // the list of chats and keeps the dock.
  const isThreadOpen = view === 'team_chat' || (view === 'direct_chat' && peer !== null);
  // Also decides whether swipes work: with the dock away there is no row of slots to move along.
  const hasDock = !isThreadOpen && !isTyping && !tours.showsWizard;
  // In one step, so that the way back leads to the chat that was open.
  const openPlace = (place: 'direct_chat' | 'chat' | 'profile') => move({ view: place, peer: null });
  useSwipeNavigation(main, hasDock, (direction) => {
    const slot = neighbourDockSlot(view, direction);
    // 'work' is a slot of the dock and not a view, so openWork has to choose where it leads;
    // without a neighbour the swipe does nothing.
    if (slot === 'work') openWork();
    else if (slot) goToView(slot);
  });

  // Stays after the network is back while drafts wait: online with 2 drafts it offers to send
  // them, online with 0 it goes away.
  const hasStrip = offline || drafts > 0;

  return (
    <div className="h-dvh">
      <div ref={frame} className="frame" data-dock={hasDock || undefined}>
        <AppBackdrop />
        <Dock
          current={view}
          pendingDoroz={chatHasPending}
          showWork={firstOpenTab(sections) !== null}
          sideRef={slotRef('side')}
          onMessages={() => openPlace('direct_chat')}
          onDoroz={() => openPlace('chat')}
          onWork={openWork}
          onProfile={() => openPlace('profile')}
        />
        <div className="frame-column">
          {hasStrip && (
            <OfflineStrip
              offline={offline}
              drafts={drafts}
              onSend={() => currentWorkspaceId && void flushOfflineQueue(currentWorkspaceId)}
            />
          )}
          <FrameHeader
            title={headerTitle(view, WORK_LABELS[workspaceKind(currentWorkspace)], speech)}
            barRef={slotRef('bar')}
            isThread={isThreadOpen}
          >
            <SearchPalette hideTrigger={VIEWS_WITHOUT_SEARCH.includes(view)} visibleTabs={sections.visibleTabs} />
            <NotificationBell userId={profile.id} />
          </FrameHeader>
          <main ref={main} className="frame-main">
            <FrameSlotsContext value={slots}>
              <ViewPanes
                userId={profile.id}
                navigation={navigation}
                sections={sections}
                tours={tours}
                openSpaceRequest={openSpaceRequest}
              />
            </FrameSlotsContext>
          </main>
        </div>
      </div>
      <Suspense>{tours.isShowing && <OnboardingLayers host={tours} chatHasPending={chatHasPending} />}</Suspense>
    </div>
  );
}

/** Sends what waits for the network, always for the space that is open then. */
function useAutoFlush(workspaceId: string | null): void {
  // The ref lets a sender that was started once read the newest id; a plain variable in its
  // closure would stay at the first space.
  const current = useRef(workspaceId);
  useEffect(() => {
    current.current = workspaceId;
  }, [workspaceId]);
  // Starts once for the life of the frame. What startOfflineAutoFlush returns is handed to React
  // as the cleanup, so the arrow must keep returning it.
  useEffect(() => startOfflineAutoFlush(() => current.current), []);
}
