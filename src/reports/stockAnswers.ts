import { inRussian } from '../core/i18n/language.ts';
import { getBookCurrency } from '../core/money/bookCurrency.ts';
import { formatMoney } from '../core/money/formatMoney.ts';
import { ACCOUNT_WORD, excludeDebtAccounts, isDebt, isMoneyAccount, isTransferEvent } from '../core/money/ledger.ts';
import { findNamed, ownName } from '../core/text/findNamed.ts';
import { getWorkspaceJargon } from '../core/text/jargonStore.ts';
import { itemStems, nameStems } from '../core/text/matchNames.ts';
import { capitalize } from '../core/text/normalizeText.ts';
import { replaceAllMatches, russian, says } from '../core/text/russianPattern.ts';
import { isReportStopWord, type JargonMap, jargonName } from '../core/text/searchTerms.ts';
import { nameNotFoundReply, type ShelfReply } from '../core/text/shelfReply.ts';
import { ANY_UNIT } from '../core/text/unitWords.ts';
import { periodTest, toMoscowDate } from '../core/time/moscowDays.ts';
import { findAssets, sectionNameById } from '../core/warehouse/findAssets.ts';
import { absQuantity } from '../core/warehouse/stockVocabulary.ts';
import { assetsInBookCurrency, eventsInBookCurrency } from './bookCurrencyFigures.ts';
import { buildDailyOperationsReport } from './dailyOperations.ts';
import { nameMatchesToken } from './modifiers/filter.ts';
import { resolveShelfFilter } from './modifiers/shelf.ts';
import { namedInFull } from './namedInFull.ts';
import { parseReportPeriod } from './period/parsePeriod.ts';
import { formatPeriodLabel } from './period/periodLabels.ts';
import { listUnitTotals, quantityOf, totalsByUnit } from './quantities.ts';
import { DAY_OF_MONTH, WRITTEN_DATE } from './requests/dayRequests.ts';
import { isFullStockSheetRequest } from './requests/documentRequests.ts';
import { ANY_GOODS } from './requests/requestWords.ts';
import { isOperationsReportRequest, isStockListRequest } from './requests/stockRequests.ts';
import { shelfAsPlace } from './shelfAsPlace.ts';
import { EMPTY_STOCK, formatStockTotals, stockListText } from './stockListText.ts';
import { loadReportWarehouse } from './warehouseData.ts';
import {
  AssetIndex,
  nameKey,
  type ReportAsset,
  type ReportEvent,
  type ReportSection,
  type ReportWarehouse,
  reportSignedQuantity,
  stockAsOf,
} from './warehouseRows.ts';

/** «сколько у нас ещё осталось дрелей», «сколько выдали дрелей» */
const BEFORE_SUBJECT =
  '(?:(?:у нас|у меня|всего|еще|сейчас|осталось|ушло|пришло|поступило|получили|(?:выда|списа)(?:ли|но)) ){0,3}';
/** «сколько мешков цемента»: the cement is asked about. */
const COUNTED = `(?:${ANY_UNIT} )?`;
/** What is asked about ends where the question goes on. */
const SUBJECT_END = `(?:на|во?|за|со?|из|у|и|до|к|по|есть|сейчас|всего|еще|там|(?:при|у)шл[оаи]|остал[а-яё]{1,4}|(?:выда|списа|получи|прода)[а-яё]{1,4})\\>`;
const NAME = `[\\w./-]{3,32}(?: (?!${SUBJECT_END})[\\w./*×-]{1,32}){0,5}`;
const HOW_MANY = russian`сколько ${BEFORE_SUBJECT}${COUNTED}(?<name>${NAME})(?<others>(?:(?:,| и) ${NAME}){0,5})`;
const SUBJECT = [
  HOW_MANY,
  russian`\<по (?:полке |разделу )?[«"]?(?<name>[\w./-]{2,32})`,
  russian`(?:сколько ${BEFORE_SUBJECT}|остаток |баланс )(?:на|во?) (?:полке |разделе )?(?<name>${NAME})`,
];
/** «остатки жилетов». Of several goods the whole list tells. */
const BALANCES_OF = russian`\<остат(?:ок|к[иа]) (?<name>${NAME})\>(?!,| и )`;
const NO_SUBJECT = russian`^(?:${'стоит времен лет дней раз человек сегодня день смен складу склад учету ушло пришло остал операц всем число денег счетах кассах'.split(' ')})`;

