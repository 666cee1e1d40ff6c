import { listenExactly, listenTo } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { peopleNamed, speaksOfSelf } from '../../../src/assistant/engine/actions/meant/peopleNamed.ts';
import { saysCode } from '../../../src/assistant/engine/orchestrator/codeWords.ts';
import type { ActionPayload } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { DAY_PHRASE } from '../../../src/assistant/engine/parser/russianDay.ts';
import { isNameOf } from '../../../src/core/tasks/assignees/assigneeMatching.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import type { SpokenRecords } from './recordIds.ts';
import { allNames, searchForNames, tellingWords, textsSaying } from './searchWords.ts';
import { stockAsAsked } from './stockAsAsked.ts';

/**
 * The same question as the user has asked it: narrowed only by what was said, and about the records that the words
 * name. A filter that nobody spoke of, or a word that no record has, would make «нет» out of what is there.
 */
export function queryAsAsked(asked: ActionPayload, records: SpokenRecords): ActionPayload {
  const query = withoutOtherWords({ ...asked, entity: entityNamed(asked, records) }, records);
  switch (query.entity) {
    case 'tasks':
      return withSearch(onSaidDay(ofSaidPerson(inSaidState(query, records), records), records), records.tasks);
    case 'documents':
      return withSearch(withoutTaskFilters(query), records.documents);
    case 'assets':
    case 'inventory_events':
      return stockAsAsked(withoutTaskFilters(query), records);
    default:
      return { ...query, status: null };
  }
}

/** «Что с разрешением на веранду?» asked of the documents, while only a task speaks of it. */
function entityNamed(query: ActionPayload, { said, tasks, documents }: SpokenRecords): unknown {
  const { entity, search, assignee_id, assignee_name } = query;
  const titles = { tasks, documents };
  const other = entity === 'documents' ? 'tasks' : entity === 'tasks' ? 'documents' : null;
  // Nobody does a document.
  if (!search || !other || assignee_id || assignee_name || saysCode(said, String(entity))) return entity;
  const wordsIn = (kind: keyof typeof titles, text: string) =>
    Math.max(0, ...titles[kind].map(({ title }) => listenExactly(text)(title).length));
  const own = other === 'tasks' ? 'documents' : 'tasks';
  return wordsIn(other, String(search)) > wordsIn(own, `${said} ${search}`) ? other : entity;
}

/** Only a task has a state, a deadline and somebody who does it. */
const withoutTaskFilters = ({ assignee_id: _, assignee_name, search, ...query }: ActionPayload): ActionPayload => ({
  ...query,
  search: search ?? (!(query.asset_name || query.asset_id) && assignee_name ? assignee_name : null),
  status: null,
  exclude_statuses: null,
  date_field: null,
});

const ownWords = ({ earlier, said }: SpokenRecords): string => `${earlier} ${said}`;

/** Whoever fills every field calls a task "todo", or "todo, in_progress", that is only not done yet. */
const inSaidState = (query: ActionPayload, records: SpokenRecords): ActionPayload =>
  query.status && query.status !== 'done' && !saysCode(ownWords(records), String(query.status))
    ? { ...query, status: null, exclude_statuses: ['done'] }
    : query;

const OVERDUE = russian`\<просроч`;
const WAS_MADE = russian`\<(?:созда|завел|поставил|добавил|записал|появил|нов[а-яё]{2}\>|за (?:эт|прошл|последн|недел|месяц|год|день|сутки|\d))`;

/** Tasks are asked for by their deadline, unless somebody speaks of what was made or done then. */
function onSaidDay(query: ActionPayload, { said }: SpokenRecords): ActionPayload {
  // What was due before today is neither a status nor a title.
  if (says(said, OVERDUE)) {
    const search = says(query.search, OVERDUE) ? null : query.search;
    const late = { status: null, exclude_statuses: ['done'], date_field: 'due_date', from: null, to: 'сегодня' };
    return { ...query, search, ...late };
  }
  if (query.date_field && query.date_field !== 'created_at') return query;
  if (query.status === 'done') return { ...query, date_field: 'updated_at' };
  return says(said, WAS_MADE) ? query : { ...query, date_field: 'due_date' };
}

/** «Что просрочено?» asks of everybody's tasks, and «кукушка Олега» searched for as «Олег» of his. */
function ofSaidPerson(query: ActionPayload, records: SpokenRecords): ActionPayload {
  const { people, speakerId, tasks } = records;
  const { assignee_id, assignee_name } = query;
  const own = ownWords(records);
  const speaker = people.find(({ id }) => id === speakerId)?.full_name ?? '';
  const isSpeaker = assignee_id === speakerId || (assignee_name && isNameOf(String(assignee_name), speaker));
  if (isSpeaker && !speaksOfSelf(own) && peopleNamed(own, [speaker]).length === 0)
    return { ...query, assignee_id: null, assignee_name: null };
  // «Задачи Юли»
  const search = tellingWords(String(query.search ?? '')).join(' ');
  const meant = people.filter(({ full_name }) => search && isNameOf(search, full_name));
  const heard = listenTo(search);
  const isTitle = tasks.some(({ title }) => heard(title).length > 0);
  if (meant.length !== 1 || isTitle) return query;
  return { ...query, search: null, ...(!assignee_id && !assignee_name && { assignee_id: meant[0].id }) };
}

/** «На этой неделе» stands in no title. */
const ONLY_WHEN = russian`^(?:${DAY_PHRASE}|(?:[а-яё]{1,2} )?(?:(?:эт|след|прошл|ближ)[а-яё]{1,9} )?(?:недел|месяц)[а-яё]?)$`;

/** «Что у нас горит?», «какие задачи висят?» */
const STATE = russian`\<(?:что|че[гм]?о?|дела|задачи?) (?:[а-яё]{1,7} ){0,3}?(?<state>[а-яё]{2,20}(?:[аеиоуыюя]т|[аеёя]н[аоы]|[иыуея]т[аоы]|л[аио])(?:с[яь])?)\>`;

/** The verb of the question, or when something is, is no name. */
function withoutOtherWords(query: ActionPayload, records: SpokenRecords): ActionPayload {
  const words = String(query.search ?? '');
  const heard = listenExactly(words);
  const isName = allNames(records).some((name) => heard(name).length > 0);
  const isState = !isName && listenTo(records.said.match(STATE)?.groups?.state ?? '')(words).length > 0;
  return !words || isState || says(words, ONLY_WHEN) ? { ...query, search: null } : query;
}

/** Titles are searched by what they share with the words. */
function withSearch(query: ActionPayload, rows: readonly { title: string }[]): ActionPayload {
  if (!query.search) return query;
  const words = String(query.search);
  const titles = rows.map(({ title }) => title);
  const { texts } = textsSaying(words, titles);
  // «Кто завтра моет окна?», «окна помыли?»: the only one that is meant shows by itself when it is due, and its state.
  const isOne = new Set(texts).size === 1;
  const search = searchForNames(words, texts, titles);
  return { ...query, search, ...(isOne && { from: null, to: null, status: null }) };
}
