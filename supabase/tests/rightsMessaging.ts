/*
 * Lists who may read and write the tables of chats, calls and chat keys, with the helpers that
 * build their rows. Most rows need a conversation, so the builders first ask for the team chat or
 * for the direct chat of owner and stranger, and some put in a message too. whoCan removes the row
 * of the table under test, but these supporting rows stay.
 */
import { randomUUID } from 'node:crypto';
import { type Cast, ROLES, type Role } from './cast.ts';
import { messageBody } from './chats.ts';
import { call, dataOf } from './people.ts';
import type { Row, TableRights } from './rightsCase.ts';

const MEMBERS: Role[] = ['owner', 'editor', 'member', 'blindMember'];

async function teamChat({ owner, spaceId }: Cast): Promise<string> {
  return call(owner, 'ensure_team_group_conversation', { p_workspace_id: spaceId });
}

/**
 * Builds the row without saving it. For the team_chat_messages table whoCan inserts it; other
 * entries insert it themselves through the service.
 */
async function message(cast: Cast, writer: Role): Promise<Row> {
  return {
    id: randomUUID(),
    conversation_id: await teamChat(cast),
    workspace_id: cast.spaceId,
    author_id: cast[writer].id,
    author_name: 'Участник',
    ciphertext: messageBody('Краска кончилась'),
    nonce: 'plain',
  };
}

/**
 * Sorting gives a pair of people the same two columns whichever is named first: between('b', 'a')
 * and between('a', 'b') both have member_lo 'a' and member_hi 'b'. The id is new on each call, so
 * it cannot be used to look the pair up.
 */
function between(one: string, other: string): Row {
  const [member_lo, member_hi] = [one, other].sort();
  return { id: randomUUID(), kind: 'direct', member_lo, member_hi };
}

/**
 * The builders ask for this chat again for each role and operation, so it is looked up by its
 * people, without the fresh id, and inserted when none is found. Either way the returned id is
 * that of the row in the database.
 */
async function strangersChat({ owner, stranger, service }: Cast): Promise<string> {
  const { id, ...people } = between(owner.id, stranger.id);
  const known = await dataOf(service.from('team_conversations').select('id').match(people));
  if (known.length === 0) await dataOf(service.from('team_conversations').insert({ id, ...people }));
  return String(known[0]?.id ?? id);
}

/** Everybody in a space belongs to its chat, whatever sections they see. */
export const MESSAGING_RIGHTS: TableRights[] = [
  {
    table: 'team_conversations',
    // Neither side of the chat gets a row back from a direct insert, update or delete: those
    // operations are not named.
    row: ({ owner, editor }) => between(owner.id, editor.id),
    change: { updated_at: '2030-01-01' },
    select: ['owner', 'editor'],
  },
  {
    table: 'team_chat_messages',
    row: message,
    change: { ciphertext: messageBody('Краски много') },
    select: MEMBERS,
    insert: MEMBERS,
    update: ['owner'],
  },
  {
    table: 'direct_chat_requests',
    row: async (cast) => ({
      from_id: cast.owner.id,
      to_id: cast.stranger.id,
      conversation_id: await strangersChat(cast),
    }),
    change: { status: 'accepted' },
    select: ['owner', 'stranger'],
  },
  {
    table: 'dm_calls',
    row: async (cast) => ({
      id: randomUUID(),
      conversation_id: await strangersChat(cast),
      caller_id: cast.owner.id,
      callee_id: cast.stranger.id,
      kind: 'audio',
    }),
    change: { ended_at: '2030-01-01' },
    select: ['owner', 'stranger'],
  },
  {
    table: 'conversation_reads',
    key: ['user_id', 'conversation_id'],
    row: async (cast, writer) => ({
      user_id: cast[writer].id,
      conversation_id: await teamChat(cast),
      last_read_at: '2026-01-01',
    }),
    change: { last_read_at: '2030-01-01' },
    select: MEMBERS,
  },
  {
    table: 'chat_message_hides',
    key: ['user_id', 'message_id'],
    // The hidden message has to exist before the row that hides it. It is written by the editor
    // with a new id on each call, so no two cases hide the same message.
    row: async (cast, writer) => {
      const hidden = await message(cast, 'editor');
      await dataOf(cast.service.from('team_chat_messages').insert(hidden));
      return { user_id: cast[writer].id, message_id: hidden.id };
    },
    select: ['owner'],
  },
  {
    table: 'chat_conversation_clears',
    key: ['user_id', 'conversation_id'],
    row: async (cast, writer) => ({ user_id: cast[writer].id, conversation_id: await teamChat(cast) }),
    change: { inbox_hidden: true },
    select: ['owner'],
  },
  {
    table: 'conversation_notification_mutes',
    key: ['user_id', 'conversation_id'],
    row: async (cast, writer) => ({ user_id: cast[writer].id, conversation_id: await teamChat(cast) }),
    select: ['owner'],
    insert: MEMBERS,
    delete: ['owner'],
  },
  {
    table: 'chat_identity_backups',
    key: ['user_id'],
    // No space in this row, so the insert is open to roles outside the space as well. Each role's
    // row is removed before the next role's turn.
    row: (cast, writer) => ({ user_id: cast[writer].id, priv_wrapped: 'sealed' }),
    change: { priv_wrapped: 'sealed again' },
    select: ['owner'],
    insert: ROLES.filter((role) => role !== 'guest'),
    update: ['owner'],
  },
  {
    table: 'team_conversation_keys',
    key: ['conversation_id', 'user_id'],
    row: async (cast, writer) => ({
      conversation_id: await teamChat(cast),
      user_id: cast[writer].id,
      wrapped_key: 'sealed',
    }),
    change: { wrapped_backup: 'sealed' },
    select: ['owner'],
    insert: MEMBERS,
    update: ['owner'],
  },
  {
    table: 'conversation_key_claims',
    key: ['conversation_id'],
    // With no operation named, even the owner must get nothing back, although the service has put
    // the row in.
    row: async (cast) => ({ conversation_id: await teamChat(cast), claimed_at: '2026-01-01' }),
  },
  {
    table: 'chat_locked_files',
    key: ['path'],
    row: async (cast) => {
      const burned = await message(cast, 'editor');
      await dataOf(cast.service.from('team_chat_messages').insert(burned));
      return { path: randomUUID(), message_id: burned.id };
    },
  },
];
