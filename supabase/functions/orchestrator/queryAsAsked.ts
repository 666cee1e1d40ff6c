import { listenExactly, listenTo, saysExactly } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { peopleNamed, speaksOfSelf } from '../../../src/assistant/engine/actions/meant/peopleNamed.ts';
import { saidDirections, spokenDirection } from '../../../src/assistant/engine/actions/meant/spokenMovement.ts';
import { saysTheyDid } from '../../../src/assistant/engine/actions/meant/stillToCome.ts';
import { saysWhen } from '../../../src/assistant/engine/actions/meant/withoutUnsaid.ts';
import { QUERY_DOMAINS } from '../../../src/assistant/engine/actions/runQuery.ts';
import { codeOf, saysCode } from '../../../src/assistant/engine/orchestrator/codeWords.ts';
import type { ActionPayload } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { DAY_PHRASE } from '../../../src/assistant/engine/parser/russianDay.ts';
import { isNameOf } from '../../../src/core/tasks/assignees/assigneeMatching.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import { findAssets } from '../../../src/core/warehouse/findAssets.ts';
import type { Asset } from '../../../src/core/warehouse/warehouseTypes.ts';
import { parseReportPeriod } from '../../../src/reports/period/parsePeriod.ts';
import { isStockQuestion } from '../../../src/reports/requests/stockRequests.ts';
import type { SpokenRecords } from './recordIds.ts';
import { searchFor, searchForNames, textsSaying } from './searchWords.ts';

/**
 * The same question as the user has asked it: narrowed only by what was said, and about the records that the words
 * name. A filter that nobody spoke of, or a word that no record has, would make «нет» out of what is there.
 */
export function queryAsAsked(query: ActionPayload, records: SpokenRecords): ActionPayload {
  switch (query.entity) {
    case 'tasks':
      return withSearch(overdue(ofSaidPerson(inSaidState(query, records), records), records), records.tasks, records);
    case 'documents':
      return withSearch({ ...query, status: null }, records.documents, records);
    case 'assets':
    case 'inventory_events':
      return aboutStock(withoutTaskFilters(query), records);
    default:
      return { ...query, status: null };
  }
}

/** Only a task has a state, a deadline and somebody who does it. */
const withoutTaskFilters = ({ assignee_id: _, assignee_name, search, ...query }: ActionPayload): ActionPayload => ({
  ...query,
  search: search ?? (query.asset_name || query.asset_id ? undefined : assignee_name),
  status: null,
  date_field: null,
});

const ownWords = ({ earlier, said }: SpokenRecords): string => `${earlier} ${said}`;

/** Whoever fills every field calls a task "todo", or "todo, in_progress", that is only not done yet. */
const inSaidState = (query: ActionPayload, records: SpokenRecords): ActionPayload =>
  query.status && query.status !== 'done' && !saysCode(ownWords(records), String(query.status))
    ? { ...query, status: null, exclude_statuses: ['done'] }
    : query;

const OVERDUE = russian`\<просроч`;
/** What was due before today is neither a status nor a title. */
function overdue(query: ActionPayload, { said }: SpokenRecords): ActionPayload {
  if (!says(said, OVERDUE)) return query;
  const late = { status: null, exclude_statuses: ['done'], date_field: 'due_date', from: null, to: 'сегодня' };
  return { ...query, ...(says(query.search, OVERDUE) && { search: null }), ...(!query.to && late) };
}

/** «Что просрочено?» asks of everybody's tasks, and «кукушка Олега» searched for as «Олег» of his. */
function ofSaidPerson(query: ActionPayload, records: SpokenRecords): ActionPayload {
  const { people, speakerId, tasks } = records;
  const { assignee_id, assignee_name, search } = query;
  const own = ownWords(records);
  const speaker = people.find(({ id }) => id === speakerId)?.full_name ?? '';
  const isSpeaker = assignee_id === speakerId || (assignee_name && isNameOf(String(assignee_name), speaker));
  if (isSpeaker && !speaksOfSelf(own) && peopleNamed(own, [speaker]).length === 0)
    return { ...query, assignee_id: null, assignee_name: null };
  const meant = people.filter(({ full_name }) => search && isNameOf(String(search), full_name));
  const heard = listenTo(String(search ?? ''));
  const isTitle = tasks.some(({ title }) => heard(title).length > 0);
  if (meant.length !== 1 || isTitle) return query;
  return { ...query, search: null, ...(!assignee_id && !assignee_name && { assignee_id: meant[0].id }) };
}

/** What a question about goods or money names. */
interface Subject {
  words: string;
  items: Asset[];
  /** All that was said names them. */
  isWhole: boolean;
}

const SPENT_MONEY = russian`\<(?:(?:по|ис|рас)?трат|(?:за|о|вы)плат|плати(?:л|т)|погас|стоил|обош)`;
const ASKS_WHAT_IS_THERE = russian`\<(?:долж(?:ен|н)|долг(?!о\>)|оста(?:л|ет|т))`;

