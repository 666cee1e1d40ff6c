/*
 * Shows an icon, a title, a hint and a button to the tasks for a view that has no content yet.
 */
import GraduationCap from 'lucide-react/icons/graduation-cap';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { navigate } from '../../core/navigation/views.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { EmptyState } from '../../ui/text/EmptyState.tsx';

/**
 * The keys are also the type of the `view` prop, so a new entry here is accepted there at once.
 * The texts are Russian and pass through `tx` when shown.
 */
export const UPCOMING_VIEWS = {
  learning: {
    icon: GraduationCap,
    title: 'Здесь будет справка',
    hint: 'Короткие уроки о том, как пользоваться Duroz.',
  },
};

interface UpcomingViewProps {
  view: keyof typeof UPCOMING_VIEWS;
}

/** Says what will stand in this place. */
export function UpcomingView({ view }: UpcomingViewProps) {
  const { tx } = useLanguage();
  // The icon is renamed with a capital letter because JSX takes a lower-case tag for an HTML
  // element.
  const { icon: Icon, title, hint } = UPCOMING_VIEWS[view];
  const action = (
    <Button variant="secondary" onClick={() => navigate('tasks')}>
      {tx('Открыть задачи')}
    </Button>
  );
  return (
    <div className="flex flex-1 flex-col justify-center overflow-y-auto">
      <EmptyState icon={<Icon size={28} />} title={tx(title)} subtitle={tx(hint)} action={action} />
    </div>
  );
}
