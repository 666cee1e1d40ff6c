import { deviceValues } from '../storage/storedValues.ts';

/** What this device remembers of a person's first steps. Without storage nothing is remembered and nothing fails. */
const doneKey = (userId: string) => `doroz_onboarding:${userId}`;
const toursKey = (userId: string) => `doroz_completed_tours:${userId}`;

function isOnboardingDoneOnDevice(userId: string): boolean {
  const flag = deviceValues.read(doneKey(userId));
  return flag === 'done' || flag === '1';
}

export function vudoOnboardingDone(userId: string): void {
  deviceValues.write(doneKey(userId), 'done');
}

export function readCompletedTours(userId: string | null | undefined): string[] {
  if (!userId) return [];
  const tours = deviceValues.readJson(toursKey(userId));
  return Array.isArray(tours) ? tours.filter((tour) => typeof tour === 'string') : [];
}

export function saveCompletedTours(userId: string, tours: string[]): void {
  deviceValues.writeJson(toursKey(userId), tours);
}

function hasCompletedTour(userId: string | null | undefined): boolean {
  return readCompletedTours(userId).length > 0;
}

/** The first-run wizard is for people who are new everywhere, not only on this device. */
export function shouldShowOnboarding(person: {
  known: boolean;
  userId: string | null | undefined;
  completedOnProfile: boolean | null | undefined;
  toursDone?: boolean;
}): boolean {
  const { known, userId, completedOnProfile, toursDone = hasCompletedTour(userId) } = person;
  return known && Boolean(userId) && !completedOnProfile && !toursDone && !isOnboardingDoneOnDevice(userId!);
}
