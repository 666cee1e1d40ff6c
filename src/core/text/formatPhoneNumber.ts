type Mark = [place: number, text: string];

const RUSSIAN: Mark[] = [
  [0, ' ('],
  [3, ') '],
  [6, '-'],
  [8, '-'],
];
const BELARUSIAN: Mark[] = [
  [0, ' '],
  [2, ' '],
  [5, '-'],
  [7, '-'],
];
const FOREIGN: Mark[] = [
  [3, ' '],
  [5, ' '],
  [8, '-'],
  [10, '-'],
];

/** Writes a phone number as people read it, also while it is being typed. */
export function formatPhoneNumber(text: string): string {
  const typed = text.trim();
  const hasPlus = typed.startsWith('+');
  const digits = typed.replace(/\D/g, '');
  if (!digits) return hasPlus ? '+' : '';
  if (hasPlus ? digits.startsWith('7') : /^[78]/.test(digits) || digits.length <= 10) {
    return `+7${separate(digits.replace(/^[78]/, '').slice(0, 10), RUSSIAN)}`;
  }
  if (digits.startsWith('375')) return `+375${separate(digits.slice(3, 12), BELARUSIAN)}`;
  return `+${separate(digits.slice(0, 15), FOREIGN.slice(0, foreignMarks(digits.length)))}`;
}

/** Puts each mark before the digit at its place, as far as there is one: a mark at the end could not be deleted. */
function separate(digits: string, marks: Mark[]): string {
  return [...digits].map((digit, place) => (marks.find(([at]) => at === place)?.[1] ?? '') + digit).join('');
}

/** The groups of a foreign number are guessed, the more of them the longer it is. */
function foreignMarks(length: number): number {
  if (length > 9) return 4;
  return length > 6 ? 2 : 1;
}
