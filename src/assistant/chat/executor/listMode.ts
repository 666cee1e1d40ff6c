export type ListMode = 'add' | 'remove' | 'replace';

/** How an action changes a list; null for a word that names no way. */
export function readListMode(word: unknown): ListMode | null {
  if (!word) return 'add';
  return word === 'add' || word === 'remove' || word === 'replace' ? word : null;
}

export function changeList(current: readonly string[], given: readonly string[], mode: ListMode): string[] {
  if (mode === 'remove') return [...new Set(current)].filter((entry) => !given.includes(entry));
  return [...new Set(mode === 'add' ? [...current, ...given] : given)];
}