/** The item or shelf that a stock question is about. */
function stockQuestionSubject(message: string): string | null {
  if (isFullStockSheetRequest(message)) return null;
  const name = SUBJECT.map((shape) => message.match(shape)?.groups?.name).find(Boolean) ?? '';
  const [word] = name.split(/\s/);
  return word && !isReportStopWord(word) && !says(word, NO_SUBJECT) ? name : null;
}

const ASKS_OUT = russian`ушл|уход|выда[лнч]|списа[лн]`;
const ASKS_IN = russian`пришл|приход|поступ|получил`;
const ASKS_BUDGET = russian`бюджет|баланс|касс|счета|деньги|денег|финансы`;
const ASKS_MONEY = russian`бюджет|касс|счет|деньг|рубл|долг`;

interface StockQuestion {
  message: string;
  /** The shelf or item asked about, as the records name it. */
  shelf: string | null;
  /** The one shelf that was named as the place to look. */
  place: ReportSection | null;
  period: string;
  /** As they were at the end of the period, like in every sheet. */
  assets: ReportAsset[];
  /** As they are by now. */
  current: ReportAsset[];
  sections: ReportSection[];
  events: ReportEvent[];
  index: AssetIndex;
}

/** Answers a question about stock in a line or a few; null without a warehouse at hand. */
export async function answerStockQuestion(request: {
  workspaceId: string;
  message: string;
}): Promise<ShelfReply | null> {
  const { workspaceId, message } = request;
  const warehouse = workspaceId ? await loadReportWarehouse(workspaceId) : null;
  return warehouse && inRussian(() => answerFrom(warehouse, workspaceId, message));
}

function answerFrom(warehouse: ReportWarehouse, workspaceId: string, message: string): ShelfReply {
  const named = namedInFull(message, warehouse.assets);
  const period = parseReportPeriod(named.rest);
  const isInPeriod = periodTest(period);
  const { sections } = warehouse;
  const jargon = getWorkspaceJargon(workspaceId);
  const said = stockQuestionSubject([WRITTEN_DATE, DAY_OF_MONTH].reduce(withoutDate, message));
  const subject = said ? findSubject(said, warehouse, jargon) : null;
  if (said && !subject && !says(said, russian`^${ANY_GOODS}`)) return nameNotFoundReply(said.split(/\s/)[0], sections);

  const known = assetsInBookCurrency(warehouse.assets, workspaceId);
  const index = new AssetIndex(known, sections);
  const isListed = (asset: ReportAsset) => !asset.is_archived;
  const pastDay = period.to < toMoscowDate() ? period.to : undefined;
  const then = stockAsOf(warehouse.assets.filter(isListed), warehouse.events, pastDay);
  const assets = assetsInBookCurrency(then, workspaceId);
  const events = eventsInBookCurrency(
    warehouse.events.filter(({ created_at }) => isInPeriod(created_at)),
    index,
    workspaceId,
  );
  const direction = says(message, ASKS_OUT) || says(message, ASKS_IN);
  const asksMoney = subject ? isOnlyMoney(subject) : says(message, ASKS_BUDGET);
  if (asksMoney && !direction) return { text: budgetAnswer(message, assets, workspaceId, subject) };
  const inFull = itemsInFull(named.items, subject);
  const question = {
    message,
    shelf: null,
    place: null,
    period: formatPeriodLabel(period),
    assets,
    current: known.filter(isListed),
    sections,
    index,
    events: subject ? events : events.filter((event) => !isDebt(index.itemOf(event))),
  };
  const names = [...new Set(inFull.map(({ name }) => name))].join(', ');
  const place = shelfAsPlace(message, sections);
  const at = (narrowed: StockQuestion) => (place ? narrowToPlace(narrowed, place) : narrowed);
  const first = inFull.length > 0 ? { title: names, items: inFull } : subject;
  if (first) {
    const asked = withOthers(first, message, (name) => findSubject(name, warehouse, jargon));
    return { text: asked.map((one) => answer(at(narrowTo(question, one)))).join(' ') };
  }
  const balancesOf = direction ? '' : message.match(BALANCES_OF)?.groups?.name;
  const listed = balancesOf && findSubject(balancesOf, warehouse, jargon);
  return { text: listed ? stockListText(at(narrowTo(question, listed)).assets, sections) : answer(at(question)) };
}

