/*
 * Answers questions about stock and money, asked in Russian, with a short text. A message is split
 * into single questions, and each is stripped of the people it names and then read for its period,
 * movements and subject. From that one record is built with balances and movements; it is narrowed
 * by copying to the items or shelf meant, and put into words. Names of shelves are hidden while
 * the wording is read and given back where they are needed. The reading is run again on variants
 * of the message to find words that had no effect, so it must not change anything it is given.
 */
import { inRussian } from '../core/i18n/language.ts';
import { ACCOUNT_WORD, excludeDebtAccounts, isDebt, isMoneyAccount, isTransferEvent } from '../core/money/ledger.ts';
import { groupBy } from '../core/records/groupBy.ts';
import { itemStems, nameStems, wordStem } from '../core/text/matchNames.ts';
import { capitalize, normalizeText } from '../core/text/normalizeText.ts';
import { replaceAllMatches, russian, says } from '../core/text/russianPattern.ts';
import { nameNotFoundReply, type ShelfReply } from '../core/text/shelfReply.ts';
import { ANY_UNIT } from '../core/text/unitWords.ts';
import { addMoscowDays, periodTest, type ReportPeriod, toMoscowDate } from '../core/time/moscowDays.ts';
import { ofAccount, operationTypesAsked } from '../core/warehouse/analyticsLayout/operationFilter.ts';
import { findOnShelf } from '../core/warehouse/findAssets.ts';
import { hasMovementsSince } from '../core/warehouse/heldWarehouse.ts';
import type { StockMoveType } from '../core/warehouse/movementTable.ts';
import { movementsAsked } from '../core/warehouse/movementWords.ts';
import { isOfTypes, ofWholeSpace } from '../core/warehouse/ofWholeSpace.ts';
import { absQuantity } from '../core/warehouse/stockVocabulary.ts';
import { assetsInBookCurrency, eventsInBookCurrency } from './bookCurrencyFigures.ts';
import { accountsAsked, budgetAnswer } from './budgetAnswer.ts';
import { buildDailyOperationsReport } from './dailyOperations.ts';
import { slangBeside } from './modifiers/shelf.ts';
import { namedInFull } from './namedInFull.ts';
import { lastTimeText } from './noMovements.ts';
import { debtsNamed, GOT, haveGot, isWithAny, partiesSaid, takenAsIssued, withoutParties } from './parties.ts';
import { parseReportPeriod } from './period/parsePeriod.ts';
import { formatPeriodLabel, pastBalanceDay } from './period/periodLabels.ts';
import { withoutPeriod } from './period/spokenPeriods.ts';
import { quantityOf } from './quantities.ts';
import {
  balancesAsked,
  closest,
  findSubject,
  goodsElsewhere,
  isOnlyMoney,
  itemsInFull,
  OWES,
  type Subject,
  stockQuestionSubject,
  withOthers,
} from './questionSubject.ts';
import { ASKS_BALANCE, questionsIn } from './questionsIn.ts';
import { ANY_GOODS, MOVES_GOODS } from './requests/requestWords.ts';
import { isOperationsReportRequest, isStockListRequest } from './requests/stockRequests.ts';
import { besideUnread, inQuotes, unreadWords } from './requests/unreadWords.ts';
import { shelfAsked, withoutShelves } from './shelfAsPlace.ts';
import { withSizesOfGoods } from './sizesInNames.ts';
import { EMPTY_STOCK, formatStockTotals, stockListText } from './stockListText.ts';
import { loadReportWarehouse, missingMovements } from './warehouseData.ts';
import {
  AssetIndex,
  itemsEverHad,
  itemsOfDay,
  nameKey,
  type ReportAsset,
  type ReportEvent,
  type ReportSection,
  type ReportWarehouse,
  reportSignedQuantity,
  stockAsOf,
} from './warehouseRows.ts';

/**
 * Looked at when no subject was found, as in «какой у нас бюджет». «Долг», «должен», «должна» and
 * «должны» lead there, too.
 */
const ASKS_BUDGET = russian`бюджет|баланс|касс|\<счет[аеуыох]{0,2}\>|деньги|денег|финансы|\<дол(?:г|ж(?:ен|н[аы]))`;
/**
 * Cash that can't be found is answered with the accounts there are, not with the shelves.
 */
