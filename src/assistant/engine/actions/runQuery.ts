/*
 * Answers a structured question about a workspace: it builds the request, reads the records and
 * passes them to the texts of queryAnswer.ts. Names are resolved to ids first, the item before the
 * assignee or the domain, because the domain check needs to know whether one item was asked about.
 * The ids are cut into slices with a request for each, and the results are joined again. A name
 * that fits nobody or several, a missing count or an overlong search throws, so that no
 * approximate number is given.
 */
import type { SupabaseClient } from '@supabase/supabase-js';
import type { Books } from '../../../core/money/bookCurrency.ts';
import { inSlices } from '../../../core/records/idSlices.ts';
import { fetchAllQueryRows } from '../../../core/records/pagedReads.ts';
import { isNameOf } from '../../../core/tasks/assignees/assigneeMatching.ts';
import { dueBefore, dueFrom } from '../../../core/tasks/dueFilters.ts';
import { normalizeText } from '../../../core/text/normalizeText.ts';
import { findAssets } from '../../../core/warehouse/findAssets.ts';
import { ofWholeSpace } from '../../../core/warehouse/ofWholeSpace.ts';
import type { Asset, ItemKind } from '../../../core/warehouse/warehouseTypes.ts';
import { wallTimeAt } from '../dates/localTime.ts';
import {
  countAnswer,
  listAnswer,
  nothingToAskAbout,
  type QueryRow,
  sumAnswer,
  type WorkspaceQueryResult,
} from './queryAnswer.ts';
import { addKinds, addNames } from './queryNames.ts';
import type { QueryDomain, QueryEntity, WorkspaceQuery } from './workspaceQuery.ts';

/** Where a question is answered: on the user's device or by the assistant's service, each with its own rights. */
export interface QueriedWorkspace {
  backend: SupabaseClient;
  /**
   * Each request in this file is limited to it; a new one has to be as well.
   */
  workspaceId: string;
  books: Books;
  /** A model knows of the records only what the answer says. */
  isForModel?: true;
  /** Of the user; a device has its own. */
  timeZone?: string;
  /**
   * Read only when an assignee has to be found by name or people have to be named in a list of
   * tasks; `label` is what names are compared with.
   */
  readPeople(): Promise<{ id: string; label: string }[]>;
}

/**
 * The columns in `searched` are used twice, in the server's filter and again on the rows read, so
 * each must also stand in `columns`. `hasTrash` tells whether archived records have to be filtered
 * out.
 */
const TABLES: Record<QueryEntity, { columns: string; searched: string[]; hasTrash: boolean }> = {
  tasks: {
    columns: 'id,title,description,priority,status,due_date,assignee_id,assignee_name,created_at',
    searched: ['title'],
    hasTrash: true,
  },
  assets: { columns: 'id,name,kind,quantity,unit,category,section_id', searched: ['name'], hasTrash: true },
  inventory_events: {
    columns:
      'id,event_type,quantity_change,asset_id,asset_name,source_location,target_location,note,created_at,half_of',
    // «Сколько потратили на топливо?», «Что брал Игорь?»: what money went for stands in its note, and who took goods is a place.
    searched: ['asset_name', 'note', 'target_location'],
    hasTrash: false,
  },
  documents: { columns: 'id,title,format,created_at', searched: ['title'], hasTrash: true },
  comments: { columns: 'id,content,entity_id,created_at', searched: ['content'], hasTrash: false },
};

