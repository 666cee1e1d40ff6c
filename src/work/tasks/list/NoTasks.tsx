/*
 * Draws what takes the place of an empty task list. A pristine view gets a welcome with buttons to
 * begin from; otherwise the text gives the reason and a button resets the view. The texts stay
 * untranslated in the helpers and pass through tx when they are drawn.
 */
import ListChecks from 'lucide-react/icons/list-checks';
import SearchX from 'lucide-react/icons/search-x';
import { tx } from '../../../core/i18n/translate.ts';
import { navigate } from '../../../core/navigation/views.ts';
import { sectionAllowed, useVisibleTabs } from '../../../core/workspace/visibleTabs.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { EmptyState } from '../../../ui/text/EmptyState.tsx';
import type { TaskView } from './useTaskView.ts';

interface NoTasksProps {
  view: TaskView;
  isPersonal: boolean;
  /** Missing for those who may not create. */
  onCreate?: () => void;
}

/** Stands in place of the list: an invitation to begin, or why nothing fits. */
export function NoTasks({ view, isPersonal, onCreate }: NoTasksProps) {
  if (view.isPristine) return <Welcome isPersonal={isPersonal} onCreate={onCreate} />;
  const { title, subtitle } = explain(view);
  return (
    <EmptyState
      icon={<SearchX size={28} />}
      title={tx(title)}
      subtitle={tx(subtitle)}
      action={
        <Button variant="secondary" onClick={view.resetAll}>
          {tx('Показать все задачи')}
        </Button>
      }
    />
  );
}

/**
 * The buttons follow from rights and the kind of space. Without onCreate, both the one that
 * creates and the one that leads to the chat are gone; the one for resources needs a space that
 * isn't personal and a section allowed there. Someone who may not create sees just the text in a
 * personal space.
 */
function Welcome({ isPersonal, onCreate }: Omit<NoTasksProps, 'view'>) {
  const { visibleTabs } = useVisibleTabs();
  return (
    <EmptyState
      icon={<ListChecks size={28} />}
      title={tx(isPersonal ? 'Освободите голову для важного' : 'У каждой договорённости — следующий шаг')}
      subtitle={tx(
        isPersonal
          ? 'Запишите одно дело и срок. Подробности и файлы будут рядом, когда понадобятся.'
          : 'Укажите исполнителя и срок. Обсуждение, материалы и подтверждение результата останутся в задаче.',
      )}
      action={
        <>
          {onCreate && <Button onClick={onCreate}>{tx('Создать задачу')}</Button>}
          {!isPersonal && sectionAllowed(visibleTabs, 'resources') && (
            <Button variant="secondary" onClick={() => navigate('resources')}>
              {tx('Выдача позиций')}
            </Button>
          )}
          {onCreate && (
            <Button variant="secondary" onClick={() => navigate('chat')}>
              {tx('Голос в задачу')}
            </Button>
          )}
        </>
      }
    />
  );
}

/**
 * Looked up directly by the preset, so a preset added to the filter needs a title here as well.
 */
const PRESET_TITLES = {
  all: 'Нет задач по выбранным фильтрам',
  mine: 'Нет назначенных задач',
  attention: 'Всё под контролем',
  today: 'На сегодня задач нет',
};

/**
 * The search wins over the preset: with a word typed while the preset is today, the text speaks of
 * the search. Blanks alone don't count as one. Without a search the title follows the preset, and
 * attention has its own subtitle, since nothing to show is good news there.
 */
function explain({ search, filter }: TaskView): { title: string; subtitle: string } {
  if (search.trim()) return { title: 'Ничего не найдено', subtitle: 'Измените запрос или сбросьте поиск.' };
  const subtitle =
    filter.preset === 'attention'
      ? 'В выбранном периоде нет просроченных задач или задач, ожидающих проверки.'
      : 'Выберите другой список или измените фильтры.';
  return { title: PRESET_TITLES[filter.preset], subtitle };
}
