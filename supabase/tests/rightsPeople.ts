/*
 * Lists the rights to tables about people and to the server's own bookkeeping. Many entries hold
 * just a table, its key and a row: an operation that is not named is nobody's, so such an entry
 * says that the whole cast, the owner included, is shut out. The row is still needed, because
 * whoCan inserts it through the service and then sees whether a client can reach it.
 */
import { randomUUID } from 'node:crypto';
import { ROLES, type Role } from './cast.ts';
import type { TableRights } from './rightsCase.ts';

const SIGNED_IN: Role[] = ROLES.filter((role) => role !== 'guest');

/** People, memberships, history and what reaches each person; and what clients never touch. */
export const PEOPLE_RIGHTS: TableRights[] = [
  {
    table: 'activity_log',
    row: ({ spaceId, ...cast }, writer) => ({
      workspace_id: spaceId,
      entity_type: 'task',
      action: 'created',
      title: 'Купить краску',
      user_id: cast[writer].id,
    }),
    change: { title: 'Ничего не было' },
    select: ['owner', 'editor', 'member'],
  },
  {
    table: 'notifications',
    // The person may read, mark and delete a notification, but not insert one, not even for
    // themselves.
    row: (cast, writer) => ({ user_id: cast[writer].id, type: 'task', title: 'Новая задача' }),
    change: { is_read: true },
    select: ['owner'],
    update: ['owner'],
    delete: ['owner'],
  },
  {
    table: 'push_tokens',
    // There is no id here to find the row by, so the random token is the key, and each case gets a
    // row of its own.
    row: (cast, writer) => ({ token: randomUUID(), user_id: cast[writer].id, platform: 'web' }),
    key: ['token'],
    change: { platform: 'android' },
    select: ['owner'],
    insert: SIGNED_IN,
    update: ['owner'],
    delete: ['owner'],
  },
  {
    table: 'account_uses',
    key: ['user_id', 'what', 'hour'],
    // The writer is ignored: whoever sends it, the row is about the owner. It takes all three
    // columns to find it again.
    row: ({ owner }) => ({ user_id: owner.id, what: 'speech', hour: '2026-01-01', times: 1 }),
  },
  {
    table: 'askings',
    key: ['asker_id', 'asked_id'],
    row: ({ owner }) => ({ asker_id: owner.id, asked_id: randomUUID(), times: 1, asked_at: '2026-01-01' }),
  },
  { table: 'backend_settings', key: ['name'], row: () => ({ name: randomUUID(), value: 'x' }) },
  { table: 'file_removals', row: () => ({ bucket: 'avatars', prefix: 'a/' }) },
  {
    table: 'ended_memberships',
    key: ['member_id', 'workspace_id'],
    row: ({ owner, spaceId }) => ({ member_id: owner.id, workspace_id: spaceId, by_member: true }),
    change: { by_member: false },
    select: ['owner'],
  },
  { table: 'given_up_codes', key: ['code'], row: () => ({ code: randomUUID() }) },
  {
    table: 'deleted_records',
    key: ['entity_id'],
    row: ({ spaceId }) => ({ entity_type: 'asset', entity_id: randomUUID(), workspace_id: spaceId }),
  },
  {
    table: 'push_queue',
    key: ['notification_id'],
    // The queue row carries the id of a notification, so that one is made first, and its id then
    // serves as the key.
    row: async ({ owner, service }) => {
      const { data } = await service.from('notifications').insert({ user_id: owner.id, type: 'task' }).select('id');
      return { notification_id: data?.[0].id };
    },
  },
  {
    table: 'support_tickets',
    // The writer is named in the row, yet does not get it back, neither from the insert nor by
    // reading.
    row: (cast, writer) => ({
      id: randomUUID(),
      user_id: cast[writer].id,
      topic: 'bug',
      contact: 'anna@example.com',
      message: 'Не открывается склад',
    }),
  },
  {
    table: 'exchange_links',
    row: ({ spaceId }) => ({
      workspace_id: spaceId,
      provider: '1c',
      source: 'База',
      entity: 'assets',
      record_id: randomUUID(),
    }),
  },
  {
    table: 'exchange_operations',
    row: ({ spaceId }) => ({
      id: randomUUID(),
      workspace_id: spaceId,
      provider: '1c',
      source: 'База',
      entity: 'assets',
      direction: 'import',
      count: 1,
      answer: {},
    }),
  },
  {
    table: 'exchange_connections',
    row: ({ spaceId }) => ({
      workspace_id: spaceId,
      provider: '1c',
      source: randomUUID(),
      entity: 'assets',
      direction: 'in',
      endpoint: 'x',
      token: 'x',
    }),
  },
];
