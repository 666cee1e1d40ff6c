import { pluralRu } from './plural.ts';
import { russian, says } from './russianPattern.ts';

const CASE = '(?:[аеиоуыюя]|[аеоя][вймх]|[ая]ми)?';

interface UnitWord {
  /** The unit that a card keeps. Whatever comes in pieces is "шт". */
  unit: string;
  /** The word as a dictionary has it; empty for an abbreviation. */
  name: string;
  pattern: string;
}

const unitWord = (unit: string, name: string, pattern = name.replace(/[ао]?$/, CASE)): UnitWord => ({
  ...{ unit, name, pattern },
});

/** What goods are measured and counted in, as people say it; the first that fits counts. */
const MEASURES = [
  unitWord('м²', '', 'м²|м2|кв(?:м|адратн[а-яё]{2})?'),
  unitWord('м²', 'квадрат'),
  unitWord('м³', '', 'м³|м3|кубическ[а-яё]{2}'),
  unitWord('м³', 'кубометр'),
  unitWord('м³', 'куб', `куб(?:ик)?${CASE}`),
  unitWord('кг', '', 'кг|кило'),
  unitWord('кг', 'килограмм'),
  unitWord('г', '', 'гр?'),
  unitWord('г', 'грамм'),
  unitWord('т', '', 'т'),
  unitWord('т', 'тонна'),
  unitWord('л', '', 'л'),
  unitWord('л', 'литр'),
  unitWord('м', '', 'м'),
  unitWord('м', 'метр'),
];
const PIECES = [unitWord('шт', '', 'шт'), unitWord('шт', 'штука')];
const OTHER_PIECES = [unitWord('шт', 'пара'), unitWord('шт', 'лист')];
const PACKAGES = [
  unitWord('комп.', '', 'компл?'),
  unitWord('комп.', 'комплект'),
  unitWord('упак.', '', 'уп(?:ак)?'),
  unitWord('упак.', 'упаковка', `упаков(?:к${CASE}|ок)`),
  unitWord('упак.', 'коробка', `короб(?:к${CASE}|ок|${CASE})`),
  unitWord('упак.', 'ящик'),
  unitWord('шт', 'мешок', `меш(?:ок|к${CASE})?`),
  unitWord('шт', 'пачка', `пач(?:к${CASE}|ек)`),
  unitWord('шт', 'банка', `бан(?:к${CASE}|ок)`),
  unitWord('шт', 'бутылка', `бут(?:ылк${CASE}|ылок)?`),
  unitWord('шт', 'ведро', `вед(?:р${CASE}|ер)`),
  unitWord('шт', 'рулон'),
  unitWord('шт', 'баллон'),
  unitWord('шт', 'пакет'),
  unitWord('шт', 'канистра'),
  unitWord('шт', 'флакон'),
  unitWord('шт', 'бухта'),
  unitWord('шт', 'набор'),
];
const UNIT_WORDS = [...MEASURES, ...PIECES, ...OTHER_PIECES, ...PACKAGES];

/** No card is kept in them. They belong to names, «Молния 20 см», unless the order counts in them: «30 см ленты». */
const OTHER_WORDS = [
  unitWord('см', '', 'см'),
  unitWord('см', 'сантиметр'),
  unitWord('мм', '', 'мм'),
  unitWord('мм', 'миллиметр'),
  unitWord('мл', '', 'мл'),
  unitWord('мл', 'миллилитр'),
  unitWord('км', '', 'км'),
  unitWord('км', 'километр'),
  unitWord('ц', 'центнер'),
  unitWord('вт', '', 'вт'),
  unitWord('вт', 'ватт'),
];

const MEASURED = 'кг г т л м м² м³ см мм мл км ц вт'.split(' ');

const anyOf = (words: readonly UnitWord[]) => words.map(({ pattern }) => pattern).join('|');

/** A unit word, as a piece for `russian` patterns. */
export const UNIT_WORD = String.raw`(?:${anyOf(UNIT_WORDS)})\>\.?`;
/** «шт», «штуки»: the only unit word that never begins a name. */
export const PIECE_WORD = String.raw`(?:${anyOf(PIECES)})\>\.?`;
/** The same with those that no card is kept in. */
export const ANY_UNIT = String.raw`(?:${anyOf([...OTHER_WORDS, ...UNIT_WORDS])})\>\.?`;

