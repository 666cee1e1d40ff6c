import { onceForEach } from '../records/onceForEach.ts';
import { matchByName, nameStems, wordStem } from './matchNames.ts';
import { normalizeText } from './normalizeText.ts';
import { stripLeadingUnitWord } from './unitWords.ts';

interface Named {
  name: string;
}

/**
 * The records that a spoken name can mean, in whatever grammatical case it is said. One that is called just so wins over
 * those that only hold the words, and what a name is about counts less than what it names: «воды» is «Вода 19 л», not
 * «Фильтр для воды». Several hits are a question to the user.
 */
export function findNamed<Item extends Named>(items: readonly Item[], said: string): Item[] {
  const whole = normalizeText(said);
  if (stripLeadingUnitWord(whole).length < 2) return [];
  // «комплект ключей» is called so, while «мешок цемента» is cement.
  const wanted = [...new Set([whole, stripLeadingUnitWord(whole)])].map(wantedName);
  const names = items.map(comparableName);
  for (const fits of LEVELS) {
    for (const want of wanted) {
      const found = items.filter((_, index) => fits(names[index], want));
      if (found.length > 0) return found;
    }
  }
  return matchByName(items, stripLeadingUnitWord(whole), ({ name }) => name);
}

/** The words without their endings, together and one by one. */
function withStems(text: string) {
  const whole = nameStems(text);
  return { text, whole, stems: whole.split(' ') };
}

function wantedName(text: string) {
  const name = withStems(text);
  return { ...name, nouns: name.stems.map(nounIn) };
}
type Wanted = ReturnType<typeof wantedName>;

/** The closest comes first. */
const LEVELS: readonly ((name: ComparableName, wanted: Wanted) => boolean)[] = [
  (name, { text }) => name.text === text,
  (name, { whole }) => name.whole === whole,
  (name, { stems }) => stems.every((stem) => name.own.includes(stem)),
  (name, { stems }) => stems.every((stem) => name.stems.includes(stem)),
  (name, { text }) => hasWordBeginning(name.text, text) || isFollowedByPlace(text, name.text),
  // «карамельного сиропа» of «Сироп карамель»
  (name, { stems, nouns }) =>
    stems.length > 1 &&
    stems.some((stem) => name.stems.includes(stem)) &&
    stems.every((stem, at) => name.stems.includes(stem) || name.stems.includes(nouns[at])),
];

const ADJECTIVE = /^(.{3,}?)(?:ь?н|[яе]нн|[ое]в)$/;
const BEFORE_N: Record<string, string> = { ч: 'к', ж: 'г', ш: 'х' };

/** The stem of what an adjective is made of: «карамельн» of «карамель», «клубничн» of «клубника». */
function nounIn(stem: string): string {
  const noun = stem.match(ADJECTIVE)?.[1].replace(/[чжш]$/, (letter) => BEFORE_N[letter]);
  return noun ? wordStem(noun) : stem;
}

const ABOUT = /(?:^|\s)(?:для|без|с|со|от|под|из|на|в|во|по|к)\s+[\p{L}\p{N}-]+/giu;

/** «Без кофеина Колумбия» → «колумбия» */
export const ownName = (name: string): string => normalizeText(name.replace(ABOUT, ' '));

const comparableName = onceForEach((item: Named) => ({
  ...withStems(normalizeText(item.name)),
  /** The words that don't follow a preposition. */
  own: nameStems(ownName(item.name)).split(' '),
}));
type ComparableName = ReturnType<typeof comparableName>;

/** «кабел» is a cable. What goes on for longer is another word: «гипс» is no «Гипсокартон», nor «соль» a «Сольвент». */
const ENDS_SOON = /^\p{L}{0,3}(?!\p{L})/u;

function hasWordBeginning(text: string, beginning: string): boolean {
  for (let at = text.indexOf(beginning); at >= 0; at = text.indexOf(beginning, at + 1)) {
    const isWord = at === 0 || !/[\p{L}\p{N}]/u.test(text[at - 1]);
    if (isWord && ENDS_SOON.test(text.slice(at + beginning.length))) return true;
  }
  return false;
}

/** «кабель на склад» names the card «Кабель»; «кабель ВВГ» may well be another one. */
const isFollowedByPlace = (said: string, name: string): boolean =>
  name.length >= 2 && said.startsWith(name) && /^\s+(?:на|в|во|с|со|из|от|для|к|по)\s/.test(said.slice(name.length));