const CASH = russian`^налич`;
/**
 * Tried on the question and on the title of its subject, to decide whether accounts belong among
 * what is left.
 */
const ASKS_MONEY = russian`бюджет|касс|счет|деньг|рубл|долг`;

/** «Сколько рублей за саморезы» asks for no screws. */
const ASKS_SUM = russian`\<сколько руб(?:лей|ля|ль)?\>`;

/**
 * A question as it was read, with the figures to answer it. The functions that narrow it return
 * copies, so several subjects can be cut from the same one.
 */
interface StockQuestion {
  /**
   * Without the names of shelves, so that a word inside such a name is not taken for a part of the
   * request.
   */
  message: string;
  /** What it asks of: «привезли», «списали». */
  moves: readonly StockMoveType[];
  /** The types of movements that these are. */
  types: string[];
  /** Whether the movements of its period are on this device. The balances are, in any case. */
  hasMoved: boolean;
  /** The shelf or item asked about, as the records name it. */
  shelf: string | null;
  /** The one shelf that was named as the place to look. */
  place: ReportSection | null;
  /**
   * The label for the reader. The dates themselves have already been applied to the events.
   */
  period: string;
  /** Whether the balances are those of today. */
  isNow: boolean;
  /** As they were at the end of the period, like in every sheet. */
  assets: ReportAsset[];
  /** As they are by now. */
  current: ReportAsset[];
  /**
   * Stays complete when the question is narrowed, because lists are grouped by it.
   */
  sections: ReportSection[];
  /**
   * The movements within the period, in the currency of the books.
   */
  events: ReportEvent[];
  /** What moved before it, newest first. */
  earlier: ReportEvent[];
  index: AssetIndex;
}

/** An answer with what it rests on: two questions that are alike in both were read alike. */
interface StockAnswer extends ShelfReply {
  /**
   * Missing on the replies that something was not found; those go out as they are, with no check
   * for unread words.
   */
  read?: unknown;
  /** Of what it tells. */
  titles?: readonly string[];
}

interface AskedOf {
  workspaceId: string;
  message: string;
}

/** Answers a question about stock in a line or a few; null without a warehouse at hand. */
export async function answerStockQuestion({ workspaceId, message }: AskedOf): Promise<ShelfReply | null> {
  const warehouse = workspaceId ? await loadReportWarehouse(workspaceId, null) : null;
  if (!warehouse) return null;
  // Hidden before the message is split, so that a name of several words can't be cut in two. Each
  // part gets its names back before it is answered.
  const { text, withNames } = withoutShelves(message, warehouse.sections);
  const replies = questionsIn(text).map((one) => answerOne({ workspaceId, message: withNames(one) }, warehouse));
  // The texts become lines of one reply. Of any other field that several replies have, the last
  // one wins.
  return Object.assign({}, ...replies, { text: replies.map((reply) => reply.text).join('\n') });
}

function answerOne({ workspaceId, message: question }: AskedOf, warehouse: ReportWarehouse): ShelfReply {
  // «Сколько рублей за саморезы» goes on as «сколько денег за саморезы», and is then read like any
  // question about money.
  const asked = replaceAllMatches(question, ASKS_SUM, ' сколько денег');
  // People are taken out first; otherwise their names would be sought among the items.
  const { message, parties } = readParties(withSizesOfGoods(asked, warehouse.assets), warehouse);
  return inRussian(() => {
    const { read, titles = [], ...reply } = answerFrom(warehouse, workspaceId, message, parties);
    if (!read) return reply;
    // How a question is read does not depend on the movements, which can be 100,000.
    const names = { ...warehouse, events: [] };
    const place = shelfAsked(message, warehouse.sections);
    // «в квартире на Лесной», where «на Лесной» is enough
    const isOfPlace = (word: string) => place && itemStems(place).split(' ').includes(nameStems(word));
    // «Болт М8 60» is found by its 60, too.
    const piecesOf = (text: string) =>
      Array.from(normalizeText(text).matchAll(/\p{L}+|\p{N}+/gu), ([piece]) => wordStem(piece));
    // Letters and digits are split, so «М8» gives a piece for the letter and one for the 8. A word
    // of the question counts as understood when all its pieces occur here.
    const named = piecesOf([...titles, ...parties].join(' '));
    // Each variant is answered without movements and without people. What remains unread is then
    // thinned out: words of the shelf's name go, and so do those found in the titles. A word with
    // neither letters nor digits has no pieces and goes as well.
    const unread = unreadWords(message, (said, now) => answerFrom(names, workspaceId, said, [], now)).filter(
      (word) => !isOfPlace(word) && !piecesOf(word).every((piece) => named.includes(piece)),
    );
    const text = parties.length > 0 ? `${inQuotes(parties)}:\n${reply.text}` : reply.text;
    return { text: besideUnread(unread, text) };
  });
}