/** Answers with exact counts and complete lists, or not at all. */
export async function runWorkspaceQuery(asked: WorkspaceQuery, place: QueriedWorkspace): Promise<WorkspaceQueryResult> {
  const query = { ...asked, ...(await itemAskedAbout(asked, place)) };
  const ids = await idsAskedAbout(query, place);
  // An empty list and null differ: empty means that nothing can match, null that the ids set no
  // limit.
  if (ids?.length === 0) return nothingToAskAbout(query);

  // The single null makes one request without an id filter, so both cases run through the same
  // code.
  const slices = ids ? inSlices(ids) : [null];
  // For movements the ids are those of items, hence the other column.
  const select = (slice: string[] | null, countOnly: boolean) => {
    const request = buildQuery(query, place, countOnly);
    return slice ? request.in(query.entity === 'inventory_events' ? 'asset_id' : 'id', slice) : request;
  };
  // Set only when the search has a sign that the pattern replaces with a wildcard. The server may
  // then return too much, and the rows have to be checked here. `match` is fit for a shared global
  // pattern, because it starts from the beginning each time.
  const literal = query.search?.match(NO_PATTERN) ? normalizeText(query.search) : null;
  if (query.operation === 'count' && !literal) {
    // No rows are needed here. The counts of the slices add up, say 300 and 120 to 420, only while
    // no id is repeated.
    const counts = await Promise.all(slices.map((slice) => exactCount(select(slice, true))));
    return countAnswer(
      query,
      counts.reduce((sum, count) => sum + count, 0),
      place.timeZone,
    );
  }
  // Pages need a fixed order, or a row could be read twice or missed between two of them.
  const parts = await Promise.all(
    slices.map((slice) => fetchAllQueryRows(() => select(slice, false).order('id').returns<QueryRow[]>())),
  );
  const { searched } = TABLES[query.entity];
  const holds = (row: QueryRow, text: string) => searched.some((column) => normalizeText(row[column]).includes(text));
  const rows = parts.flat().filter((row) => !literal || holds(row, literal));
  if (query.operation === 'count') return countAnswer(query, rows.length, place.timeZone);
  // Has to come before the names and the sums: routes are written only for goods, and amounts are
  // shown by kind.
  if (query.entity === 'inventory_events') await addKinds(rows, place);
  if (query.operation === 'list' && place.isForModel) await addNames(query.entity, rows, place);
  return query.operation === 'list'
    ? listAnswer(query, rows, place.books, place.timeZone)
    : sumAnswer(query, query.asset_id ? rows : ofWholeSpace(rows), place.books, place.timeZone);
}

function buildQuery(query: WorkspaceQuery, { backend, workspaceId, timeZone }: QueriedWorkspace, countOnly: boolean) {
  const { entity, date_field, from, to, status, event_type, asset_id, id, search } = query;
  const { columns, searched, hasTrash } = TABLES[entity];
  // An absent condition spreads to nothing and so sets no filter. The id given for comments is
  // that of their task, not of a comment.
  const equals = {
    workspace_id: workspaceId,
    ...(hasTrash && { is_archived: false }),
    ...(status && { status }),
    ...(event_type && { event_type }),
    ...(asset_id && { asset_id }),
    ...(entity === 'comments' && { entity_type: 'task' }),
    ...(id && { [entity === 'comments' ? 'entity_id' : 'id']: id }),
  };
  // With `head` the server sends the count and no rows.
  let request = backend
    .from(entity as string)
    .select(columns, { count: 'exact', head: countOnly })
    .match(equals);
  const isDue = date_field === 'due_date';
  // Deadlines are compared with the help of the calendar day on the user's clock.
  const dayOf = (moment: Date) => wallTimeAt(moment, timeZone).day;
  if (from) request = isDue ? dueFrom(request, from, dayOf) : request.gte(date_field, from);
  // Record dates include the start and exclude the end, so neighbouring periods never count a
  // record twice.
  if (to) request = isDue ? dueBefore(request, to, dayOf) : request.lt(date_field, to);
  for (const excluded of query.exclude_statuses ?? []) request = request.neq('status', excluded);
  if (query.event_types) request = request.in('event_type', query.event_types);
  if (search) {
    // The quotes keep a comma or bracket in the search from splitting the list of conditions. JSON
    // also doubles the backslashes, which the quoted form reads back as single ones.
    const pattern = JSON.stringify(searchPattern(search));
    request = request.or(searched.map((column) => `${column}.ilike.${pattern}`).join());
  }
  return request;
}

/**
 * What a pattern can't ask for: the asterisk of «3*2,5», and «мед» where «Мёд» is written. The server finds any sign in
 * its place.
 */
const NO_PATTERN = /[*её]/gi;

/** The backend takes no longer one. A text that was cut to fit would find other rows, and make a wrong number. */
const LONGEST_PATTERN = 200;

function searchPattern(search: string): string {
  // Escaping goes first, otherwise the wildcards put in afterwards would be escaped too. «50%»
  // becomes `%50\%%`, and «мёд» becomes `%м_д%`.
  const pattern = `%${search.replace(/[%_\\]/g, '\\$&').replace(NO_PATTERN, '_')}%`;
  // The length includes the outer percent signs and the escapes, so 198 plain characters still
  // fit.
  if (pattern.length > LONGEST_PATTERN)
    throw new Error('Текст для поиска слишком длинный. Назовите несколько слов из него.');
  return pattern;
}

