import { listenExactly, listenTo, saysExactly } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { saidDirections } from '../../../src/assistant/engine/actions/meant/spokenMovement.ts';
import { saysTheyDid } from '../../../src/assistant/engine/actions/meant/stillToCome.ts';
import { saysWhen } from '../../../src/assistant/engine/actions/meant/withoutUnsaid.ts';
import { QUERY_DOMAINS } from '../../../src/assistant/engine/actions/runQuery.ts';
import { codeOf, saysCode } from '../../../src/assistant/engine/orchestrator/codeWords.ts';
import type { ActionPayload } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import { findAssets } from '../../../src/core/warehouse/findAssets.ts';
import type { Asset } from '../../../src/core/warehouse/warehouseTypes.ts';
import { parseReportPeriod } from '../../../src/reports/period/parsePeriod.ts';
import { isStockQuestion } from '../../../src/reports/requests/stockRequests.ts';
import type { SpokenRecords } from './recordIds.ts';
import { searchFor, searchForNames, tellingWords, textsSaying } from './searchWords.ts';

/** What a question about goods or money names. */
interface Subject {
  words: string;
  items: Asset[];
  /** All that was said names them. */
  isWhole: boolean;
}

const COST = russian`\<(?:(?:по|ис|рас)?трат(?!ить)|стоил|обош)`;
/** «Сколько ещё платить?» asks of what is left. */
const PAID = russian`\<(?:(?:(?:за|о|вы)плат|погас)(?!ить)|плати(?:л|т(?!ь)))`;
const speaksOfPayment = (text: string): boolean => says(text, COST) || says(text, PAID);
const MONEY = russian`\<ден(?:ег|ьг)`;
const OWES = russian`\<(?:долж(?:ен|н)|долг(?!о\>))`;
const IS_LEFT = russian`\<оста(?:л|ет|т)`;

/** What there is stands in the cards, what has moved in the journal, and what was paid for in its notes. */
export function stockAsAsked(query: ActionPayload, records: SpokenRecords): ActionPayload {
  const { said, assets } = records;
  const { asset_id, asset_name, search, ...asked } = query;
  const item = assets.find(({ id }) => id === asset_id);
  if (asset_id && !item) return query;
  const spentFrom = spentOn(query, records);
  if (spentFrom) return spentFrom;
  const words = item ? wordsFor(item, said) : String(asset_name ?? search ?? '');
  const subject = item ? { words, items: [item], isWhole: true } : subjectOf(words, assets);
  const isNamed = subject.items.length > 0;
  // «Сколько денег?» asked of the money, and «сколько мы всего должны?» of whatever is called «Долг»
  const isAllMoney = !words && !asked.domain && asked.entity === 'assets' && says(said, MONEY);
  const kind = isAllMoney ? 'money' : item ? undefined : codeOf(words, Object.values(QUERY_DOMAINS));
  const domain = isNamed && !(kind === 'debt' && asked.entity === 'assets') ? undefined : kind;
  if (domain) asked.domain = domain;
  if (!words || domain) return asked.entity === 'assets' ? partsOfSum(asked, records) : inSaidJournal(asked, records);

  if (isNamed && !asksOfMoves(asked, said)) return whatIsThere(asked, subject, records);
  return (
    paidFor(asked, subject, records) ??
    (isNamed ? moved(asked, subject, records) : whatIsThere(asked, subject, records))
  );
}

/** «Сколько с карты ушло на материалы?» names the account, and what its notes speak of. */
function spentOn({ asset_id, asset_name, ...asked }: ActionPayload, records: SpokenRecords): ActionPayload | null {
  const words = String(asked.search ?? '');
  const account = records.assets.find(
    ({ id, name, kind }) => kind === 'account' && [id, name].includes(String(asset_id || asset_name)),
  );
  const isOther = account && listenTo(words)(account.name).length === 0 && tellingWords(words).length > 0;
  if (!isOther || codeOf(words, Object.values(QUERY_DOMAINS)) || !asksOfMoves(asked, records.said)) return null;
  const subject = { words, items: [], isWhole: false };
  return paidFor({ ...asked, domain: null, asset_id: account.id }, subject, records);
}

/** «Вода 19 л» is «на воду» to whoever asks, and to who notes what was paid. */
const wordsFor = ({ name }: Asset, said: string): string =>
  said
    .split(' ')
    .filter((word) => listenTo(word)(name).length > 0)
    .join(' ') || name;

/** «Сколько ушло?» or «сколько осталось?»; where the words say neither or both, what the model has asked of. */
function asksOfMoves({ entity, domain }: ActionPayload, said: string): boolean {
  const isMoved = saidDirections(said).length > 0 || speaksOfPayment(said);
  const isThere = says(said, IS_LEFT) || says(said, OWES);
  if (isMoved !== isThere) return isMoved;
  // «Сколько медалей?», but «сколько солярки сожгли за неделю?»
  const isPlain =
    isStockQuestion(said) && !saysTheyDid(said) && !speaksOfTime(said) && !saysCode(said, 'inventory_events');
  return entity === 'inventory_events' && (isMoved || !(isPlain || domain === 'debt'));
}

const NO_PERIOD = { from: '', to: '' };
const speaksOfTime = (text: string): boolean =>
  parseReportPeriod(text, new Date(), NO_PERIOD).from !== '' || saysWhen(text);

function subjectOf(words: string, assets: readonly Asset[]): Subject {
  const exact = findAssets(assets, words);
  if (exact.length > 0) return { words, items: exact, isWhole: true };
  const { texts, isWhole } = textsSaying(words, assets.map(nameOf));
  return { words, items: assets.filter(({ name }) => texts.includes(name)), isWhole };
}

