import type { Caller, Database } from '../database/types.ts';

type Kind = 'broadcast' | 'presence';

export interface ChannelRights {
  read: Kind[];
  write: Kind[];
}

const EVERYTHING: ChannelRights = { read: ['broadcast', 'presence'], write: ['broadcast', 'presence'] };

/** Anybody may use a public channel. In a private one the policies on `realtime.messages` decide. */
export async function readChannelRights(
  database: Database,
  caller: Caller,
  { channel, isPrivate }: { channel: string; isPrivate: boolean },
): Promise<ChannelRights> {
  if (!isPrivate) return EVERYTHING;
  const { rows } = await database.query<{ rights: ChannelRights }>('select realtime.channel_rights($1, $2) as rights', [
    channel,
    JSON.stringify({ ...caller.claims, role: caller.role }),
  ]);
  return rows[0].rights;
}
