import type { SharedDatabase } from '../database/takingTurns.ts';
import type { Caller } from '../database/types.ts';

type Kind = 'broadcast' | 'presence';

export interface ChannelRights {
  read: Kind[];
  write: Kind[];
}

const EVERYTHING: ChannelRights = { read: ['broadcast', 'presence'], write: ['broadcast', 'presence'] };
const NOTHING: ChannelRights = { read: [], write: [] };

/** Anybody may use a public channel. In a private one the policies on `realtime.messages` decide. */
export async function readChannelRights(
  database: SharedDatabase,
  caller: Caller,
  { channel, isPrivate }: { channel: string; isPrivate: boolean },
): Promise<ChannelRights> {
  if (!isPrivate) return EVERYTHING;
  // The database takes no such text, so no policy can speak of it.
  if (channel.includes('\0')) return NOTHING;
  const claims = JSON.stringify({ ...caller.claims, role: caller.role });
  const { rows } = await database.onBehalfOf(caller, (statements) =>
    statements.query<{ rights: ChannelRights }>('select realtime.channel_rights($1, $2) as rights', [channel, claims]),
  );
  return rows[0].rights;
}
