/*
 * Builds one shared space and a person for each way of standing to it, so that a test can put the
 * same question to all of them. Everyone but the guest signs up, the owner creates the space with
 * a call of their own, and the service client then writes the other memberships straight into the
 * table. The result is keyed by role, with the service client and the id of the space beside the
 * people.
 */
import { randomUUID } from 'node:crypto';
import type { SupabaseClient } from '@supabase/supabase-js';
import { connectClient, type TestServer } from '../../server/testing/testServer.ts';
import { call, dataOf, type Person, signUp } from './people.ts';

/** How somebody can stand to a shared space. */
export const ROLES = [
  'owner',
  'editor',
  'member',
  'blindMember',
  'invited',
  'applicant',
  'former',
  'stranger',
  'guest',
] as const;
export type Role = (typeof ROLES)[number];

/** A team with its people. The blind member belongs to it but sees no section; the guest is not signed in. */
export interface Cast extends Record<Role, Person> {
  /** Has all rights. */
  service: SupabaseClient;
  spaceId: string;
}

/**
 * Owner, stranger and guest have no entry, so gatherCast inserts no row for them. `former` starts
 * as an active editor because that row is deleted again right after the insert.
 */
const MEMBERSHIPS = {
  editor: { status: 'active', can_edit: true, visible_tabs: null },
  member: { status: 'active', can_edit: false, visible_tabs: ['tasks', 'resources', 'documents', 'analytics'] },
  blindMember: { status: 'active', can_edit: false, visible_tabs: [] },
  invited: { status: 'pending', can_edit: false, visible_tabs: [] },
  applicant: { status: 'applied', can_edit: false, visible_tabs: [] },
  former: { status: 'active', can_edit: true, visible_tabs: null },
};

export async function gatherCast(server: TestServer): Promise<Cast> {
  const people = {
    ...(await signUp(server, ...ROLES.filter((role) => role !== 'guest'))),
    guest: { id: randomUUID(), client: connectClient(server) },
  };
  const service = connectClient(server, { key: server.serviceKey });
  const spaceId = await call(people.owner, 'configure_shared_workspace', { p_purpose: 'team', p_name: 'Бригада' });
  const rows = Object.entries(MEMBERSHIPS).map(([role, membership]) => ({
    workspace_id: spaceId,
    member_id: people[role as Role].id,
    ...membership,
  }));
  await dataOf(service.from('team_members').insert(rows));
  // Inserting first and deleting afterwards is what sets `former` apart from `stranger`, for whom
  // no row is ever written here.
  await dataOf(service.from('team_members').delete().eq('member_id', people.former.id));
  return { ...people, service, spaceId };
}