async function exactCount(request: PromiseLike<{ count: number | null; error: { message: string } | null }>) {
  const { count, error } = await request;
  if (error?.message) throw new Error(error.message);
  // Zero is a real answer and passes; only a missing count is refused.
  if (count === null) throw new Error('Сервер не вернул точное количество.');
  return count;
}

/** Movements of one item or account may be asked for by its name. */
async function itemAskedAbout(
  { asset_id, asset_name }: WorkspaceQuery,
  { backend, workspaceId }: QueriedWorkspace,
): Promise<Pick<WorkspaceQuery, 'asset_id'>> {
  // A given id wins over a name.
  if (asset_id || !asset_name) return {};
  const items = await fetchAllQueryRows(() =>
    backend
      .from('assets')
      .select('id,name')
      .match({ workspace_id: workspaceId, is_archived: false })
      .order('id')
      .returns<Pick<Asset, 'id' | 'name'>[]>(),
  );
  const hits = findAssets(items, asset_name);
  if (hits.length !== 1) throw new Error('Укажите позицию или кассу для поиска операций.');
  return { asset_id: hits[0].id };
}

/** The tasks of the assignee or the items of the domain; null when the question is about all records. */
async function idsAskedAbout(query: WorkspaceQuery, place: QueriedWorkspace): Promise<string[] | null> {
  // The first match decides: with a domain, the assignee is not looked at.
  if (query.domain) return itemsOfDomain(query, place);
  if (query.assignee_id) return tasksOf(query.assignee_id, place);
  if (!query.assignee_name) return null;
  const { assignee_name } = query;
  const hits = (await place.readPeople()).filter(({ label }) => isNameOf(assignee_name, label));
  if (hits.length !== 1) throw new Error('Уточните одного исполнителя из команды.');
  return tasksOf(hits[0].id, place);
}

async function tasksOf(userId: string, { backend, workspaceId }: QueriedWorkspace): Promise<string[]> {
  const [assignments, tasks] = await Promise.all([
    fetchAllQueryRows(() =>
      backend
        .from('entity_assignees')
        .select('entity_id')
        .match({ workspace_id: workspaceId, entity_type: 'task', user_id: userId })
        .order('entity_id'),
    ),
    fetchAllQueryRows(() =>
      backend.from('tasks').select('id').match({ workspace_id: workspaceId, assignee_id: userId }).order('id'),
    ),
  ]);
  // A task can be found both ways. [b, c] and [a, b] give [a, b, c], which keeps it from being
  // counted twice.
  return [...new Set([...assignments.map(({ entity_id }) => entity_id), ...tasks.map(({ id }) => id)])].sort();
}

/** Where a question looks for items of each kind. */
const QUERY_DOMAINS: Record<ItemKind, QueryDomain> = { goods: 'stock', account: 'money', debt: 'debt' };

async function itemsOfDomain(query: WorkspaceQuery, place: QueriedWorkspace): Promise<string[]> {
  const { backend, workspaceId } = place;
  const asksWholeJournal = query.entity === 'inventory_events' && !query.asset_id;
  // A movement without an item has no kind and fits no domain, so leaving it out would make the
  // total wrong. The check uses the question's own filters, and such movements outside the period
  // don't matter.
  if (asksWholeJournal && (await exactCount(buildQuery(query, place, true).is('asset_id', null))) > 0) {
    throw new Error(
      'В выбранном журнале есть операции удалённых позиций. Их нельзя надёжно разделить на деньги и склад; запросите общий журнал за этот период.',
    );
  }
  // Archived items are read too, so that their movements stay in the answer; for a question about
  // items, buildQuery drops them.
  const items = await fetchAllQueryRows(() =>
    backend
      .from('assets')
      .select('id,kind')
      .eq('workspace_id', workspaceId)
      .order('id')
      .returns<Pick<Asset, 'id' | 'kind'>[]>(),
  );
  return items.filter(({ kind }) => QUERY_DOMAINS[kind] === query.domain).map(({ id }) => id);
}
