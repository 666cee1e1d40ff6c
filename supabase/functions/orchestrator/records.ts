/*
 * Reads what the caller may know of a workspace: stock, tasks, documents, notes, people and slang.
 * readRecords starts all the readers together and merges their results, and the readers for the
 * sections check the visible tabs before they query, answering with empty lists when hidden.
 * Queries made through `table` are already bound to the workspace. Failures weigh differently: the
 * stock is required, while documents and notes fall back to empty lists. withAssignees and
 * assigneesOf then work on rows that have been read before.
 */
import { isTabVisible } from '../../../src/assistant/engine/actions/gate.ts';
import { dedupeById } from '../../../src/core/records/dedupeById.ts';
import { fetchAllPages } from '../../../src/core/records/pagedReads.ts';
import { type AssigneeCandidate, buildAssigneeCandidates } from '../../../src/core/tasks/assignees/assigneeMatching.ts';
import type { RepeatRule } from '../../../src/core/tasks/taskTypes.ts';
import type { Asset, AssetSection, InventoryEvent } from '../../../src/core/warehouse/warehouseTypes.ts';
import { answerOf } from '../_shared/backend.ts';
import { readLiveItems } from './liveItems.ts';
import type { Conversation } from './reply.ts';
import { readSlang, type SlangWord } from './slang.ts';

export interface TaskRow {
  id: string;
  title: string;
  status: string;
  priority: string;
  assignee_name: string | null;
  due_date: string | null;
  estimated_hours?: number | null;
  repeat_rule?: RepeatRule | null;
  updated_at: string;
}

/**
 * Keep this in step with TaskRow: the row type is merely asserted in the query, so the compiler
 * won't notice a field that is missing here.
 */
export const TASK_COLUMNS =
  'id, title, status, priority, assignee_name, due_date, estimated_hours, repeat_rule, updated_at';

export interface DocumentRow {
  id: string;
  title: string;
  format: string | null;
  parent_id: string | null;
  is_folder: boolean | null;
}

interface NoteRow {
  id: string;
  title: string;
  event_type: string;
}

export interface Stock {
  assets: Asset[];
  sections: AssetSection[];
  /** The newest, newest first, and then the caller's own last ones. */
  events: InventoryEvent[];
}

export interface WorkspaceRecords extends Stock {
  tasks: TaskRow[];
  documents: DocumentRow[];
  notes: NoteRow[];
  people: PersonRow[];
  slang: SlangWord[];
}

/**
 * can_edit and visible_tabs are present only when the caller owns the workspace and the person has
 * a member row. Absent means unknown to this caller, not false.
 */
export interface PersonRow {
  id: string;
  full_name: string;
  uchastok?: string | null;
  can_edit?: boolean;
  visible_tabs?: string[] | null;
}

/**
 * Applied twice, to everybody's movements and to the caller's own, so up to 80 may come back.
 */
const NEWEST_EVENTS = 40;
const NEWEST_OTHERS = 100;

/** The space as the caller may know it: the access rules let more rows through than the sections do. */
export async function readRecords(conversation: Conversation): Promise<WorkspaceRecords> {
  // One rejected read rejects the whole call; a reader that may come back poorer has to turn its
  // own failure into an empty list.
  const [stock, tasks, documents, notes, people, slang] = await Promise.all([
    readStock(conversation),
    readTasks(conversation),
    ifShown(conversation, 'documents', (rows) =>
      rows('documents', 'id, title, format, parent_id, is_folder')
        .eq('is_archived', false)
        .order('created_at', { ascending: false })
        .limit(NEWEST_OTHERS),
    ),
    ifShown(conversation, null, (rows) =>
      rows('memory_events', 'id, title, event_type')
        .eq('is_archived', false)
        .neq('event_type', 'note')
        .order('created_at', { ascending: false })
        .limit(NEWEST_OTHERS),
    ),
    readPeople(conversation),
    readSlang(conversation),
  ]);
  return { ...stock, tasks, documents, notes, people, slang } as WorkspaceRecords;
}

/** All items, since a sentence may name any of them. A failure here is one: on an empty stock every answer is wrong. */
export async function readStock(conversation: Conversation): Promise<Stock> {
  const { access } = conversation;
  // A hidden section is not a failure: the stock is empty and no query is sent.
  if (!isTabVisible(access.gate.visibleTabs, 'resources')) return { assets: [], sections: [], events: [] };
  const rows = table(conversation);
  // A function, because two separate queries start from it, one of them narrowed further to the
  // caller.
  const newest = () =>
    rows<InventoryEvent>(
      'inventory_events',
      'id, event_type, quantity_change, asset_id, asset_name, source_location, target_location, note, created_at, user_id, half_of, other_half_id',
    )
      .order('created_at', { ascending: false })
      .limit(NEWEST_EVENTS);
  // The caller's own movements are asked for separately, since in a busy team 40 newer ones may
  // push them out of the first query, and the caller is likely to speak of them.
  const [assets, sections, events, own] = await Promise.all([
    readLiveItems(conversation),
    answerOf(rows<AssetSection>('asset_sections', 'id, name, sort_order, is_money').order('sort_order')),
    answerOf(newest()),
    answerOf(newest().eq('user_id', conversation.caller.user.id)),
  ]);
  // The two queries overlap: if 5 of the 40 newest are the caller's and 40 own ones are read, 75
  // different movements remain.
  return { assets, sections: sections ?? [], events: dedupeById([...(events ?? []), ...(own ?? [])]) };
}

