/** Two letters that stand for a name without a picture. */
export function avatarInitials(name: string | null | undefined): string {
  const trimmed = (name ?? '').trim();
  if (!trimmed) return '?';
  const words = trimmed.split(/\s+/);
  const letters = words.length > 1 ? words.slice(0, 2).map((word) => [...word][0]) : [...trimmed].slice(0, 2);
  return letters.join('').toUpperCase();
}