/** Who took something or brought it, and the question without them. */
function readParties(said: string, warehouse: ReportWarehouse): { message: string; parties: string[] } {
  // Hidden so that the name of a shelf is not read as that of a person.
  const { text, withNames } = withoutShelves(said, warehouse.sections);
  const kind = takenAsIssued(text);
  // People are looked for only where something moved. In «сколько должен Семёнов» the name is that
  // of a debt and has to stay in the question to be found.
  const asksMoved = movementsAsked(kind).length > 0 || isOperationsReportRequest(kind);
  // «Ушло в цех 2» names one, «ушло с полки Ткани в рулонах» doesn't.
  const message = replaceAllMatches(kind, russian`\<(?:на|в) ъ{3,20}у\>`, withNames);
  const { names: parties, words } = asksMoved ? partiesSaid(message, warehouse) : { names: [], words: [] };
  if (parties.length === 0) return { message: withNames(message), parties };
  // The words are cut from the same text they were found in. The names of shelves come back after
  // that.
  const rest = withNames(withoutParties(message, words));
  // What somebody got has left the stock, so the verb turns into «выдали» and the question is
  // counted as one of departures.
  return { message: haveGot(message, words) ? replaceAllMatches(rest, GOT, ' выдали') : rest, parties };
}

/** Of the movements only those `withParties`, unless none are named. */
function answerFrom(
  warehouse: ReportWarehouse,
  workspaceId: string,
  asking: string,
  withParties: readonly string[] = [],
  now?: Date,
): StockAnswer {
  const { text: message, shelves } = withoutShelves(asking, warehouse.sections);
  const named = namedInFull(message, warehouse.assets);
  // Read from what remains once full names are taken out: in «болтов М8 60 5 марта» the 60 belongs
  // to the bolt and must not disturb the date.
  const period = parseReportPeriod(named.rest, now);
  const moves = movementsAsked(named.rest);
  const hasMoved = hasMovementsSince(warehouse, period.from);
  // A balance of a past day needs the movements as well, since it is worked back from today's.
  const needsMoved = moves.length > 0 || pastDayOf(period) || isOperationsReportRequest(message);
  // Thrown instead of telling that nothing moved, which would be wrong when the movements are just
  // not here. Nothing in this module catches it, so the promise of answerStockQuestion rejects.
  if (!hasMoved && needsMoved) throw missingMovements();
  const then = { ...warehouse, assets: itemsOfDay(warehouse, pastDayOf(period)) };
  const slang = slangBeside(then.assets, workspaceId);
  // Takes the wording with the names still in it, unlike most of the steps here.
  const place = shelfAsked(asking, warehouse.sections);
  // A phrase that starts with a hidden shelf means that shelf and has no items of its own. Any
  // other is sought among the items of that day and then checked against the place.
  const find = (said: string): Subject | null => {
    const { shelf: section, title = '' } = shelves.get(said.split(' ')[0]) ?? {};
    return section ? { title, section, items: [] } : meantThere(findSubject(said, then, slang), place, then.assets);
  };
  const said = stockQuestionSubject(message);
  // The order matters. Debts come first when the question is who owes, then the phrase itself,
  // then goods found elsewhere in the message. Deleted items are the last resort and are tried for
  // movements alone, since they have no balance to tell.
  const subject: Subject | null =
    (says(message, OWES) && debtsNamed(message, then.assets)) ||
    (said && find(said)) ||
    (said || moves.length > 0 ? goodsElsewhere(message, warehouse.assets) : null) ||
    // What is deleted by now has moved all the same.
    (moves.length > 0 ? goodsElsewhere(message, warehouse.deletedItems ?? []) : null);
  // Something was named but nothing fits. General words for goods and a bare unit are let through,
  // for they ask about everything.
  if (said && !subject && !says(said, russian`^(?:${ANY_GOODS}|${ANY_UNIT}$)`)) {
    // «счёт сбер» without its first word leaves «сбер». If something is left and it differs from
    // the phrase, an account was meant, and accounts are what the reply offers.
    const account = said.replace(ACCOUNT_WORD, '').trim();
    const isAccount = (account && account !== said) || says(said, CASH);
    const places = isAccount ? excludeDebtAccounts(warehouse.assets.filter(isMoneyAccount)) : warehouse.sections;
    return nameNotFoundReply((isAccount ? account : said).split(/\s/)[0], places);
  }

  // «сколько мы должны банку» is no balance of the «Сбербанк».
  if (said && subject && says(message, OWES) && !subject.items.some(isDebt))
    return nameNotFoundReply(said.split(/\s/)[0], warehouse.assets.filter(isDebt));

  // Movements are taken as recorded when a shelf is involved or none are asked for. Otherwise the
  // space is looked at as a whole.
  const ofShelf = moves.length === 0 || place || subject?.section;
  const all = ofShelf ? warehouse.events : ofWholeSpace(warehouse.events);
  const moved = withParties.length > 0 ? warehouse.events.filter(isWithAny(withParties, warehouse.events)) : all;
  // Ends on the day before the period: for 5 March it takes what happened up to 4 March.
  const isEarlier = periodTest({ from: '', to: period.from && addMoscowDays(period.from, -1) });
  const question = {
    ...{ message, moves, hasMoved, types: operationTypesAsked(message) },
    ...figuresOf(warehouse, then.assets, period, workspaceId, moved),
    earlier: needsMoved && period.from ? moved.filter((event) => isEarlier(event.created_at)) : [],
  };
  // What was read is summed up as the end of the period, the movements and the place. The place is
  // the argument, not the variable outside, so answers about money leave it out.
  const tell = (text: string, titles: string[], place?: ReportSection | null): StockAnswer => ({
    text: withDay(text, pastBalanceDay(period)),
    read: [period.to, moves, place?.id],
    titles,
  });
  const places = accountsAsked(message, excludeDebtAccounts(question.assets.filter(isMoneyAccount)));
  // Money goes its own way, either because the subject is nothing but money or because no subject
  // was found and accounts or the budget are spoken of.
  if (subject ? isOnlyMoney(subject) : places.length > 0 || says(message, ASKS_BUDGET)) {
    // «Сколько должны Семён и турклуб»
    const money = subject
      ? withOthers(subject, message, find).filter(isOnlyMoney)
      : places.map(({ said: title, accounts }) => ({ title, items: accounts }));
    const title = money.map((one) => one.title).join(', ');
    // Stays empty for the budget as a whole; the title is then empty, too, and the movements are
    // taken from all own accounts.
    const items = money.flatMap((one) => one.items);
    const ofMoney = { ...question, types: ofAccount(question.types) };
    const moved = () => answer(title ? narrowToItems(ofMoney, title, items) : onlyMoney(ofMoney));
    const asksMoved = moves.length > 0 || isOperationsReportRequest(message);
    const text = asksMoved ? moved() : budgetAnswer(places, question.assets, workspaceId, items);
    // «Сколько сдала Белова» is no question of what she owes.
    const [account = ''] = title.match(ACCOUNT_WORD) ?? [];
    // The word for the account is among the titles, so that it is not reported as unread.
    return tell(text, [account, ...items.map(({ name }) => name), ...places.map(({ said }) => said)]);
  }
  // Items said by their full name go before whatever else the subject fits: «Болт М8 60» leaves
  // «Болт М8 100» out.
  const inFull = itemsInFull(named.items, subject);
  // Items that share a name are named once.
  const names = [...new Set(inFull.map(({ name }) => name))].join(', ');
  const first =
    inFull.length > 0 ? { title: names, items: inFull } : subject && closest(subject, withoutPeriod(named.rest));
  // First the subject, then the place: the title of the item is already set by then, and the shelf
  // doesn't replace it.
  const at = (subjects: readonly Subject[]) =>
    subjects.map((one) => narrowTo(question, one)).map((one) => (place ? narrowToPlace(one, place) : one));
  // With movements but no subject the list stays empty, and the question is about everything that
  // moved.
  const asked = first ? withOthers(first, message, find) : moves.length > 0 ? [] : balancesAsked(message, find);
  const titles = asked.flatMap(({ title, items }) => [title, items.length === 1 ? items[0].name : '']);
  // Several subjects are answered one after another: «Дрель: 3 шт. Перчатки: 6 пар.»
  if (first) return tell(at(asked).map(answer).join(' '), titles, place);
  if (asked.length === 0) {
    // A question about moving goods leaves out the movements of money. Any other leaves out just
    // those of debts, so «что ушло сегодня» still tells of the «Касса».
    const isOther = says(message, russian`${MOVES_GOODS}`) ? isMoneyAccount : isDebt;
    const ours = withMovements(question, (event) => !isOther(question.index.itemOf(event)));
    return tell(answer(place ? narrowToPlace(ours, place) : ours), [], place);
  }
  // An item that fits two of the subjects is listed once.
  const listed = new Set(at(asked).flatMap(({ assets }) => assets));
  return tell(stockListText([...listed], warehouse.sections), titles, place);
}

