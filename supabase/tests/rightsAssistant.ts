/*
 * Lists as data who may read and write the assistant's tables, for whoCan to play through. Each
 * row carries its writer in user_id, and for reading, changing and deleting whoCan puts in the
 * owner's row. Where 'owner' stands alone there, it means the person whose row it is.
 */
import { randomUUID } from 'node:crypto';
import { ROLES, type Role } from './cast.ts';
import type { TableRights } from './rightsCase.ts';

const MEMBERS: Role[] = ['owner', 'editor', 'member', 'blindMember'];

/** The assistant talks with each person alone; the space shares only what is noted on its tasks. */
export const ASSISTANT_RIGHTS: TableRights[] = [
  {
    table: 'chat_messages',
    row: ({ spaceId, ...cast }, writer) => ({
      role: 'user',
      content: 'Купи краску',
      workspace_id: spaceId,
      user_id: cast[writer].id,
    }),
    change: { content: 'Не покупай краску' },
    select: ['owner'],
    insert: MEMBERS,
    update: ['owner'],
    delete: ['owner'],
  },
  {
    table: 'pending_actions',
    row: ({ spaceId, ...cast }, writer) => ({
      type: 'CREATE_TASK_DRAFT',
      workspace_id: spaceId,
      user_id: cast[writer].id,
    }),
    change: { status: 'confirmed' },
    select: ['owner'],
    insert: ROLES.filter((role) => role !== 'guest'),
    update: ['owner'],
    delete: ['owner'],
  },
  {
    table: 'doroz_requests',
    row: (cast, writer) => ({ id: randomUUID(), user_id: cast[writer].id, ready_at: '2026-01-01' }),
    change: { status: 'done' },
    select: ['owner'],
  },
  {
    table: 'memory_events',
    // blindMember may insert but not select: the insert must hand back the writer's own note,
    // while select tries to reach the owner's.
    row: ({ spaceId, ...cast }, writer) => ({
      workspace_id: spaceId,
      user_id: cast[writer].id,
      event_type: 'card_note',
      title: 'Вывод: Купить краску',
    }),
    change: { title: 'Вывод: не покупать' },
    select: ['owner', 'editor', 'member'],
    insert: MEMBERS,
  },
];
