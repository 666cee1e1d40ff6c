import { supabase } from '../../../core/backend/client.ts';
import { inSlices } from '../../../core/records/idSlices.ts';
import { fetchAllQueryRows } from '../../../core/records/pagedReads.ts';
import { matchByName } from '../../../core/text/matchNames.ts';
import type { Asset, ItemKind } from '../../../core/warehouse/warehouseTypes.ts';
import {
  countAnswer,
  listAnswer,
  nothingToAskAbout,
  type QueryRow,
  sumAnswer,
} from '../../engine/actions/queryAnswer.ts';
import {
  type QueryDomain,
  type QueryEntity,
  readWorkspaceQuery,
  type WorkspaceQuery,
} from '../../engine/actions/workspaceQuery.ts';
import { type CheckedExecutor, readPeople } from './backendRights.ts';

const TABLES: Record<QueryEntity, { columns: string; searched: string; hasTrash: boolean }> = {
  tasks: { columns: 'id,title,description,priority,status,due_date,created_at', searched: 'title', hasTrash: true },
  assets: { columns: 'id,name,kind,quantity,unit,category', searched: 'name', hasTrash: true },
  inventory_events: {
    columns: 'id,event_type,quantity_change,asset_id,asset_name,note,created_at',
    searched: 'asset_name',
    hasTrash: false,
  },
  documents: { columns: 'id,title,format,created_at', searched: 'title', hasTrash: true },
  comments: { columns: 'id,content,entity_id,created_at', searched: 'content', hasTrash: false },
};

/** Answers with exact counts and complete lists, or not at all. */
export const queryWorkspace: CheckedExecutor = async ({ payload, workspaceId }, { ownerId }) => {
  const query = readWorkspaceQuery(payload);
  const ids = await idsAskedAbout(query, workspaceId, ownerId);
  if (ids?.length === 0) return nothingToAskAbout(query);

  const slices = ids ? inSlices(ids) : [null];
  const select = (slice: string[] | null, countOnly: boolean) => {
    const request = buildWorkspaceQuery(query, workspaceId, countOnly);
    return slice ? request.in(query.entity === 'inventory_events' ? 'asset_id' : 'id', slice) : request;
  };
  // A pattern has no way to ask for the asterisk of «3*2,5»: the server finds any sign in its place.
  const literal = query.search?.includes('*') ? query.search.toLowerCase() : null;
  if (query.operation === 'count' && !literal) {
    const counts = await Promise.all(slices.map((slice) => exactCount(select(slice, true))));
    return countAnswer(
      query,
      counts.reduce((sum, count) => sum + count, 0),
    );
  }
  const parts = await Promise.all(
    slices.map((slice) => fetchAllQueryRows(() => select(slice, false).order('id').returns<QueryRow[]>())),
  );
  const { searched } = TABLES[query.entity];
  const rows = parts.flat().filter((row) => !literal || String(row[searched]).toLowerCase().includes(literal));
  if (query.operation === 'count') return countAnswer(query, rows.length);
  return query.operation === 'list' ? listAnswer(query, rows) : sumAnswer(query, rows);
};

function buildWorkspaceQuery(query: WorkspaceQuery, workspaceId: string, countOnly: boolean) {
  const { entity, date_field, from, to, status, event_type, asset_id, id, search } = query;
  const { columns, searched, hasTrash } = TABLES[entity];
  const equals = {
    workspace_id: workspaceId,
    ...(hasTrash && { is_archived: false }),
    ...(status && { status }),
    ...(event_type && { event_type }),
    ...(asset_id && { asset_id }),
    ...(entity === 'comments' && { entity_type: 'task' }),
    ...(id && { [entity === 'comments' ? 'entity_id' : 'id']: id }),
  };
  let request = supabase
    .from(entity as string)
    .select(columns, { count: 'exact', head: countOnly })
    .match(equals);
  if (from) request = request.gte(date_field, from);
  if (to) request = request.lt(date_field, to);
  for (const excluded of query.exclude_statuses ?? []) request = request.neq('status', excluded);
  if (query.event_types) request = request.in('event_type', query.event_types);
  if (search) request = request.ilike(searched, searchPattern(search));
  return request;
}

/** The backend takes no longer one. A text that was cut to fit would find other rows, and make a wrong number. */
const LONGEST_PATTERN = 200;

function searchPattern(search: string): string {
  const pattern = `%${search.replace(/[%_\\]/g, '\\$&').replaceAll('*', '_')}%`;
  if (pattern.length > LONGEST_PATTERN)
    throw new Error('Текст для поиска слишком длинный. Назовите несколько слов из него.');
  return pattern;
}

async function exactCount(request: PromiseLike<{ count: number | null; error: { message: string } | null }>) {
  const { count, error } = await request;
  if (error?.message) throw new Error(error.message);
  if (count === null) throw new Error('Сервер не вернул точное количество.');
  return count;
}

/** The tasks of the assignee or the items of the domain; null when the question is about all records. */
async function idsAskedAbout(query: WorkspaceQuery, workspaceId: string, ownerId: string): Promise<string[] | null> {
  if (query.domain) return itemsOfDomain(query, workspaceId);
  if (query.assignee_id) return tasksOf(query.assignee_id, workspaceId);
  if (!query.assignee_name) return null;
  const { people } = await readPeople(workspaceId, ownerId);
  const hits = matchByName(people, query.assignee_name, ({ label }) => label);
  if (hits.length !== 1) throw new Error('Уточните одного исполнителя из команды.');
  return tasksOf(hits[0].id, workspaceId);
}

async function tasksOf(userId: string, workspaceId: string): Promise<string[]> {
  const [assignments, tasks] = await Promise.all([
    fetchAllQueryRows(() =>
      supabase
        .from('entity_assignees')
        .select('entity_id')
        .match({ workspace_id: workspaceId, entity_type: 'task', user_id: userId })
        .order('entity_id'),
    ),
    fetchAllQueryRows(() =>
      supabase.from('tasks').select('id').match({ workspace_id: workspaceId, assignee_id: userId }).order('id'),
    ),
  ]);
  return [...new Set([...assignments.map(({ entity_id }) => entity_id), ...tasks.map(({ id }) => id)])].sort();
}

const DOMAINS: Record<ItemKind, QueryDomain> = { goods: 'stock', account: 'money', debt: 'debt' };

async function itemsOfDomain(query: WorkspaceQuery, workspaceId: string): Promise<string[]> {
  const asksWholeJournal = query.entity === 'inventory_events' && !query.asset_id;
  if (asksWholeJournal && (await exactCount(buildWorkspaceQuery(query, workspaceId, true).is('asset_id', null))) > 0) {
    throw new Error(
      'В выбранном журнале есть операции удалённых позиций. Их нельзя надёжно разделить на деньги и склад; запросите общий журнал за этот период.',
    );
  }
  const items = await fetchAllQueryRows(() =>
    supabase
      .from('assets')
      .select('id,kind')
      .eq('workspace_id', workspaceId)
      .order('id')
      .returns<Pick<Asset, 'id' | 'kind'>[]>(),
  );
  return items.filter(({ kind }) => DOMAINS[kind] === query.domain).map(({ id }) => id);
}
