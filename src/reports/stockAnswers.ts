import { inRussian } from '../core/i18n/language.ts';
import { getBookCurrency } from '../core/money/bookCurrency.ts';
import { formatMoney } from '../core/money/formatMoney.ts';
import { excludeDebtAccounts, isDebt, isMoneyAccount, isTransferEvent } from '../core/money/ledger.ts';
import { getWorkspaceJargon } from '../core/text/jargonStore.ts';
import { itemStems, nameStems } from '../core/text/matchNames.ts';
import { capitalize } from '../core/text/normalizeText.ts';
import { russian, says } from '../core/text/russianPattern.ts';
import { isReportStopWord, type JargonMap } from '../core/text/searchTerms.ts';
import { periodTest, toMoscowDate } from '../core/time/moscowDays.ts';
import { absQuantity } from '../core/warehouse/stockVocabulary.ts';
import { assetsInBookCurrency, eventsInBookCurrency } from './bookCurrencyFigures.ts';
import { buildDailyOperationsReport } from './dailyOperations.ts';
import { nameMatchesToken } from './modifiers/filter.ts';
import { resolveShelfFilter } from './modifiers/shelf.ts';
import { namedInFull } from './namedInFull.ts';
import { parseReportPeriod } from './period/parsePeriod.ts';
import { formatPeriodLabel } from './period/periodLabels.ts';
import { formatReportQuantity, listUnitTotals, totalsByUnit, unitOf } from './quantities.ts';
import { isFullStockSheetRequest } from './requests/documentRequests.ts';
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
const COUNTED =
  '(?:(?:штук|шт|кг|килограмм(?:ов)?|грамм(?:ов)?|тонн|литров|метров|квадратов|кубов|пар|пачек|мешков|упаковок|коробок|рулонов|листов|банок|баллонов|бутылок|комплектов)\\> )?';
const HOW_MANY = russian`сколько ${BEFORE_SUBJECT}${COUNTED}`;
const SUBJECT = [
  russian`сколько ${BEFORE_SUBJECT}${COUNTED}(?<word>[\w./-]{3,32})`,
  russian`\<по (?:полке |разделу )?[«"]?(?<word>[\w./-]{2,32})`,
  russian`\<на полке [«"]?(?<word>[\w./-]{2,32})`,
];
const NO_SUBJECT = russian`^(?:${'стоит времен лет дней раз человек сегодня день смен складу склад учету ушло пришло остал операц всем число денег'.split(' ')})`;

/** The item or shelf that a stock question is about. */
function stockQuestionSubject(message: string): string | null {
  if (isFullStockSheetRequest(message)) return null;
  const word = SUBJECT.map((shape) => message.match(shape)?.groups?.word).find(Boolean);
  return word && !isReportStopWord(word) && !says(word, NO_SUBJECT) ? word.trim() : null;
}

/** Words for the stock as such: they name an item only where one is called so. */
const ANY_GOODS = russian`^(?:товар|материал|позиц|ресурс|штук|вещ)`;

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
export async function answerStockQuestion(request: { workspaceId: string; message: string }): Promise<string | null> {
  const { workspaceId, message } = request;
  const warehouse = workspaceId ? await loadReportWarehouse(workspaceId) : null;
  return warehouse && inRussian(() => answerFrom(warehouse, workspaceId, message));
}

function answerFrom(warehouse: ReportWarehouse, workspaceId: string, message: string): string {
  const named = namedInFull(message, warehouse.assets);
  const period = parseReportPeriod(named.rest);
  const isInPeriod = periodTest(period);
  const { sections } = warehouse;
  const jargon = getWorkspaceJargon(workspaceId);
  const subject = stockQuestionSubject(message);
  const shelf = resolveShelfFilter(subject, sections, warehouse.assets, jargon);
  if (subject && !shelf && !says(subject, ANY_GOODS)) return unknownSubject(subject, sections);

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
  if (says(message, ASKS_BUDGET) && !shelf && !direction) return budgetAnswer(message, assets, workspaceId);
  // «что выдали Анне Беловой» asks for the goods, also where she is owed money.
  const items = named.items.filter((item) => shelf || !isDebt(item));
  const place = shelfAsPlace(message, sections);
  const question = {
    message,
    shelf,
    place,
    period: formatPeriodLabel(period),
    assets,
    current: known.filter(isListed),
    sections,
    index,
    events: shelf ? events : events.filter((event) => !isDebt(index.itemOf(event))),
  };
  const narrowed = shelf || items.length > 0 ? narrowToShelf(question, shelf, items, jargon) : question;
  return answer(place ? narrowToPlace(narrowed, place) : narrowed);
}