/** «Сколько масла в кладовой» asks for the olive oil that stands there, and not for the «Масло» of the kitchen. */
function meantThere(subject: Subject | null, place: ReportSection | null, assets: readonly ReportAsset[]) {
  // The subject stays as it is when no place was named or when one of its items stands there.
  if (!subject || !place || subject.items.some(({ section_id }) => section_id === place.id)) return subject;
  // If the shelf has nothing of that name either, the subject is kept. Narrowing then leaves it
  // empty, and the answer becomes «дрелей» сейчас нет на полке «Метизы».
  const items = findOnShelf(assets, subject.title, place);
  return items.length > 0 ? { ...subject, items } : subject;
}

/**
 * The dates are compared as text, which works as long as both are written year first with a fixed
 * width. Today and later give undefined, and the balances are then left as they are.
 */
const pastDayOf = ({ to }: ReportPeriod): string | undefined => (to < toMoscowDate() ? to : undefined);

function figuresOf(
  warehouse: ReportWarehouse,
  then: ReportAsset[],
  period: ReportPeriod,
  workspaceId: string,
  moved: readonly ReportEvent[],
) {
  // Past balances are worked out from all events of the warehouse, not from those in moved, which
  // may be limited to some people. Undoing a part of the movements would give a wrong stock.
  const { sections, events } = warehouse;
  const index = new AssetIndex(assetsInBookCurrency(itemsEverHad(warehouse), workspaceId), sections);
  // Archived items are left out of both balances. The index is built without this test, so that
  // movements can still find their item.
  const isListed = (asset: ReportAsset) => !asset.is_archived;
  const isInPeriod = periodTest(period);
  return {
    shelf: null,
    place: null,
    period: formatPeriodLabel(period),
    isNow: !pastBalanceDay(period),
    assets: assetsInBookCurrency(stockAsOf(then.filter(isListed), events, pastDayOf(period)), workspaceId),
    current: assetsInBookCurrency(warehouse.assets.filter(isListed), workspaceId),
    sections,
    index,
    events: eventsInBookCurrency(
      moved.filter(({ created_at }) => isInPeriod(created_at)),
      index,
      workspaceId,
    ),
  };
}

