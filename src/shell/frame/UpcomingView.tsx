import GraduationCap from 'lucide-react/icons/graduation-cap';
import MessageCircle from 'lucide-react/icons/message-circle';
import UsersRound from 'lucide-react/icons/users-round';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { closeDirectChat } from '../../core/navigation/openChat.ts';
import { navigate } from '../../core/navigation/views.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { EmptyState } from '../../ui/text/EmptyState.tsx';

export const UPCOMING_VIEWS = {
  direct_chat: {
    icon: MessageCircle,
    title: 'Здесь будут чаты',
    hint: 'Личные сообщения и общие чаты команды и семьи.',
  },
  team_chat: {
    icon: UsersRound,
    title: 'Здесь будет общий чат',
    hint: 'Переписка всех, кто работает в этом пространстве.',
  },
  learning: {
    icon: GraduationCap,
    title: 'Здесь будет справка',
    hint: 'Короткие уроки о том, как пользоваться Duroz.',
  },
};

interface UpcomingViewProps {
  view: keyof typeof UPCOMING_VIEWS;
  /** The dock is hidden, so the place needs a way out of its own. */
  hasExit?: boolean;
}

/** Says what will stand in this place. */
export function UpcomingView({ view, hasExit = false }: UpcomingViewProps) {
  const { tx } = useLanguage();
  const { icon: Icon, title, hint } = UPCOMING_VIEWS[view];
  const leave = () => {
    closeDirectChat();
    navigate('direct_chat');
  };
  const action = hasExit ? (
    <Button variant="secondary" onClick={leave}>
      {tx('Ко всем чатам')}
    </Button>
  ) : (
    <Button variant="secondary" onClick={() => navigate('tasks')}>
      {tx('Открыть задачи')}
    </Button>
  );
  return (
    <div className="flex flex-1 flex-col justify-center overflow-y-auto">
      <EmptyState icon={<Icon size={28} />} title={title} subtitle={hint} action={action} />
    </div>
  );
}
