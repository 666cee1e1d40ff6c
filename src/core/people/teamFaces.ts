/*
 * Gathers the people of several spaces for display and words two short lines about them: how many
 * there are and who is online. Loading goes from the active memberships to one list of ids per
 * space, then to a single profile read for all those lists together, and finally back to faces and
 * counts per space. The two wording functions load nothing and work on what they are given.
 */
import { supabase } from '../backend/client.ts';
import { getLanguage } from '../i18n/language.ts';
import { tx } from '../i18n/translate.ts';
import { distinctIds } from '../records/ids.ts';
import { pluralRu } from '../text/plural.ts';
import { personDisplayName } from './names.ts';
import { fetchProfileNameRows } from './profileRows.ts';

export interface TeamFace {
  id: string;
  name: string;
  url: string | null;
}

interface TeamFaces {
  /** At most four people of each space, the owner first. */
  faces: Map<string, TeamFace[]>;
  counts: Map<string, number>;
}

const SHOWN_FACES = 4;

/** The people of several spaces with one request for members and one for profiles; never fails. */
export async function loadTeamFaces(spaces: readonly { id: string; owner_id: string | null }[]): Promise<TeamFaces> {
  if (spaces.length === 0) return { faces: new Map(), counts: new Map() };
  const { data: members } = await supabase
    .from('team_members')
    .select('workspace_id, member_id')
    .in(
      'workspace_id',
      spaces.map((space) => space.id),
    )
    .eq('status', 'active');
  const people = new Map(
    spaces.map((space) => {
      // A failed request leaves `members` null; the space then has at most its owner.
      const joined = (members ?? []).filter((member) => member.workspace_id === space.id);
      // The owner is put before the members because the cut to SHOWN_FACES keeps the front of the
      // list.
      const ids = [space.owner_id, ...joined.map((member) => member.member_id as string | null)];
      return [space.id, distinctIds(ids)];
    }),
  );
  const profiles = await fetchProfileNameRows([...people.values()].flat(), ['avatar_url']);
  const byId = new Map(profiles.map((profile) => [profile.id, profile]));
  const toFace = (id: string): TeamFace => ({
    id,
    name: personDisplayName(byId.get(id)),
    url: (byId.get(id)?.avatar_url as string | null | undefined) || null,
  });
  // The cut touches only the faces: six people give four faces and a count of 6.
  return {
    faces: new Map([...people].map(([space, ids]) => [space, ids.slice(0, SHOWN_FACES).map(toFace)])),
    counts: new Map([...people].map(([space, ids]) => [space, ids.length])),
  };
}

export function formatMemberCount(count: number): string {
  const n = Math.max(0, count);
  // English needs two forms, one for 1 and one for the rest. Russian needs three, so it goes
  // through `pluralRu`.
  if (getLanguage() === 'en') return tx(n === 1 ? '{n} участник' : '{n} участников', { n });
  return `${n} ${pluralRu(n, 'участник', 'участника', 'участников')}`;
}

/** Who of a space is online, in one line. */
export function teamOnlineLine(
  people: readonly { id: string; name: string }[],
  isOnline: (userId: string) => boolean,
): string {
  // The part before the first space stands for the person: «Анна Лесная» becomes «Анна».
  const online = people.filter((person) => isOnline(person.id)).map((person) => person.name.split(' ')[0]);
  if (online.length === 1) return tx('{name} в сети', { name: online[0] });
  if (online.length === 2) return tx('{a} и {b} в сети', { a: online[0], b: online[1] });
  if (online.length > 2) return tx('{n} в сети', { n: online.length });
  // Nobody is online, so the size of the space is told instead, and nothing at all for one person
  // or none.
  return people.length > 1 ? tx('{n} человек', { n: people.length }) : '';
}