/** A balance of another day names that day, unless its period has been named. */
const withDay = (text: string, day: string): string =>
  day && !text.includes(day) ? `На конец дня ${day}:\n${text}` : text;

/**
 * Own accounts without debts. Movements are judged by the item the index finds for them.
 */
function onlyMoney(question: StockQuestion): StockQuestion {
  const isMoney = (item?: Pick<ReportAsset, 'kind'>) => isMoneyAccount(item) && !isDebt(item);
  const { assets, index } = question;
  return withMovements({ ...question, assets: assets.filter(isMoney) }, (event) => isMoney(index.itemOf(event)));
}

/**
 * A shelf that is itself the subject keeps the word it was asked by, «По метизам», and is no
 * longer a place to look in.
 */
const narrowTo = (question: StockQuestion, { title, section, items }: Subject): StockQuestion =>
  section ? { ...narrowToPlace(question, section), shelf: title, place: null } : narrowToItems(question, title, items);

/**
 * Both lists go through the same test. Otherwise the note on the last time could tell of another
 * item.
 */
const withMovements = (question: StockQuestion, isMeant: (event: ReportEvent) => boolean): StockQuestion => ({
  ...question,
  events: question.events.filter(isMeant),
  earlier: question.earlier.filter(isMeant),
});

/**
 * An event that still has its item is matched by id alone, even if the name is the same. The name
 * decides when there is no asset_id.
 */