/** What there is stands in the cards, what has moved in the journal, and what was paid for in its notes. */
function aboutStock(query: ActionPayload, records: SpokenRecords): ActionPayload {
  const { said, assets } = records;
  const { asset_id, asset_name, search, ...asked } = query;
  const item = assets.find(({ id }) => id === asset_id);
  if (asset_id && !item) return query;
  const words = item ? wordsFor(item, said) : String(asset_name ?? search ?? '');
  const subject = item ? { words, items: [item], isWhole: true } : subjectOf(words, assets);
  const isNamed = subject.items.length > 0;
  // «Сколько денег?» asked of the money, and «сколько мы всего должны?» of whatever is called «Долг»
  const kind = item ? undefined : codeOf(words, Object.values(QUERY_DOMAINS));
  const domain = isNamed && !(kind === 'debt' && asked.entity === 'assets') ? undefined : kind;
  if (domain) asked.domain = domain;
  if (!words || domain) return asked.entity === 'assets' ? partsOfSum(asked, records) : inSaidJournal(asked, records);

  const asksOfMoves = asked.entity === 'assets' ? spokenDirection(said) !== null : !asksWhatIsThere(said);
  if (isNamed && !asksOfMoves && !says(said, SPENT_MONEY)) return whatIsThere(asked, subject, records);
  return (
    paidFor(asked, subject, records) ??
    (isNamed ? moved(asked, subject, records) : whatIsThere(asked, subject, records))
  );
}

/** «Вода 19 л» is «на воду» to whoever asks, and to who notes what was paid. */
const wordsFor = ({ name }: Asset, said: string): string =>
  said
    .split(' ')
    .filter((word) => listenTo(word)(name).length > 0)
    .join(' ') || name;

/** «Сколько медалей?»; «сколько солярки сожгли за неделю?» asks of movements, whatever the verb. */
const asksWhatIsThere = (said: string): boolean =>
  saidDirections(said).length === 0 &&
  (says(said, ASKS_WHAT_IS_THERE) ||
    (isStockQuestion(said) && !saysTheyDid(said) && !speaksOfTime(said) && !saysCode(said, 'inventory_events')));

const NO_PERIOD = { from: '', to: '' };
const speaksOfTime = (text: string): boolean =>
  parseReportPeriod(text, new Date(), NO_PERIOD).from !== '' || saysWhen(text);

function subjectOf(words: string, assets: readonly Asset[]): Subject {
  const exact = findAssets(assets, words);
  const { texts, isWhole } = textsSaying(words, (exact.length > 0 ? exact : assets).map(nameOf));
  const items = exact.length > 0 ? exact : assets.filter(({ name }) => texts.includes(name));
  return { words, items, isWhole: exact.length > 0 || isWhole };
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
  const isSpent = says(said, SPENT_MONEY);
  const isMoney = query.domain === 'money' && !domainOf(query, subject);
  const isPaid =
    items.length > 0 && isWhole
      ? noted.isWhole && (isSpent || isMoney || movesOf(items).length === 0)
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
  return {
    entity: 'assets',
    operation: query.operation === 'sum' && isWhole && !isOfShelf ? 'sum' : 'list',
    domain: domainOf(query, subject),
    search: searchForNames(words, items.map(nameOf), assets.map(nameOf)),
  };
}

const OWES = russian`\<долж(?:ен|на|ны)\>`;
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
  const own = ownWords(records);
  const types = [event_types ?? event_type ?? []].flat().map(String);
  const isSaid = saidDirections(own).length > 0 || says(own, SPENT_MONEY) || types.some((type) => saysCode(own, type));
  // What was spent is booked as either.
  const all = types.some((type) => SPENT.includes(type)) ? [...new Set([...types, ...SPENT])] : types;
  const isTimed = speaksOfTime(own);
  return {
    ...others,
    entity: 'inventory_events',
    operation: query.entity === 'assets' ? 'sum' : query.operation,
    ...(isSaid && all.length > 0 && { event_types: all }),
    ...(isTimed && from ? { from } : {}),
    ...(isTimed && to ? { to } : {}),
  };
}

/** «На этой неделе» stands in no title. */
const ONLY_WHEN = russian`^(?:${DAY_PHRASE}|(?:[а-яё]{1,2} )?(?:эт|след|прошл|ближ)[а-яё]{1,9} (?:недел|месяц)[а-яё]?)$`;

/** «Что у нас горит?», «какие задачи висят?» */
const STATE = russian`\<(?:что|че|чего|дела|задачи?) (?:[а-яё]{1,7} ){0,3}?(?<state>[а-яё]{2,20}(?:[аеиоуыюя]т|[аеёя]н[аоы]|[иыуея]т[аоы]|л[аио])(?:с[яь])?)\>`;

/** Titles are searched by what they share with the words, but not by the verb of the question. */
function withSearch(
  query: ActionPayload,
  rows: readonly { title: string }[],
  { said }: Pick<SpokenRecords, 'said'>,
): ActionPayload {
  const words = String(query.search ?? '');
  const titles = rows.map(({ title }) => title);
  const heard = listenExactly(words);
  const isState =
    listenTo(said.match(STATE)?.groups?.state ?? '')(words).length > 0 && !titles.some((one) => heard(one).length > 0);
  if (isState || says(words, ONLY_WHEN)) return { ...query, search: null };
  return words ? { ...query, search: searchForNames(words, textsSaying(words, titles).texts, titles) } : query;
}
