import { isDebt, isMoneyAccount } from '../core/money/ledger.ts';
import { onceForEach } from '../core/records/onceForEach.ts';
import { ownName } from '../core/text/findNamed.ts';
import { itemStems, nameStems } from '../core/text/matchNames.ts';
import { replaceAllMatches, russian, says } from '../core/text/russianPattern.ts';
import { isReportStopWord, type JargonMap, jargonName } from '../core/text/searchTerms.ts';
import { ANY_UNIT } from '../core/text/unitWords.ts';
import { findAssets, sectionNameById } from '../core/warehouse/findAssets.ts';
import { goodsSaid } from '../core/warehouse/goodsSaid.ts';
import { movementWords } from '../core/warehouse/movementWords.ts';
import { isStockItem } from '../core/warehouse/stockItems.ts';
import { nameMatchesToken } from './modifiers/filter.ts';
import { resolveShelfFilter } from './modifiers/shelf.ts';
import { withFullDates } from './period/fullDates.ts';
import { SAYS_WHEN } from './period/spokenPeriods.ts';
import { isFullStockSheetRequest } from './requests/documentRequests.ts';
import { MOVEMENTS, TAKEN } from './requests/requestWords.ts';
import { WHOLE_STOCK } from './shelfAsPlace.ts';
import type { ReportAsset, ReportSection, ReportWarehouse } from './warehouseRows.ts';

/** What a question is about: a shelf, or items. */
export interface Subject {
  /** As it was said. */
  title: string;
  section?: ReportSection;
  items: readonly ReportAsset[];
}

/** «сколько у нас ещё осталось дрелей», «сколько выдали дрелей» */
const MOVED = `(?:${movementWords(['told', 'spoken'])}|${TAKEN})`;
const NOW = 'сейчас|теперь|уже|всего|еще|там|тут|вообще|примерно|точно|итого';
const BEFORE_SUBJECT = `(?:(?:у нас|у меня|${NOW}|был[аои]?|оста(?:лось|нется)|нам|мы|долж(?:ен|н[аы])|${MOVED}) ){0,3}`;
/** «сколько мешков цемента»: the cement is asked about. */
const COUNTED = `(?:${ANY_UNIT} )?`;
/** What is asked about ends where the question goes on. */
const SUBJECT_END = `(?:${MOVED}|(?:на|во?|за|со?|из|у|и|до|к|по|мы|нам|есть|${NOW}|оста[лн][а-яё]{1,4})\\>)`;
const NAME = `(?!${SUBJECT_END})[\\w./-]{3,32}(?: (?!${SUBJECT_END})(?:[\\w./*×-]|,(?=\\d)){1,32}){0,5}`;
const HOW_MANY = russian`сколько ${BEFORE_SUBJECT}${COUNTED}(?<name>${NAME})(?<others>(?:(?:,| и) ${NAME}){0,5})`;
const SUBJECT = [
  HOW_MANY,
  russian`\<по (?:полке |разделу )?[«"]?(?<name>[\w./-]{2,32})`,
  russian`(?:сколько ${BEFORE_SUBJECT}|остаток |баланс )(?:на|во?) (?:полке |разделе )?(?<name>${NAME})`,
  // «Приход сена за неделю»
  russian`^${MOVEMENTS} (?<name>${NAME})`,
  // «Мёда сколько осталось?»
  russian`^(?:[аи] )?(?<name>${NAME}) сколько (?:(?:${NOW}) )?оста`,
];
/** «остатки жилетов и касок» */
const BALANCES_OF = russian`\<остат(?:ок|к[иа]) (?<names>${NAME}(?:(?:,| и) ${NAME}){0,5})\>`;
const NO_SUBJECT = russian`^(?:был[аои]?\>|(?:касс|счет|долг|долж)[а-я]{0,3}$|${MOVEMENTS}|${'стоит времен лет дней раз человек сегодня день смен складу склад учету остал операц всем число денег счетах кассах'.split(' ')})`;

/** The item or shelf that a stock question is about. */
export function stockQuestionSubject(question: string): string | null {
  // «Ниток вчера» are no name.
  const message = replaceAllMatches(withFullDates(question), SAYS_WHEN, ' за ');
  if (isFullStockSheetRequest(message)) return null;
  const name = SUBJECT.map((shape) => message.match(shape)?.groups?.name).find(Boolean) ?? '';
  const [word] = name.split(/\s/);
  return word && !isReportStopWord(word) && !says(name, NO_SUBJECT) ? name : null;
}