function narrowToItems(question: StockQuestion, title: string, items: readonly { id: string; name: string }[]) {
  const ids = new Set(items.map(({ id }) => id));
  const names = new Set(items.map(({ name }) => nameKey(name)));
  return withMovements(
    { ...question, shelf: title, assets: question.assets.filter(({ id }) => ids.has(id)) },
    // Another item may have had this name before. One that is deleted may have been entered anew.
    ({ asset_id, deleted_item, asset_name }) =>
      ids.has(asset_id ?? deleted_item?.id ?? '') || (!asset_id && names.has(nameKey(asset_name))),
  );
}

/**
 * Also narrows the balances of now, which narrowToItems leaves alone. Items are matched by the id
 * of the section, movements by its name.
 */
function narrowToPlace(question: StockQuestion, place: ReportSection): StockQuestion {
  const isThere = ({ section_id }: ReportAsset) => section_id === place.id;
  const { shelf, assets, current, index } = question;
  return withMovements(
    {
      ...question,
      place,
      shelf: shelf ?? place.name,
      assets: assets.filter(isThere),
      current: current.filter(isThere),
    },
    (event) => index.sectionNameOf(event) === place.name,
  );
}

/** The first case that applies answers. */
function answer(question: StockQuestion): string {
  const { message, moves, types, hasMoved, shelf, period, isNow, assets, current, sections } = question;
  const came = moves.includes('received');
  // True if anything besides «received» is asked for: for received alone 1 > 1 fails, for received
  // and issued 2 > 1 holds. Each kind has to occur once for this to work.
  const out = moves.length > Number(came);
  const counts = Boolean(shelf) && /сколько/i.test(message);
  const howMuch = counts && moves.length === 0;
  // Without the movements on the device the balance is the one thing that can be told.
  const remaining = howMuch || !hasMoved || /остал/i.test(message);
  const lead = shelf ? `По ${shelf} ${period}` : capitalize(period);

  const isAsked = moves.length === 0 ? () => true : isOfTypes(types);
  const events = question.events.filter(isAsked);
  // The last time is looked up only if the period has nothing to show, and among the same types.
  const ago = lastTimeText(events.length > 0 ? [] : question.earlier.filter(isAsked));
  // Something did move, but not in the way asked about. That is told apart from a period in which
  // nothing happened.
  if (events.length === 0 && question.events.length > 0 && !remaining) {
    return `${lead} ${came && !out ? 'ничего не приходило' : 'таких операций не было'}.${ago}`;
  }
  if (!counts && isOperationsReportRequest(message)) return buildDailyOperationsReport(period, events, current) + ago;
  const isOfSeveral = !shelf || assets.length > 1;
  // «покажи остатки материалов»: sums of kilograms would tell nobody what there is.
  const asksForList = remaining || isStockListRequest(message) || (isOfSeveral && /остатк/i.test(message));
  // A list answers a request for balances in general. «Сколько» with a subject gets a figure
  // further down instead, and a question about movements doesn't come here.
  if (!howMuch && !out && !came && asksForList) {
    const list = stockListText(assets, sections);
    if (!shelf) return list;
    return list === EMPTY_STOCK ? `На полке «${shelf}»${isNow ? ' сейчас' : ''} пусто.` : `По ${shelf}:\n${list}`;
  }
  const departed = movedTotals({ ...question, events }, -1);
  const arrived = movedTotals({ ...question, events }, 1);
  // «Остаток и расход сена за неделю»
  const asksBoth = moves.length > 0 && says(message, ASKS_BALANCE);
  // One direction was asked for, so the other isn't mentioned. If the balance was wanted as well,
  // the summary at the end answers.
  if (out && !came && !asksBoth)
    return departed ? sentence(`${lead}: ${departed}`) : `${lead} ничего не уходило.${ago}`;
  if (came && !out && !asksBoth)
    return arrived ? sentence(`${lead} пришло: ${arrived}`) : `${lead} ничего не приходило.${ago}`;
  if (remaining && !asksBoth) return remainingAnswer(question);

  // Reached by a report on a subject, by a question about both directions, or by one about
  // movements and balance together.
  const left = formatStockTotals(remainingAssets(question));
  // «Остаток и расход» gives what went and what is left; the part on arrivals is false and gets
  // filtered out. Without a balance asked beside the movements, both directions are told, even if
  // one is nothing.
  const parts = [
    (came || !asksBoth) && (arrived ? `пришло ${arrived}` : 'ничего не приходило'),
    (out || !asksBoth) && (departed ? `ушло ${departed}` : 'ничего не уходило'),
    left ? `осталось ${left}` : 'остатков нет',
  ];
  return sentence(`${lead}: ${parts.filter(Boolean).join(', ')}`);
}

