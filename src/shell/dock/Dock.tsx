/*
 * Draws the main menu and marks the place that the current view belongs to. The view is reduced to
 * a dock slot, while the kind of the current workspace picks the icon and label of the work place.
 * Unread messages come from a window event, not from the parent. The dock changes no view itself:
 * each press goes to a handler from the props.
 */
import Briefcase from 'lucide-react/icons/briefcase-business';
import House from 'lucide-react/icons/house';
import ListTodo from 'lucide-react/icons/list-todo';
import MessageCircle from 'lucide-react/icons/message-circle';
import Sparkle from 'lucide-react/icons/sparkle';
import type { Ref } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import type { ViewId } from '../../core/navigation/views.ts';
import { personDisplayName } from '../../core/people/names.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { workspaceKind } from '../../core/workspace/workspaceKind.ts';
import { Avatar } from '../../ui/avatar/Avatar.tsx';
import { Logo } from '../../ui/controls/Logo.tsx';
import { WORK_LABELS } from '../frame/headerTitle.ts';
import { DockItem } from './DockItem.tsx';
import { dockSlotForView } from './dockOrder.ts';
import { useChatsUnread } from './useChatsUnread.ts';

/**
 * The keys are the kinds that workspaceKind returns; the same kind also looks up the label in
 * WORK_LABELS.
 */
const WORK_ICONS = { personal: ListTodo, family: House, team: Briefcase };

interface DockProps {
  /**
   * The view itself, not its slot: the assistant's badge needs to know whether exactly 'chat' is
   * open.
   */
  current: ViewId;
  /** The assistant waits for a decision. */
  pendingDoroz: boolean;
  /**
   * Shown unless it is explicitly false; the other places stay either way.
   */
  showWork?: boolean;
  /** The place under the menu of a wide window, which the work area fills with its sections. */
  sideRef?: Ref<HTMLDivElement>;
  onMessages: () => void;
  onDoroz: () => void;
  onWork: () => void;
  onProfile: () => void;
}

/** The main menu: a bar under the thumb on phones, a column with the brand on wide screens. */
export function Dock({ current, pendingDoroz, showWork = true, sideRef, ...actions }: DockProps) {
  // The first function takes a key such as 'dock.chats', the second the Russian text itself.
  const { t, tx } = useLanguage();
  const { profile } = useAuth();
  const { currentWorkspace } = useWorkspace();
  // Stays 0 until the first count is announced.
  const unread = useChatsUnread();
  // Several views share a place: 'team_chat' lights up the chats, 'tasks' and 'documents' the work
  // place.
  const slot = dockSlotForView(current);
  const kind = workspaceKind(currentWorkspace);
  const WorkIcon = WORK_ICONS[kind];
  // Kept apart because an aria-label replaces the visible text, so it has to repeat the name
  // before the number.
  const chats = t('dock.chats');
  // Serves as the label and also as the name for the avatar when the profile offers none.
  const own = t('dock.profile');

  return (
    <nav aria-label={tx('Главное меню')} data-bar data-tour="app-dock" className="dock">
      <div className="dock-brand">
        <Logo size={32} alt="" />
        <p className="font-display font-semibold text-title">{t('app.name')}</p>
        <p className="col-span-2 text-caption text-muted">{tx('Общайтесь. Делайте. Успевайте.')}</p>
      </div>
      <p className="dock-caption">{tx('Ваше пространство')}</p>
      <DockItem
        label={chats}
        ariaLabel={unread > 0 ? `${chats}, ${unread}` : chats}
        active={slot === 'direct_chat'}
        count={unread}
        onClick={actions.onMessages}
      >
        <MessageCircle size={22} aria-hidden />
      </DockItem>
      <DockItem
        label={t('dock.doroz')}
        active={slot === 'chat'}
        badge={pendingDoroz && current !== 'chat'}
        onClick={actions.onDoroz}
      >
        <Sparkle size={22} aria-hidden className="dock-doroz" />
      </DockItem>
      {showWork && (
        <DockItem label={tx(WORK_LABELS[kind])} active={slot === 'work'} onClick={actions.onWork}>
          <WorkIcon size={22} aria-hidden />
        </DockItem>
      )}
      <DockItem label={own} active={slot === 'profile'} onClick={actions.onProfile}>
        <Avatar name={personDisplayName(profile, own)} url={profile?.avatar_url} size={22} />
      </DockItem>
      <div ref={sideRef} className="contents" />
      <div className="dock-foot">
        <p className="font-semibold">{tx('От разговора — к результату')}</p>
        <p>{tx('Личное, семейное и рабочее — в своих пространствах.')}</p>
      </div>
    </nav>
  );
}