export const OWES = russian`\<долж(?:ен|н[аы])\>`;

/** «Собак», «29», «XL», «М», but no preposition */
const SETS_APART = /\d|[a-z]|^м$|.{3}/;

/** «Сколько вакцины осталось для собак»: what is said further on tells which. */
export function closest(subject: Subject, message: string): Subject {
  const said = new Set(nameStems(message).split(' '));
  const wordsOf = (item: ReportAsset) =>
    itemStems(item)
      .split(' ')
      .filter((stem) => SETS_APART.test(stem) && said.has(stem)).length;
  const most = Math.max(...subject.items.map(wordsOf));
  const items = subject.items.filter((item) => wordsOf(item) === most);
  return items.length === subject.items.length ? subject : { title: items.map(({ name }) => name).join(', '), items };
}

const stockOf = onceForEach((assets: readonly ReportAsset[]) => assets.filter(isStockItem));

/** «Сколько Пётр взял краски», «покажи за декабрь приход сахара» */
export function goodsElsewhere(message: string, assets: readonly ReportAsset[]): Subject | null {
  const { words, cards = [] } = goodsSaid(message, stockOf(assets)) ?? {};
  return words && cards.length > 0 ? { title: words, items: cards } : null;
}

/** «остатки жилетов и касок»: none of them for «остатки». */
export function balancesAsked(message: string, find: (said: string) => Subject | null): Subject[] {
  const names = message.match(BALANCES_OF)?.groups?.names.split(/, *| и /) ?? [];
  if (names.length === 1 && nameStems(names[0]) === WHOLE_STOCK) return [];
  return names.flatMap((name) => find(name) ?? []);
}

export const isOnlyMoney = ({ items }: Subject): boolean => items.length > 0 && items.every(isMoneyAccount);

/** «что выдали Анне Беловой» asks for the goods, also where she is owed money. */
export const itemsInFull = (named: readonly ReportAsset[], subject: Subject | null): readonly ReportAsset[] =>
  named.filter((item) => !isDebt(item) || subject?.items.includes(item));

/** «сколько дрелей, ламп и клея»: each is told of, once. */
export function withOthers(first: Subject, message: string, find: (said: string) => Subject | null): Subject[] {
  const asked = [first];
  const others = message.match(HOW_MANY)?.groups?.others ?? '';
  for (const said of others.split(/(?:, *| и )(?:сколько )?/i).filter(Boolean)) {
    const next = find(said);
    if (next?.items.some((item) => !asked.some(({ items }) => items.includes(item)))) asked.push(next);
  }
  return asked;
}

const SEARCHES = onceForEach((_: readonly ReportAsset[]) => new Map<string, ReportAsset[]>());

/** A question is read once more without each of its words, and most of them leave its names as they are. */
function foundIn(assets: ReportAsset[], title: string): ReportAsset[] {
  const known = SEARCHES(assets);
  const found = known.get(title) ?? findAssets(assets, title);
  known.set(title, found);
  return found;
}

const ATTRIBUTE = /[ыи]х$|[ое]го$/;

/** Behind a name the question may go on: «дрелей Анне». */
export function findSubject(said: string, warehouse: ReportWarehouse, jargon: JargonMap): Subject | null {
  const { sections, assets } = warehouse;
  const words = said.split(/\s+/);
  for (let end = words.length; end > 0; end -= 1) {
    // «Пустых банок» are no «Рамка пустая».
    const isAttribute = end === 1 && words.length > 1 && ATTRIBUTE.test(words[0]);
    const noun = isAttribute ? findSubject(words.slice(1).join(' '), warehouse, jargon) : null;
    if (noun?.items.some(isStockItem)) return noun;
    const name = words.slice(0, end).join(' ');
    const title = jargonName(name, jargon) ?? name;
    const found = foundIn(assets, title);
    const shelf = sections.find((one) => itemStems(one) === nameStems(title));
    // «сколько рамок», where a shelf is called so and frames lie on another, too
    const isGoods = found.some((item) => nameStems(ownName(item.name)).startsWith(nameStems(title)));
    const section = isGoods ? undefined : shelf;
    const items = section ? [] : found;
    if (section || items.length > 0) return { title, section, items };
  }
  const shelf = resolveShelfFilter(words[0], sections, assets, jargon);
  const matches = (name: string | undefined) => nameMatchesToken(name ?? '', shelf, jargon);
  const items = assets.filter(
    ({ name, section_id }) => matches(name) || matches(sectionNameById(sections, section_id)),
  );
  return shelf ? { title: shelf, items } : null;
}