/** «Сколько ушло» asks for whatever has left, and what lies on another shelf now has not. */
function isCounted({ event_type, half_of }: ReportEvent, moves: readonly StockMoveType[]): boolean {
  // Both kinds together mean «ушло». A relocation then doesn't count, while a question about
  // transfers alone still counts it.
  const asksWhatLeft = moves.includes('issued') && moves.includes('written_off');
  return !asksWhatLeft || event_type !== 'transferred' || half_of !== 'relocation';
}

/** What came (1) or went (-1), per unit; empty for nothing. Between all accounts, a transfer brings and takes nothing. */
function movedTotals({ moves, shelf, events, index }: StockQuestion, direction: 1 | -1): string {
  // With a named account its transfers do count, since for that one account money really came or
  // went.
  const moved = events
    .filter((event) => shelf || !isTransferEvent(event))
    .filter((event) => isCounted(event, moves))
    .filter((event) => reportSignedQuantity(event.event_type, event.quantity_change) * direction > 0);
  // Movements are added by name, and the unit is that of the first in the group. Quantities go in
  // without their sign, because the direction has already been chosen.
  const items = Array.from(
    groupBy(moved, (event) => index.nameOf(event)),
    ([name, all]) => ({
      name,
      unit: index.unitOf(all[0]),
      quantity: all.reduce((sum, event) => sum + absQuantity(event.quantity_change), 0),
    }),
  );
  return formatStockTotals(items);
}

/** What is owed is not added to what is owned. */
function remainingAssets({ message, shelf, assets }: StockQuestion): ReportAsset[] {
  const countsMoney = says(message, ASKS_MONEY) || says(shelf, ASKS_MONEY);
  // Goods count in any case. Accounts count when money is spoken of, and debts only if a subject
  // was named as well.
  const counts = (asset: ReportAsset) => !isMoneyAccount(asset) || (countsMoney && (shelf || !isDebt(asset)));
  // Zero and anything that is no number are dropped; a negative balance stays.
  return assets.filter((asset) => Number(asset.quantity) && counts(asset));
}

function remainingAnswer(question: StockQuestion): string {
  const { shelf, place, isNow } = question;
  const left = remainingAssets(question);
  if (left.length === 0) {
    return shelf
      ? `«${shelf}»${isNow ? ' сейчас' : ''} нет на ${place ? `полке «${place.name}»` : 'складе'}.`
      : EMPTY_STOCK;
  }
  // A single item is told by its own name, not by the word that was asked: «саморезов» gives
  // «Саморезы: 40 шт.»
  if (left.length === 1) {
    return sentence(`${left[0].name}: ${quantityOf(left[0])}`);
  }
  // Several are summed per unit under the word that was asked: lamps of 5 and 7 give «По ламп
  // осталось: 12 шт.»
  return sentence(`${shelf ? `По ${shelf} осталось` : 'Осталось'}: ${formatStockTotals(left)}`);
}

/** «4 упак.» ends a sentence by itself. */
const sentence = (text: string): string => (text.endsWith('.') ? text : `${text}.`);
