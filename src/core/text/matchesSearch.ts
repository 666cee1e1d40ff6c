/** A text as the search compares it. Lists that are searched with every key keep it for each row. */
export const searchableText = (text: string): string => text.normalize('NFKC').toLowerCase().replaceAll('ё', 'е');

export const searchWords = (query: string): string[] => searchableText(query).split(/\s+/).filter(Boolean);

/** Whether every word of the search text occurs somewhere in a row's texts. */
export function matchesSearch(query: string, ...fields: (string | null | undefined)[]): boolean {
  const words = searchWords(query);
  if (words.length === 0) return true;
  const text = searchableText(fields.filter(Boolean).join(' '));
  return words.every((word) => text.includes(word));
}
