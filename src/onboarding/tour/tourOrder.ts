/** The tours of the course in their order, each named after the screen it teaches. Their steps load with the overlay. */
export const TOUR_VIEWS = ['chat', 'team_chat', 'tasks', 'resources', 'analytics', 'documents', 'profile'] as const;
export type TourView = (typeof TOUR_VIEWS)[number];

/** The first tour runs over the real assistant chat; the others over the help screen, on a demo. */
export const tourUsesDemo = (view: TourView): boolean => view !== 'chat';

/** The stored list may hold tours of other versions. */
export const countFinishedTours = (completed: readonly string[]): number =>
  TOUR_VIEWS.filter((view) => completed.includes(view)).length;

/** Looks onwards from the current tour, then from the beginning. */
export function nextUnfinishedTour(completed: readonly string[], current: TourView): TourView | undefined {
  const after = TOUR_VIEWS.indexOf(current) + 1;
  return [...TOUR_VIEWS.slice(after), ...TOUR_VIEWS.slice(0, after)].find((view) => !completed.includes(view));
}
