const comparable = (text: string): string => text.normalize('NFKC').toLocaleLowerCase('ru-RU').replaceAll('ё', 'е');

/** Whether every word of the search text occurs somewhere in a row's texts. */
export function matchesSearch(query: string, ...fields: (string | null | undefined)[]): boolean {
  const words = comparable(query).split(/\s+/).filter(Boolean);
  if (words.length === 0) return true;
  const text = comparable(fields.filter(Boolean).join(' '));
  return words.every((word) => text.includes(word));
}