/** All tasks that are not deleted, the last changed first; none when the caller doesn't see tasks. */
export async function readTasks(conversation: Conversation): Promise<TaskRow[]> {
  if (!isTabVisible(conversation.access.gate.visibleTabs, 'tasks')) return [];
  const rows = table(conversation);
  // Pages are cut by id, which doesn't change, so an edit made between two reads can't move a task
  // to another page and have it skipped or read twice. The order people care about is made
  // afterwards.
  const tasks = await fetchAllPages((first, last) =>
    rows<TaskRow>('tasks', TASK_COLUMNS).eq('is_archived', false).order('id').range(first, last),
  );
  // The times are compared as text, which relies on the database writing them all in one format.
  return tasks.sort((a, b) => b.updated_at.localeCompare(a.updated_at));
}

/** The tasks with those who do them: a task given by hand has them in rows of their own. */
export async function withAssignees(
  { caller }: Conversation,
  tasks: readonly TaskRow[],
  people: readonly PersonRow[],
): Promise<TaskRow[]> {
  // Those who declined are left out, so a task that nobody else holds keeps the name from its own
  // row.
  const { data } = await caller.backend
    .from('entity_assignees')
    .select('entity_id, user_id')
    .eq('entity_type', 'task')
    .neq('status', 'declined')
    .in('entity_id', idsOf(tasks));
  return tasks.map((task) => {
    const ids = (data ?? []).filter(({ entity_id }) => entity_id === task.id).map(({ user_id }) => user_id);
    // Names follow the order of `people`, and an assignee who is not among them is passed over.
    // Two matches give both names, joined by a comma.
    const names = people.filter(({ id }) => ids.includes(id)).map(({ full_name }) => full_name);
    // A changed task is a new object; the rows passed in are not altered.
    return names.length > 0 ? { ...task, assignee_name: names.join(', ') } : task;
  });
}

const idsOf = (rows: readonly { id: string }[]): string[] => rows.map(({ id }) => id);

/** The owner and the members of a team. */
export async function readPeople({ caller, access }: Conversation): Promise<PersonRow[]> {
  const { id, owner_id, type } = access.workspace;
  // A workspace that is not a team has no members to ask for, which leaves its owner alone.
  const { data: members } =
    type === 'team'
      ? await caller.backend
          .from('team_members')
          .select('member_id, uchastok, can_edit, visible_tabs')
          .eq('workspace_id', id)
          .eq('status', 'active')
      : { data: [] };
  // The owner is added from the workspace itself, so no member row is needed for the owner to
  // appear.
  const ids = [owner_id, ...(members ?? []).map(({ member_id }) => member_id)];
  const { data: profiles } = await caller.backend
    .from('profiles')
    .select('id, full_name')
    .in('id', ids)
    .order('full_name');
  // The result is built from the profiles, so a member without a readable profile is missing from
  // it, and the order is by name.
  return (profiles ?? []).map((profile) => {
    const member = members?.find(({ member_id }) => member_id === profile.id);
    // When the caller is not the owner this is false, and spreading false or undefined adds no
    // keys. That is how the rights of others stay out of what a plain member gets.
    const rights = access.gate.isOwner && member && { can_edit: member.can_edit, visible_tabs: member.visible_tabs };
    return { ...profile, ...(member && { uchastok: member.uchastok }), ...rights };
  });
}

/** The same people as those that a task can be given to. */
export function assigneesOf(people: readonly PersonRow[], { workspace }: Conversation['access']): AssigneeCandidate[] {
  // Names go separately from the members, looked up by user id.
  const names = new Map(people.map(({ id, full_name }) => [id, full_name]));
  const members = people.map(({ id, uchastok }) => ({ user_id: id, uchastok }));
  return buildAssigneeCandidates(workspace.owner_id, members, names, workspace.type);
}

type Rows = ReturnType<typeof table>;

/** Reads columns of the space's own rows. */
const table =
  ({ caller, access }: Conversation) =>
  <Row>(name: string, columns: string) =>
    caller.backend.from(name).select<string, Row>(columns).eq('workspace_id', access.workspace.id);

/** The rows of a list that only completes the picture: without it the answer is poorer, not wrong. */
async function ifShown(
  conversation: Conversation,
  section: string | null,
  read: (rows: Rows) => PromiseLike<{ data: unknown[] | null }>,
): Promise<unknown[]> {
  if (!isTabVisible(conversation.access.gate.visibleTabs, section)) return [];
  // Just the data is taken, so a failed query looks the same as an empty list.
  const { data } = await read(table(conversation));
  return data ?? [];
}
