/*
 * Turns the navigation state into mounted panes. A view is mounted when it enters the visited set
 * and afterwards only switches between active and inactive, which is how it keeps its contents;
 * the profile is also mounted ahead of its first visit, after a delay. Two panes serve two views
 * each: the chats, and the work area with its resources. Each pane has an error boundary of its
 * own, so a failure in one leaves the others standing.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { AssistantBar } from '../../assistant/chat/components/AssistantBar.tsx';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { isWorkView, type ViewId, type WorkTab } from '../../core/navigation/views.ts';
import { sectionAllowed, type WorkSection } from '../../core/workspace/visibleTabs.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import type { TourHost } from '../../onboarding/tour/useTourHost.ts';
import { ListOutline } from '../../ui/layout/ListOutline.tsx';
import { lazyPart } from '../../ui/layout/lazyPart.tsx';
import { TabPane } from '../../ui/layout/TabPane.tsx';
import { ViewErrorBoundary } from '../errors/ViewErrorBoundary.tsx';
import type { OpenSections } from './navigationState.ts';
import type { Navigation } from './useNavigation.ts';

const ChatView = lazyPart(() => import('../../assistant/chat/components/ChatView.tsx'));
const ShiftView = lazyPart(() => import('../../work/tasks/today/ShiftView.tsx'));
const DirectChatView = lazyPart(() => import('../../messaging/screens/DirectChatView.tsx'));
const TeamChatPane = lazyPart(() => import('./TeamChatPane.tsx'));
const WorkView = lazyPart(() => import('../../work/area/WorkView.tsx'));
const LearningView = lazyPart(() => import('../../onboarding/help/LearningView.tsx'));
const ProfileView = lazyPart(() => import('../../profile/ProfileView.tsx'));

const VIEW_OUTLINE = (
  <div className="p-4">
    <ListOutline />
  </div>
);

interface ViewPanesProps {
  userId: string;
  navigation: Navigation;
  sections: OpenSections;
  tours: TourHost;
  /** Each increase opens the team section of the profile. */
  openSpaceRequest: number;
}

/** All views visited so far, and soon the profile. One is shown, the others keep what was typed and loaded in them. */
export function ViewPanes({ userId, navigation, sections, tours, openSpaceRequest }: ViewPanesProps) {
  const { state, goToView } = navigation;
  const { view, peer, visited, workTab } = state;
  const { currentWorkspaceId } = useWorkspace();
  const hasSettled = useHasSettled();
  // Narrows what the work area offers; the sections themselves come from the frame, the same ones
  // that navigation uses.
  const allows = (section: WorkSection) => sectionAllowed(sections.visibleTabs, section);
  // The 'sklad' tab is a view of its own, while the others are tabs of tasks: 'docs' becomes
  // goToView('tasks', { tab: 'docs' }), 'sklad' becomes goToView('resources').
  const openTab = (tab: WorkTab) => (tab === 'sklad' ? goToView('resources') : goToView('tasks', { tab }));

  // The list of chats and the team chat share one pane, so going from one to the other keeps that
  // pane active.
  const isChats = view === 'direct_chat' || view === 'team_chat';
  // Handed to DirectChatView as content, and false until the team chat is first visited. The key
  // ties it to the space: on a change React mounts it anew, so neither the messages' view state
  // nor an old failure carries over. The boundary of its own keeps a broken team chat from taking
  // the direct chats with it.
  const spaceChat = visited.has('team_chat') && (
    <ViewErrorBoundary key={currentWorkspaceId} label="team_chat">
      <TeamChatPane userId={userId} active={view === 'team_chat'} />
    </ViewErrorBoundary>
  );

  // Gives false, which React renders as nothing, until the view is due. With chat and tasks
  // visited and tasks shown, the chat pane stays mounted but inactive; the profile is left out for
  // the first 8 seconds and then mounted inactive too. The id serves for the visit, the active
  // state and the log label, so these can't drift apart.
  const pane = (id: ViewId, content: ReactNode) =>
    (visited.has(id) || (id === 'profile' && hasSettled)) && (
      <TabPane active={view === id} outline={id === 'chat' ? <AssistantBar busy={false} /> : VIEW_OUTLINE}>
        <ViewErrorBoundary label={id}>{content}</ViewErrorBoundary>
      </TabPane>
    );

  return (
    <>
      {pane('shift', <ShiftView active={view === 'shift'} />)}
      {pane('chat', <ChatView active={view === 'chat'} />)}
      {(visited.has('direct_chat') || visited.has('team_chat')) && (
        <TabPane active={isChats} outline={VIEW_OUTLINE}>
          <ViewErrorBoundary label="direct_chat">
            <DirectChatView
              userId={userId}
              peer={peer}
              openSpaceId={view === 'team_chat' ? currentWorkspaceId : null}
              spaceChat={spaceChat}
              active={isChats}
            />
          </ViewErrorBoundary>
        </TabPane>
      )}
      {(visited.has('tasks') || visited.has('resources')) && (
        <TabPane active={isWorkView(view)} outline={VIEW_OUTLINE}>
          <ViewErrorBoundary key={currentWorkspaceId} label="work">
            <WorkView
              active={isWorkView(view)}
              tab={workTab}
              loading={sections.loading}
              allowTasks={allows('tasks')}
              allowResources={allows('resources')}
              allowDocuments={allows('documents')}
              allowAnalytics={allows('analytics')}
              onTab={openTab}
            />
          </ViewErrorBoundary>
        </TabPane>
      )}
      {pane(
        'profile',
        <>
          {sections.visibleTabs?.length === 0 && !sections.loading && <ClosedSectionsNotice />}
          <ProfileView active={view === 'profile'} openSpaceRequest={openSpaceRequest} />
        </>,
      )}
      {pane(
        'learning',
        <LearningView
          completedTours={tours.completedTours}
          onStartTour={tours.startSingleTour}
          onRestartOnboarding={tours.restartOnboarding}
        />,
      )}
    </>
  );
}

/** By then the first view stands, and so does the one to which somebody has gone on at once. */
const SETTLED_MS = 8000;

/**
 * Turns true once, 8000 ms after mounting, and stays so; the timer is not restarted by later
 * renders.
 */
function useHasSettled(): boolean {
  const [hasSettled, setHasSettled] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setHasSettled(true), SETTLED_MS);
    // Without this an unmounted frame would still be called by its timer.
    return () => clearTimeout(timer);
  }, []);
  return hasSettled;
}

/**
 * Stands above the profile only when the list of open sections is known to be empty. A null list,
 * which means no restriction, doesn't pass the length check, and an empty one that is still
 * loading is held back.
 */
function ClosedSectionsNotice() {
  const { tx } = useLanguage();
  return (
    <p role="status" className="mx-4 mt-3 rounded-card bg-warning/10 px-4 py-3 text-warning">
      {tx('У вас есть доступ к чатам, но разделы с делами пока закрыты. Обратитесь к владельцу пространства.')}
    </p>
  );
}
