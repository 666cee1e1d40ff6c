/*
 * Lists the rights to what a space works with: tasks, things in stock, documents and what is kept
 * about them. Reading mostly goes to owner, editor and member, and blindMember stands in none of
 * the lists. Rows that hang on a task or a document make one first, through the service, so that a
 * refusal tells of the table under test and not of its parent.
 */
import { randomUUID } from 'node:crypto';
import { addTask, type TableRights } from './rightsCase.ts';

/** What a space works with: members see it by their sections, editors write it. */
export const WORK_RIGHTS: TableRights[] = [
  {
    table: 'tasks',
    // Delete is not named, so even the owner gets nothing back from deleting a task directly.
    row: ({ spaceId }) => ({ workspace_id: spaceId, title: 'Купить краску' }),
    change: { title: 'Купить две банки краски' },
    select: ['owner', 'editor', 'member'],
    insert: ['owner', 'editor'],
    update: ['owner', 'editor'],
  },
  {
    table: 'entity_assignees',
    // Each call makes a new task, so the pair of task and person that finds the row again does not
    // repeat from case to case. The three who see the row cannot write it directly, not even to
    // accept their own assignment.
    row: async (cast, writer) => ({
      entity_type: 'task',
      entity_id: await addTask(cast),
      user_id: cast[writer].id,
      workspace_id: cast.spaceId,
    }),
    key: ['entity_id', 'user_id'],
    change: { status: 'accepted' },
    select: ['owner', 'editor', 'member'],
  },
  {
    table: 'comments',
    row: async (cast) => ({
      workspace_id: cast.spaceId,
      entity_type: 'task',
      entity_id: await addTask(cast),
      author_name: 'Участник',
      content: 'Краска кончилась',
    }),
    change: { content: 'Краски много' },
    select: ['owner', 'editor', 'member'],
    insert: ['owner', 'editor'],
  },
  {
    table: 'asset_sections',
    row: ({ spaceId }) => ({ workspace_id: spaceId, name: 'Стеллаж 1' }),
    change: { name: 'Стеллаж 2' },
    select: ['owner', 'editor', 'member'],
    insert: ['owner', 'editor'],
    update: ['owner', 'editor'],
    delete: ['owner', 'editor'],
  },
  {
    table: 'assets',
    row: ({ spaceId }) => ({ workspace_id: spaceId, name: 'Цемент М500', quantity: 10, unit: 'мешок' }),
    change: { quantity: 1000 },
    select: ['owner', 'editor', 'member'],
    insert: ['owner', 'editor'],
    update: ['owner', 'editor'],
    delete: ['owner', 'editor'],
  },
  {
    table: 'inventory_events',
    // A member may record a movement but not change or delete one. As the row under test is the
    // owner's, the editor's rights here reach movements recorded by others.
    row: ({ spaceId }) => ({ workspace_id: spaceId, event_type: 'issued', quantity_change: 2 }),
    change: { quantity_change: 3 },
    select: ['owner', 'editor', 'member'],
    insert: ['owner', 'editor', 'member'],
    update: ['owner', 'editor'],
    delete: ['owner', 'editor'],
  },
  {
    table: 'documents',
    row: ({ spaceId }) => ({ workspace_id: spaceId, title: 'Смета' }),
    change: { title: 'Смета на 0 рублей' },
    select: ['owner', 'editor', 'member'],
    insert: ['owner', 'editor'],
    update: ['owner', 'editor'],
  },
  {
    table: 'document_versions',
    // A version belongs to a document, so a new one is inserted for each call. Versions can be
    // read, but no role writes them directly.
    row: async ({ service, spaceId }) => {
      const document = await service.from('documents').insert({ workspace_id: spaceId, title: 'Смета' }).select('id');
      return { workspace_id: spaceId, document_id: document.data?.[0].id, snapshot: { title: 'Смета' } };
    },
    change: { snapshot: {} },
    select: ['owner', 'editor', 'member'],
  },
  {
    table: 'awaited_acts',
    row: async (cast) => ({ task_id: await addTask(cast) }),
    key: ['task_id'],
    select: ['owner', 'editor', 'member'],
  },
  {
    table: 'deleted_items',
    row: ({ spaceId }) => ({ id: randomUUID(), workspace_id: spaceId, item: { kind: 'account' } }),
    change: { item: {} },
    select: ['owner', 'editor', 'member'],
  },
  {
    table: 'settled_materials',
    // No operation is named: even those who see the task and its movements get nothing from this
    // table.
    row: async (cast) => ({
      movement_id: randomUUID(),
      task_id: await addTask(cast),
      asset_id: randomUUID(),
      event_type: 'issued',
      source_location: 'Склад',
      target_location: 'Лесная',
      quantity: 1,
    }),
    key: ['movement_id'],
    change: { quantity: 2 },
  },
];