function narrowToPlace(question: StockQuestion, place: ReportSection): StockQuestion {
  const isThere = ({ section_id }: ReportAsset) => section_id === place.id;
  return {
    ...question,
    shelf: question.shelf ?? place.name,
    assets: question.assets.filter(isThere),
    current: question.current.filter(isThere),
    events: question.events.filter((event) => question.index.sectionNameOf(event) === place.name),
  };
}

function unknownSubject(subject: string, sections: ReportSection[]): string {
  const names = sections.map(({ name }) => name).filter(Boolean);
  if (names.length === 0) return `«${subject}» в учёте нет.`;
  return `«${subject}» в названиях нет. В учёте: ${names.slice(0, 8).join(', ')}. Что открыть?`;
}

function budgetAnswer(message: string, assets: ReportAsset[], workspaceId: string): string {
  const debts = assets.filter(isDebt);
  const accounts = excludeDebtAccounts(assets.filter(isMoneyAccount));
  const asked = closestTo(message, accounts);
  const total = (items: ReportAsset[]) =>
    formatMoney(
      items.reduce((sum, item) => sum + (Number(item.quantity) || 0), 0),
      getBookCurrency(workspaceId),
    );
  if (asked.length === 1 && accounts.length > 1) return `${asked[0].name}: ${total(asked)}.`;
  const parts = [`Общий бюджет (остаток по счетам): ${total(accounts)}`];
  if (debts.length > 0) parts.push(`Долги / обязательства: ${total(debts)}`);
  return `${parts.join('. ')}.`;
}

/** «бумаги А3» is no «Бумага А4»: the items whose names hold all that the message says of any of them. */
function closestTo(message: string, items: ReportAsset[]): ReportAsset[] {
  // Digits may be a date, and a single letter a preposition or a unit.
  const words = nameStems(message.replace(HOW_MANY, '')).split(' ');
  const said = new Set(words.filter((word) => /[a-z]|[а-я].|.[а-я]/.test(word)));
  const told = items.map(
    (item) =>
      new Set(
        itemStems(item)
          .split(' ')
          .filter((word) => said.has(word)),
      ),
  );
  const { size } = new Set(told.flatMap((words) => [...words]));
  return items.filter((_, at) => told[at].size === size);
}

/** To the items named in full, else to those that are named most closely, else to all that the shelf's name fits. */
function narrowToShelf(
  question: StockQuestion,
  shelf: string | null,
  named: { id: string }[],
  jargon: JargonMap,
): StockQuestion {
  const matches = (name: string | null) => nameMatchesToken(name ?? '', shelf, jargon);
  const shelves = new Set(question.sections.filter(({ name }) => matches(name)).map(({ id }) => id));
  const ofShelf = question.assets.filter((asset) => shelves.has(asset.section_id ?? '') || matches(asset.name));
  const namedIds = new Set(named.map(({ id }) => id));
  const inFull = ofShelf.filter(({ id }) => namedIds.has(id));
  const closest = inFull.length > 0 ? inFull : closestTo(question.message, ofShelf);
  const meant = closest.length < ofShelf.length ? closest : inFull;
  const assets = meant.length > 0 ? meant : ofShelf;
  const ids = new Set(assets.map(({ id }) => id));
  const names = new Set(assets.map(({ name }) => nameKey(name)));
  const events = question.events.filter(
    (event) =>
      ids.has(event.asset_id ?? '') ||
      names.has(nameKey(event.asset_name)) ||
      (meant.length === 0 && (matches(question.index.sectionNameOf(event)) || matches(event.asset_name))),
  );
  const title = [...new Set(meant.map(({ name }) => name))].join(', ');
  return { ...question, shelf: title || shelf, assets, events };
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
    return sentence(`${left[0].name}: ${formatReportQuantity(left[0].quantity)} ${unitOf(left[0])}`);
  }
  return sentence(`${shelf ? `По ${shelf} осталось` : 'Осталось'}: ${formatStockTotals(left)}`);
}

/** «4 упак.» ends a sentence by itself. */
const sentence = (text: string): string => (text.endsWith('.') ? text : `${text}.`);
