import * as v from 'valibot';
import { supabase } from '../../core/backend/client.ts';
import { distinctIds, isUuid } from '../../core/records/ids.ts';
import type { PersonPresence } from './presenceStatus.ts';

/** What another person's page says of itself in the channel. */
const metaSchema = v.object({
  user_id: v.fallback(v.string(), ''),
  hide_online: v.fallback(v.boolean(), false),
  last_seen_at: v.fallback(v.nullable(v.string()), null),
});

/** What this page knows of who is here. `onChange` is called when a screen would show something else. */
export function createPresenceBoard(onChange: () => void) {
  const people = new Map<string, PersonPresence>();

  /** Every page announces a new time twice a minute; while it is online that is no reason to render. */
  function learn(userId: string, news: PersonPresence): boolean {
    const known = people.get(userId) ?? {};
    const next = { ...known, ...news, lastSeenAt: news.lastSeenAt ?? known.lastSeenAt };
    people.set(userId, next);
    const isTimeNews = !next.online && next.lastSeenAt !== known.lastSeenAt;
    return next.online !== known.online || next.hidden !== known.hidden || isTimeNews;
  }

  async function readProfiles(userIds: readonly (string | null | undefined)[]): Promise<void> {
    const ids = distinctIds(userIds).filter(isUuid);
    if (ids.length === 0) return;
    const read = (columns: string) =>
      supabase
        .from('profiles')
        .select(columns)
        .in('id', ids)
        .overrideTypes<{ id: string; hide_online: boolean; last_seen_at?: string | null }[], { merge: false }>();
    let answer = await read('id,hide_online,last_seen_at');
    if (/last_seen_at|column/i.test(answer.error?.message ?? '')) answer = await read('id,hide_online');
    const changes = answer.data?.map((row) => learn(row.id, { hidden: row.hide_online, lastSeenAt: row.last_seen_at }));
    if (changes?.includes(true)) onChange();
  }

  /** Takes the channel's whole state: for each key, one meta for each open page. */
  function showChannel(state: Record<string, object[]>): void {
    const here = new Map<string, PersonPresence>();
    for (const [key, pages] of Object.entries(state)) {
      const metas = pages.map((page) => v.parse(metaSchema, page));
      if (metas.length === 0) continue;
      // A page that has not heard of the new setting yet must not give away somebody who hides.
      const hidden = metas.some((meta) => meta.hide_online);
      here.set(metas[0].user_id || key, { online: true, hidden, lastSeenAt: metas[0].last_seen_at });
    }
    const left = [...people].filter(([id, { online }]) => online && !here.has(id)).map(([id]) => id);
    const changes = [
      ...[...here].map(([id, news]) => learn(id, news)),
      ...left.map((id) => learn(id, { online: false })),
    ];
    if (changes.includes(true)) onChange();
    void readProfiles(left);
  }

  return { personOf: (userId: string): PersonPresence => people.get(userId) ?? {}, readProfiles, showChannel };
}
