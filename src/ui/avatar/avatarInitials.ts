import { initialsOf } from '../../core/people/companyNames.ts';

/** Two letters that stand for a name without a picture. */
export function avatarInitials(name: string | null | undefined): string {
  const trimmed = (name ?? '').trim();
  return (/\s/.test(trimmed) && initialsOf(trimmed)) || [...trimmed].slice(0, 2).join('').toUpperCase() || '?';
}