const nameOf = ({ name }: { name: string }): string => name;
const domainOf = (query: ActionPayload, { items }: Subject): unknown =>
  items.some(({ kind }) => QUERY_DOMAINS[kind] === query.domain) ? query.domain : null;

/** «Сколько отдали за ремонт пылесоса?»: the money went from an account, and only its note speaks of the thing. */
function paidFor(query: ActionPayload, subject: Subject, records: SpokenRecords): ActionPayload | null {
  const { words, items, isWhole } = subject;
  const { said, assets, events } = records;
  const movesOf = (rows: readonly Asset[]) => events.filter(({ asset_id }) => rows.some(({ id }) => id === asset_id));
  const notes = [
    ...movesOf(assets.filter(({ kind }) => kind !== 'goods')).map(({ note }) => note ?? ''),
    // «Что брал Игорь?»
    ...events.map(({ target_location }) => target_location ?? ''),
  ];
  const noted = textsSaying(words, notes);
  const isSpent = speaksOfPayment(said);
  const isPaid =
    items.length > 0 && isWhole
      ? noted.isWhole && (isSpent || movesOf(items).length === 0)
      : noted.texts.length > 0 || isSpent || (items.length === 0 && query.entity === 'inventory_events');
  if (!isPaid) return null;
  const domain = query.domain === 'money' ? 'money' : null;
  const paid = inSaidJournal({ ...query, domain, search: searchFor(words, noted.texts, notes) }, records);
  // What was named in part may be something else: the notes tell.
  return noted.texts.length > 0 && !noted.isWhole ? { ...paid, operation: 'list' } : paid;
}

function moved(query: ActionPayload, subject: Subject, records: SpokenRecords): ActionPayload {
  const { words, items } = subject;
  const named =
    items.length === 1
      ? { asset_id: items[0].id }
      : { search: searchForNames(words, items.map(nameOf), records.assets.map(nameOf)) };
  return inSaidJournal({ ...query, domain: domainOf(query, subject), ...named }, records);
}

/** One sum says nothing of the shelf that was named, nor what it has added up. */
function whatIsThere(query: ActionPayload, subject: Subject, { said, assets, sections }: SpokenRecords): ActionPayload {
  const { words, items, isWhole } = subject;
  const heard = listenExactly(said);
  // Nobody can be heard to say «А».
  const isOfShelf = sections.some(({ name }) => heard(name).length > 0 && saysExactly(said, name));
  // «Что на витрине?»: a list says of each where it is. Accounts and debts are few: «какой баланс?»
  const isMoney = query.domain === 'money' || query.domain === 'debt';
  const isNoName = items.length === 0 && (isMoney || sections.some(({ name }) => saysExactly(words, name)));
  return {
    entity: 'assets',
    operation: query.operation === 'sum' && isWhole && !isOfShelf ? 'sum' : 'list',
    domain: isNoName ? (query.domain ?? null) : domainOf(query, subject),
    search: isNoName ? null : searchForNames(words, items.map(nameOf), assets.map(nameOf)),
  };
}

const TOGETHER = russian`\<(?:вместе\>|все(?:го|х|м)?\>|общ|итого)`;

/** «Сколько денег в кассе?» asked of all money: one sum would hide the account that was named. */
function partsOfSum(given: ActionPayload, { said, assets }: SpokenRecords): ActionPayload {
  // What there is has neither a kind of movement nor a time.
  const { event_type: _, event_types: __, from: ___, to: ____, ...asked } = given;
  // «Сколько мы должны?» asked of the accounts
  const query = asked.domain === 'money' && says(said, OWES) ? { ...asked, domain: 'debt' } : asked;
  const accounts = assets.filter(({ kind }) => kind !== 'goods' && QUERY_DOMAINS[kind] === query.domain);
  // «Наличкой» names the «Наличные».
  const heard = listenTo(said);
  const named = accounts.filter(({ name }) => heard(name).length > 0);
  const isPart = named.length > 0 && named.length < accounts.length && !says(said, TOGETHER);
  return isPart ? { ...query, operation: 'list' } : query;
}

const SPENT = ['issued', 'consumed'];

/** Movements of the kinds and of the time that somebody has spoken of. */
function inSaidJournal(query: ActionPayload, records: SpokenRecords): ActionPayload {
  const { event_type, event_types, from, to, ...others } = query;
  const own = `${records.earlier} ${records.said}`;
  const types = typesSaid([event_types ?? event_type ?? []].flat().map(String), own);
  const isTimed = speaksOfTime(own);
  return {
    ...others,
    entity: 'inventory_events',
    operation: query.entity === 'assets' ? 'sum' : query.operation,
    ...(types.length > 0 && { event_types: types }),
    ...(isTimed && from ? { from } : {}),
    ...(isTimed && to ? { to } : {}),
  };
}

/** «Во сколько обошёлся ремонт?» asked of what has come, and «что было по кассе?» of that alone */
function typesSaid(given: readonly string[], own: string): readonly string[] {
  const directions: readonly string[] = saidDirections(own);
  const isNamed = given.some((type) => directions.includes(type) || saysCode(own, type));
  if (given.length === 0 || !(isNamed || directions.length > 0 || speaksOfPayment(own))) return [];
  if (!isNamed && (says(own, COST) || directions.includes('issued'))) return SPENT;
  // What was spent is booked as either.
  return given.some((type) => SPENT.includes(type)) ? [...new Set([...given, ...SPENT])] : given;
}
