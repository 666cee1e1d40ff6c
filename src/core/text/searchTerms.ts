import { nameStems, wordStem } from './matchNames.ts';
import { normalizeText } from './normalizeText.ts';

/** Slang of a workspace: the crew's word to the name its records use. */
export type JargonMap = Record<string, string>;

/** Word stems that name the same kind of stock item. */
const SYNONYM_GROUPS: readonly (readonly string[])[] = [
  'птиц птичк дрон бпла fpv квадр коптер мавик autel матриц синиц крыл ударн'.split(' '),
  'акб батар аккумулятор'.split(' '),
];

/** Whole words that narrow no report. */
const REPORT_STOP_WORDS = new Set(
  `какие какой какая какое каким что вчера позавчера сегодня отчет пдф pdf скинь пришли ушли пришло ушло нам мне меня
  тебя нас вас тебе вам себе за в на по файл лист сводк выписк аналитик таблиц день смен все только без как для или
  приход поступлен списан расход перемещен выдач наш наша наше наши нашего нашей нашему нашим нашими наших нашу мой моя
  мое мои моего моей моему моим моими моих мою твой твоя твое твои твоего твоей твоему твоим твоими твоих твою ваш ваша
  ваше ваши вашего вашей вашему вашим вашими ваших вашу свой своя свое свои своего своей своему своим своими своих свою
  их его ее этот эта это эти этого этой этому этим этими этих эту тот та те того той тому теми тех ту весь вся всего
  всей всему всем всеми всех всю любой любая любое любые каждый каждая документ формат создай создам пришл ушл остат
  бюджет ничего`.split(/\s+/),
);

const REPORT_STOP_BEGINNINGS = ['остат', 'пришл', 'ушл', 'бюджет'];

/** Whether a word of a request says nothing about which items are meant. */
export function isReportStopWord(token: unknown): boolean {
  const word = normalizeText(token);
  return (
    word.length < 2 ||
    REPORT_STOP_WORDS.has(word) ||
    REPORT_STOP_BEGINNINGS.some((beginning) => word.startsWith(beginning))
  );
}

/** The values in comparable form, without blanks and repeats, in their order. */
function uniqueTokens(values: readonly unknown[]): string[] {
  return [...new Set(values.map(normalizeText))].filter(Boolean);
}

/** What the workspace's slang makes of a term, in both directions. */
export function jargonSynonyms(term: string, jargon?: JargonMap | null): string[] {
  const wanted = normalizeText(term);
  if (!jargon || !wanted) return [];

  const stems = nameStems(wanted);
  const found: string[] = [];
  for (const [slang, canonical] of Object.entries(jargon)) {
    const pair = [normalizeText(slang), normalizeText(canonical)];
    if (pair.every(Boolean) && pair.some((word) => nameStems(word) === stems)) found.push(...pair);
  }
  return uniqueTokens(found);
}

/** What the records call a word of slang, in whatever case it was said: «по синим» of «синие». */
export function jargonName(term: string, jargon?: JargonMap | null): string | undefined {
  const stems = nameStems(term);
  return Object.entries(jargon ?? {}).find(([slang]) => nameStems(slang) === stems)?.[1];
}

/** Every form under which a searched item may stand in the records: its kind's other names, its stem, its slang. */
export function expandSearchTerm(term: string, jargon?: JargonMap | null): string[] {
  const word = normalizeText(term);
  if (!word) return [];

  const slang = jargonSynonyms(word, jargon);
  const stem = wordStem(word);

  // The crew's own meaning comes first: "синие" taught as batteries must not be read as "синица".
  const group =
    SYNONYM_GROUPS.find((entries) => entries.some((entry) => slang.some((variant) => overlap(variant, entry)))) ??
    SYNONYM_GROUPS.find((entries) => entries.some((entry) => namesEntry(entry, word, stem)));
  if (group) return uniqueTokens([...group, ...slang, word]);
  return uniqueTokens([word, ...(stem.length >= 3 ? [stem] : []), ...slang]);
}

function namesEntry(entry: string, word: string, stem: string): boolean {
  return word.includes(entry) || stem.includes(entry) || (stem.length >= 4 && entry.startsWith(stem));
}

function overlap(a: string, b: string): boolean {
  return a.includes(b) || b.includes(a);
}
