/*
 * Renders a fixed sample of the task list for the tour: a header, one task card and a panel with
 * the two steps a performer goes through. The content comes from DEMO_TASK_SCENARIO and fixed
 * phrases, so there is no state and nothing here responds to a tap.
 */
import ArrowRight from 'lucide-react/icons/arrow-right';
import Circle from 'lucide-react/icons/circle';
import ListChecks from 'lucide-react/icons/list-checks';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { ListSurface } from '../../ui/layout/ListSurface.tsx';
import { CARD_TITLE_CLASS, SURFACE_CLASS } from '../../ui/layout/surfaceClasses.ts';
import { DEMO_TASK_SCENARIO } from '../quickStart.ts';
import { DemoCard } from './DemoCard.tsx';
import { DemoHeader } from './DemoHeader.tsx';
import { chipClass } from './demoClasses.ts';

export function TasksDemo() {
  const { tx } = useLanguage();
  // These fields are phrases to translate, not ready text. Each goes through `tx` on its own
  // before the join with ' · ', because the joined line would be a different phrase.
  const { task, assignee, materials, route } = DEMO_TASK_SCENARIO;
  // The steps are plain spans. `chipClass(true)` marks accepting as the current step, and
  // finishing stays unmarked.
  return (
    <>
      <DemoHeader icon={<ListChecks size={20} />} title={tx('Задачи · пример')} />
      <div data-tour="tour-demo-tasks-list" className="flex flex-col gap-2">
        <ListSurface>
          <DemoCard
            icon={<Circle size={20} />}
            title={tx(task)}
            meta={[tx(assignee), tx(materials), tx(route)].join(' · ')}
          />
        </ListSurface>
        <div className={`${SURFACE_CLASS} flex flex-col gap-2 p-3`}>
          <p className={CARD_TITLE_CLASS}>{tx('Порядок исполнителя')}</p>
          <div className="flex items-center gap-2">
            <span className={chipClass(true)}>{tx('1. Принять')}</span>
            <ArrowRight size={16} className="text-muted" />
            <span className={chipClass(false)}>{tx('2. Завершить')}</span>
          </div>
          <p className="text-muted text-small">
            {tx('Сначала исполнитель принимает назначение, после выполнения фиксирует результат.')}
          </p>
        </div>
      </div>
    </>
  );
}
