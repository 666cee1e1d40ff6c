import { nameStems } from '../../../../core/text/matchNames.ts';
import { capitalize } from '../../../../core/text/normalizeText.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { countedUnit, goodsCounted, stripLeadingUnitWord } from '../../../../core/text/unitWords.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import { movementTold } from '../../../../core/warehouse/movementWords.ts';
import { isStockItem } from '../../../../core/warehouse/stockItems.ts';
import { goodsTold } from '../../orchestrator/saidWays.ts';
import { anyWords } from '../answers.ts';
import { type AnswerReader, answerOrAsk, type IntentContext, refuse } from '../intentTypes.ts';
import { longName, named } from '../namePattern.ts';
import { isOrder } from '../severalOrders.ts';
import { isOtherDay } from './spokenWords.ts';

/**
 * A second card of one name on one shelf would leave every later order ambiguous. The name is free on another shelf, or
 * beside goods that were written off.
 */
export function refuseTakenName(name: string, sectionId: string | undefined, { assets }: IntentContext): void {
  const wanted = nameStems(name);
  const taken = findAssets(assets.filter(isStockItem), name).find(
    (card) =>
      (!sectionId || card.section_id === sectionId) && card.status !== 'written_off' && nameStems(card.name) === wanted,
  );
  if (!taken) return;
  const arrival = `пришло 5 ${countedUnit(5, taken.unit || 'шт')} ${taken.name} на склад`;
  refuse(`Позиция «${taken.name}» уже есть. Если товар пришёл, скажите, например: «${arrival}».`);
}

type Endings = readonly (readonly [RegExp, string])[];

const ADJECTIVES: Endings = [
  [/ых$/, 'ые'],
  [/их$/, 'ие'],
];

/** «10 кренделей», «6 фартуков», «8 салфеток». Other endings belong to several words: «яблок», «ламп» and «вёдер». */
const COUNTED: Endings = [
  [/([гкхжшчщ])ов$/, '$1и'],
  [/ов$/, 'ы'],
  [/([аеёиоуыэюя])ев$/, '$1и'],
  [/ей$/, 'и'],
  [/([аеёиоуыэюя])ек$/, '$1йки'],
  [/([аеёиоуыэюя][бвгджзклмнпрстфхцчшщ])[ое]к$/, '$1ки'],
];
/** «3 лампы» */
const FEW: Endings = [[/([ыи])$/, '$1']];
/** «5 кг муки» */
const MEASURED: Endings = [
  [/ы$/, 'а'],
  [/([гкх])и$/, '$1а'],
];

const ACCUSATIVE: Endings = [
  [/ую$/, 'ая'],
  [/юю$/, 'яя'],
  [/у$/, 'а'],
  [/ю$/, 'я'],
];

/** «Добавь кружку матовую» makes a «кружка матовая»: the adjective tells the case. */
export function inNominative(name: string): string {
  const [head] = name.split(/ (?=(?:для|под|со?|из|на|во?) )/);
  if (!/[а-яё](?:ую|юю)(?: |$)/.test(head)) return name;
  return head.replace(/[а-яё]+/gi, (word) => changed(word, ACCUSATIVE) ?? word) + name.slice(head.length);
}

/** What a new item is called: an order names it in the case of its sentence. Where that leaves a doubt, the user says it. */
export function newItemName(
  hint: string,
  context: IntentContext,
  isMeasured = hint !== stripLeadingUnitWord(hint),
): string {
  const said = goodsCounted(hint);
  const name = nameInAnswer(said, context) ?? nameOfCounted(said, isMeasured, context);
  return name ? capitalize(name) : answerOrAsk(`Как назвать позицию «${said}» в карточке?`, readName(said), context);
}

const ADDED = russian`(?:позици[юи]|товар) ${longName('name', 2, 60)} (?:в|на) (?:раздел|полк)`;

/** «Добавь позицию Крендель в раздел Склад»: the answer about the section names the item, too. */
function nameInAnswer(said: string, { answers = [] }: IntentContext): string | undefined {
  const names = answers.map(({ words }) => named(words.match(ADDED), 'name'));
  return names.find((name) => name && name.toLowerCase() !== said.toLowerCase());
}

/** «шифон» for «шифона» can mean nothing else, and «привезли диван» or «добавь полку Балкон» is no name. */
const readName =
  (said: string): AnswerReader<string> =>
  (words, isExact) => {
    if (isOrder(words) || movementTold(words) || goodsTold(words).length > 0 || words.split(' ').some(isOtherDay))
      return null;
    const name = anyWords(words, isExact && nameStems(words) !== nameStems(said));
    return name && capitalize(name);
  };

/** «белых салфеток» → «белые салфетки»; null when the ending doesn't tell. */
function nameOfCounted(said: string, isMeasured: boolean, context: IntentContext): string | null {
  const words = said.split(/\s+/);
  const noun = words.findIndex((word) => !changed(word, ADJECTIVES));
  if (noun < 0 || !/[а-яё]$/i.test(words[noun])) return said;
  const endings = [...COUNTED, ...(isMeasured ? MEASURED : FEW)];
  const known = knownForm(words[noun], context);
  // «белых роз» beside «Роза красная»: adjectives in the plural want a noun in it.
  const form = (noun === 0 || /[иы]$/.test(known ?? '') ? known : null) ?? changed(words[noun], endings);
  const rest = words.slice(noun + 1);
  // «Шерсти зелёной», «ниток белых», but not «пакетов лесных ягод»
  const isDescribed = rest.length > 0 && rest.every((word) => /(?:[ое]й|[ое]го|[ыи][хе])$/.test(word));
  if (!form || (isDescribed && form !== words[noun])) return null;
  return [...words.slice(0, noun).map((word) => changed(word, ADJECTIVES)), form, ...rest].join(' ');
}

function changed(written: string, endings: Endings): string | null {
  const word = /[а-яё]/.test(written) ? written : written.toLowerCase();
  const ending = endings.find(([pattern]) => pattern.test(word));
  return ending ? word.replace(...ending) : null;
}

/** The stock may know the word from other goods: «цемента М400» beside «Цемент М500». */
function knownForm(word: string, { assets, events }: IntentContext): string | undefined {
  const stem = nameStems(word);
  return [...assets.map(({ name }) => name), ...events.map(({ asset_name }) => asset_name ?? '')]
    .map((name) => name.split(/\s+/)[0])
    .find((known) => nameStems(known) === stem);
}