const isOnlyMoney = ({ items }: Subject): boolean => items.length > 0 && items.every(isMoneyAccount);

const withoutDate = (text: string, date: RegExp): string => replaceAllMatches(text, date, ' за ');

/** «что выдали Анне Беловой» asks for the goods, also where she is owed money. */
function itemsInFull(named: readonly ReportAsset[], subject: Subject | null): readonly ReportAsset[] {
  if (!subject) return named.filter((item) => !isDebt(item));
  return named.some((item) => subject.items.includes(item)) ? named : [];
}

/** What a question is about: a shelf, or items. */
interface Subject {
  /** As it was said. */
  title: string;
  section?: ReportSection;
  items: readonly ReportAsset[];
}

/** «сколько дрелей, ламп и клея»: each is told of, once. */
function withOthers(first: Subject, message: string, find: (said: string) => Subject | null): Subject[] {
  const asked = [first];
  const others = message.match(HOW_MANY)?.groups?.others ?? '';
  for (const said of others.split(/(?:, *| и )(?:сколько )?/i).filter(Boolean)) {
    const next = find(said);
    if (next?.items.some((item) => !asked.some(({ items }) => items.includes(item)))) asked.push(next);
  }
  return asked;
}

/** Behind a name the question may go on: «дрелей Анне». */
function findSubject(said: string, { sections, assets }: ReportWarehouse, jargon: JargonMap): Subject | null {
  const words = said.split(/\s+/);
  for (let end = words.length; end > 0; end -= 1) {
    const name = words.slice(0, end).join(' ');
    const title = jargonName(name, jargon) ?? name;
    const found = findAssets(assets, title);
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

const narrowTo = (question: StockQuestion, { title, section, items }: Subject): StockQuestion =>
  section ? { ...narrowToPlace(question, section), shelf: title, place: null } : narrowToItems(question, title, items);

function narrowToItems(question: StockQuestion, title: string, items: readonly { id: string; name: string }[]) {
  const ids = new Set(items.map(({ id }) => id));
  const names = new Set(items.map(({ name }) => nameKey(name)));
  return {
    ...question,
    shelf: title,
    assets: question.assets.filter(({ id }) => ids.has(id)),
    events: question.events.filter(
      ({ asset_id, asset_name }) => ids.has(asset_id ?? '') || names.has(nameKey(asset_name)),
    ),
  };
}

function narrowToPlace(question: StockQuestion, place: ReportSection): StockQuestion {
  const isThere = ({ section_id }: ReportAsset) => section_id === place.id;
  return {
    ...question,
    place,
    shelf: question.shelf ?? place.name,
    assets: question.assets.filter(isThere),
    current: question.current.filter(isThere),
    events: question.events.filter((event) => question.index.sectionNameOf(event) === place.name),
  };
}

const ACCOUNT = russian`\<(?:(?:баланс|остаток) )?(?:во?|на|со?|по|баланс|остаток) (?!(?:счет|касс)ах\>)(?<name>[а-яё][\w, -]{1,80})`;

const NEXT_ACCOUNT = russian`(?:,| и) (?:(?:во?|на|со?|по) )?`;

/** What each place that a question names can mean: «на Сбере и в кассе» are two. */
function accountsAsked(message: string, accounts: readonly ReportAsset[]): (readonly ReportAsset[])[] {
  const places = message.match(ACCOUNT)?.groups?.name.split(NEXT_ACCOUNT) ?? [];
  return places.map((place) => accountsAt(place, accounts)).filter((found) => found.length > 0);
}

/** Behind its name the question may go on. */
function accountsAt(place: string, accounts: readonly ReportAsset[]): readonly ReportAsset[] {
  const name = place.replace(ACCOUNT_WORD, '');
  const found = [place, name].map((said) => findNamed(accounts, said)).find(({ length }) => length > 0);
  const shorter = place.replace(/\s*\S+$/, '');
  return found ?? (shorter ? accountsAt(shorter, accounts) : []);
}

const ALL_DEBTS = russian`^долг[а-я]{0,3}$`;

function budgetAnswer(message: string, assets: ReportAsset[], workspaceId: string, subject: Subject | null): string {
  const debts = assets.filter(isDebt);
  const accounts = excludeDebtAccounts(assets.filter(isMoneyAccount));
  const asked = accountsAsked(message, accounts);
  const total = (items: readonly ReportAsset[]) =>
    formatMoney(
      items.reduce((sum, item) => sum + (Number(item.quantity) || 0), 0),
      getBookCurrency(workspaceId),
    );
  // «сколько наличных», «сколько должен Семёнов»; «сколько долгов» asks for all, also where one is called «Долг Семёнову»
  const isSubject = ({ id }: ReportAsset) =>
    !says(subject?.title, ALL_DEBTS) && subject?.items.some((item) => item.id === id);
  const named = asked.length > 0 ? [...new Set(asked.flat())] : assets.filter(isSubject);
  if (asked.length > 1 || named.some(isDebt) || (named.length > 0 && named.length < accounts.length)) {
    return named.map((account) => `${account.name}: ${total([account])}.`).join(' ');
  }
  const parts = [`Общий бюджет (остаток по счетам): ${total(accounts)}`];
  if (debts.length > 0) parts.push(`Долги / обязательства: ${total(debts)}`);
  return `${parts.join('. ')}.`;
}

/** The first case that applies answers. */
function answer(question: StockQuestion): string {
  const { message, shelf, period, assets, current, sections, events } = question;
  const out = says(message, ASKS_OUT);
  const came = says(message, ASKS_IN);
  const howMuch = Boolean(shelf) && /сколько/i.test(message) && !out && !came;
  const remaining = howMuch || /остал/i.test(message);
  const lead = shelf ? `По ${shelf} ${period}` : capitalize(period);

  if (!howMuch && isOperationsReportRequest(message)) return buildDailyOperationsReport(period, events, current);
  // «покажи остатки материалов»: sums of kilograms would tell nobody what there is.
  const asksForList = remaining || isStockListRequest(message) || (!shelf && /остатк/i.test(message));
  if (!howMuch && !out && !came && asksForList) {
    const list = stockListText(assets, sections);
    if (!shelf) return list;
    return list === EMPTY_STOCK ? `На полке «${shelf}» сейчас пусто.` : `По ${shelf}:\n${list}`;
  }
  const departed = movedTotals(question, -1);
  const arrived = movedTotals(question, 1);
  if (out && !came && !remaining) return departed ? sentence(`${lead}: ${departed}`) : `${lead} ничего не уходило.`;
  if (came && !out) return arrived ? sentence(`${lead} пришло: ${arrived}`) : `${lead} ничего не приходило.`;
  if (remaining) return remainingAnswer(question);

  const left = formatStockTotals(remainingAssets(question));
  const parts = [
    arrived ? `пришло ${arrived}` : 'ничего не приходило',
    departed ? `ушло ${departed}` : 'ничего не уходило',
    left ? `осталось ${left}` : 'остатков нет',
  ];
  return sentence(`${lead}: ${parts.join(', ')}`);
}

/** What came (1) or went (-1), per unit; empty for nothing. Between all accounts, a transfer brings and takes nothing. */
function movedTotals({ shelf, events, index }: StockQuestion, direction: 1 | -1): string {
  const moved = events
    .filter((event) => shelf || !isTransferEvent(event))
    .filter((event) => reportSignedQuantity(event.event_type, event.quantity_change) * direction > 0)
    .map((event) => ({ unit: index.unitOf(event), quantity: absQuantity(event.quantity_change) }));
  return listUnitTotals(totalsByUnit(moved));
}

/** What is owed is not added to what is owned. */
function remainingAssets({ message, shelf, assets }: StockQuestion): ReportAsset[] {
  const countsMoney = says(message, ASKS_MONEY) || says(shelf, ASKS_MONEY);
  const counts = (asset: ReportAsset) => !isMoneyAccount(asset) || (countsMoney && (shelf || !isDebt(asset)));
  return assets.filter((asset) => Number(asset.quantity) && counts(asset));
}

function remainingAnswer(question: StockQuestion): string {
  const { shelf, place } = question;
  const left = remainingAssets(question);
  if (left.length === 0) {
    return shelf ? `«${shelf}» сейчас нет на ${place ? `полке «${place.name}»` : 'складе'}.` : EMPTY_STOCK;
  }
  if (left.length === 1) {
    return sentence(`${left[0].name}: ${quantityOf(left[0])}`);
  }
  return sentence(`${shelf ? `По ${shelf} осталось` : 'Осталось'}: ${formatStockTotals(left)}`);
}

/** «4 упак.» ends a sentence by itself. */
const sentence = (text: string): string => (text.endsWith('.') ? text : `${text}.`);
