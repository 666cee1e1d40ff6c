/*
 * Renders the learning page and hands the user's choices back to its parent. Progress comes in as
 * `completedTours`: it feeds the count on CourseCard and the check mark on each tour row. Tapping
 * a row asks the parent to start that tour, and tapping the card asks it to restart the
 * onboarding. The one piece of state kept here is whether the templates dialog is open.
 */
import Briefcase from 'lucide-react/icons/briefcase';
import Check from 'lucide-react/icons/check';
import { useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { LinkRow } from '../../ui/layout/LinkRow.tsx';
import { ListLabel } from '../../ui/layout/ListLabel.tsx';
import { ListPane } from '../../ui/layout/ListPane.tsx';
import { ListSurface } from '../../ui/layout/ListSurface.tsx';
import { PageShell } from '../../ui/layout/PageShell.tsx';
import { TAPPABLE_CARD_CLASS } from '../../ui/layout/surfaceClasses.ts';
import { Mascot } from '../Mascot.tsx';
import { QUICK_START_FLOW } from '../quickStart.ts';
import { QuickStartTemplatesDialog } from '../templates/QuickStartTemplatesDialog.tsx';
import { TOUR_COURSE } from '../tour/tourCourse.ts';
import { countFinishedTours, type TourView } from '../tour/tourOrder.ts';
import { HelpNotes } from './HelpNotes.tsx';

interface LearningViewProps {
  /**
   * Views of the finished tours. Typed as plain strings, so it may hold values that are not a
   * TourView; a row is ticked only when its own view is in the list.
   */
  completedTours: readonly string[];
  onStartTour: (view: TourView) => void;
  /**
   * Called by the course card whether or not the course is complete.
   */
  onRestartOnboarding: () => void;
}

/** The help screen: the course with its progress, the templates, and short notes on how things work. */
export default function LearningView({ completedTours, onStartTour, onRestartOnboarding }: LearningViewProps) {
  // `t` is given a key such as 'learning.title', while `tx` is given the Russian phrase itself.
  const { t, tx } = useLanguage();
  // May be null. The dialog also uses it as the key of its panel, so switching workspace mounts a
  // fresh panel and drops what the old one held in its state.
  const { currentWorkspaceId } = useWorkspace();
  // The dialog component stays mounted below and only receives this flag. It has to, because it
  // remembers that it was opened once and keeps its panel after closing.
  const [showsTemplates, setShowsTemplates] = useState(false);
  // Tour rows follow the order of TOUR_COURSE, and their numbers are the index plus one, so
  // reordering the course renumbers them. For an unfinished tour `includes` gives false, which is
  // passed as the badge. The check mark has its own label because it is the only sign in the row
  // that the tour is done.
  return (
    <PageShell>
      <ListPane>
        <div className="mx-auto flex w-full max-w-xl flex-col gap-3 px-1 lg:pt-4">
          <div className="flex flex-col items-center gap-1 text-center">
            <Mascot size={76} />
            <h2 className="font-bold text-heading tracking-tight">{t('learning.title')}</h2>
            <p className="text-balance text-muted">{t('learning.subtitle')}</p>
          </div>
          <div>
            <ListLabel title={tx('Шаблоны ниши')} />
            <ListSurface>
              <LinkRow
                label={tx('Готовые отраслевые профили')}
                description={tx('Стройка, IT, автосервис, селлеры, аренда')}
                icon={<Briefcase size={18} aria-hidden />}
                onClick={() => setShowsTemplates(true)}
              />
            </ListSurface>
          </div>
          <CourseCard finished={countFinishedTours(completedTours)} onClick={onRestartOnboarding} />
          <div>
            <ListLabel title={tx('Короткие пошаговые инструкции')} />
            <ListSurface>
              {TOUR_COURSE.map(({ view, label, description }, index) => (
                <LinkRow
                  key={view}
                  label={tx(label)}
                  description={tx(description)}
                  icon={<span className="font-semibold">{index + 1}</span>}
                  badge={
                    completedTours.includes(view) && (
                      <Check size={18} role="img" aria-label={tx('Пройдено')} className="text-success" />
                    )
                  }
                  onClick={() => onStartTour(view)}
                />
              ))}
            </ListSurface>
          </div>
          <HelpNotes />
        </div>
      </ListPane>
      <QuickStartTemplatesDialog
        open={showsTemplates}
        workspaceId={currentWorkspaceId}
        onClose={() => setShowsTemplates(false)}
      />
    </PageShell>
  );
}

/**
 * Shows progress through the course as a button. Its label offers to repeat the course once
 * everything is finished and to show the path before that, but the same handler runs in both
 * cases.
 */
function CourseCard({ finished, onClick }: { finished: number; onClick: () => void }) {
  const { tx } = useLanguage();
  // Taken from the course itself, so adding a tour changes the total, the label and the bar
  // together. It divides `finished` below, so the course must have at least one tour.
  const total = TOUR_COURSE.length;
  // The whole card is one button, so its content is built from spans, because a button may not
  // contain block elements such as div. The bar's width is a rounded percentage: 2 finished out of
  // 6 would give 33%. `finished` must count only tours of the course, or the bar would run past
  // 100% and the label would miss its exact match with the total.
  return (
    <button type="button" onClick={onClick} className={`${TAPPABLE_CARD_CLASS} p-3`}>
      <span className="flex items-center gap-3">
        <span className="min-w-0 flex-1">
          <span className="block font-semibold text-accent-text text-caption">{tx('Интерактивный маршрут')}</span>
          <span className="block font-semibold">
            {tx(finished === total ? 'Пройти обучение заново' : 'Показать пошаговый путь')}
          </span>
          <span className="block text-muted text-small">{tx(QUICK_START_FLOW)}</span>
        </span>
        <span className="font-bold text-title">
          {finished}/{total}
        </span>
      </span>
      <span className="mt-2.5 block h-0.75 rounded-full bg-border">
        <span
          className="block h-full rounded-full bg-accent transition-[width] duration-500"
          style={{ width: `${Math.round((finished / total) * 100)}%` }}
        />
      </span>
    </button>
  );
}