/** «таблеток», «пакетиков», «капсул»: whatever else stands behind a number, as it is called there. */
export const MANY_THINGS = String.raw`[а-яё]{1,20}(?:[её]к|ок|[её]в|ов|ул|оз)\>`;

const known = [...UNIT_WORDS, ...OTHER_WORDS].map((word) => ({
  ...word,
  wording: russian`^(?:${word.pattern})\>\.?$`,
}));
const wordFor = (text = '') => known.find(({ wording }) => wording.test(text.trim()));

export const unitOfWord = (text: string | undefined): string | null => wordFor(text)?.unit ?? null;

/** «мешков» → «мешок»; empty for an abbreviation and any other word. */
export const unitName = (text: string): string => wordFor(text)?.name ?? '';

/** «2 ящика», «6 мешков», «в пачках» */
function formsOf(name: string): { few: string; many: string; within: string } {
  if (name === 'ведро') return { few: 'ведра', many: 'вёдер', within: 'вёдрах' };
  const stem = name.replace(/ок$/, 'к').replace(/а$/, '');
  const within = `${stem}ах`;
  if (!name.endsWith('а')) return { few: `${stem}а`, many: `${stem}ов`, within };
  const many = stem.replace(/([бвлн])к$/, '$1ок').replace(/чк$/, 'чек');
  return { few: stem + (stem.endsWith('к') ? 'и' : 'ы'), many, within };
}

/** English units are written in the plural: "bags", "boxes". Of "pcs" there is no other form. */
const ENGLISH_PLURAL = /(x)es$|([^cs])s$/;

/** The unit of a card behind its number. An abbreviation stays as it is written. */
export function countedUnit(quantity: number, written: string): string {
  const name = unitName(written);
  if (!name) return Math.abs(quantity) === 1 ? written.replace(ENGLISH_PLURAL, '$1$2') : written;
  const { few, many } = formsOf(name);
  return Number.isInteger(quantity) ? pluralRu(quantity, name, few, many) : few;
}

/** «ведём в пачках», also of a word that only the card knows: «в таблетках» */
export const unitWithin = (written: string): string =>
  unitName(written) || /^[а-яё]{3,20}[абвгдзклмнпрстфхцчшщ]$/.test(written)
    ? formsOf(unitName(written) || written).within
    : written.replace(/\.$/, '');

export const isMeasuredUnit = (written: string): boolean => MEASURED.includes(unitOfWord(written) ?? '');
/** Whether things are surely counted in it one by one, so that there is no half of them: of «га» nobody knows. */
export const isWholeUnit = (written: string): boolean => unitOfWord(written) !== null && !isMeasuredUnit(written);

/** A sack of flour and one of sugar are no two sacks of anything. */
export const isPackage = (text: string): boolean => isAmong(PACKAGES, text);
/** A pack of gloves is no pair, and one of paper no sheet. */
export const isPortion = (text: string): boolean => isAmong([...PACKAGES, ...OTHER_PIECES], text);

const isAmong = (words: readonly UnitWord[], text: string): boolean =>
  words.some(({ pattern }) => pattern === wordFor(text)?.pattern);

const LEADING_UNIT = russian`^${ANY_UNIT} (?=\S)`;

/** «штук гвоздей» → «гвоздей» */
export const stripLeadingUnitWord = (hint: string): string => hint.trim().replace(LEADING_UNIT, '');

const ADJECTIVE = russian`^[а-яё-]{3,30}(?:[ыи][хе]|[ая]я|[ую]ю)$`;

/** «пачек бумаги» are paper, but «банок литровых» and «банок 0,7 л» the jars themselves. */
export function goodsCounted(hint: string): string {
  const goods = stripLeadingUnitWord(hint);
  const tellsWhich = goods.split(' ').every((word) => says(word, ADJECTIVE) || /^\d/.test(word) || unitOfWord(word));
  return goods && !(tellsWhich && isPackage(hint.split(' ')[0])) ? goods : hint;
}
