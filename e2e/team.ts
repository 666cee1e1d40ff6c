import type { Page } from 'playwright-core';
import type { SignedUpUser } from '../server/testing/testServer.ts';
import { makeTeam } from '../supabase/tests/people.ts';
import type { Journeys, OpenOptions } from './journey.ts';

export interface Team {
  id: string;
  anna: SignedUpUser;
  petr: SignedUpUser;
}

/** Анна's team, in which Пётр sees every section and, if he may, changes its records. */
export async function gatherTeam(journeys: Journeys, { canEdit = false } = {}): Promise<Team> {
  const [anna, petr] = await Promise.all([
    journeys.signUp({ name: 'Анна Крылова' }),
    journeys.signUp({ name: 'Пётр Соколов' }),
  ]);
  const [owner, member] = [anna, petr].map(({ user, client }) => ({ id: user.id, client }));
  const id = await makeTeam(owner!, member!);
  const rights = { visible_tabs: null, can_edit: canEdit };
  await journeys.server.database.query(
    'update public.team_members set visible_tabs = $1, can_edit = $2 where workspace_id = $3',
    [rights.visible_tabs, rights.can_edit, id],
  );
  return { id, anna, petr };
}

/** The work area of the team, on the device of one of its people. */
export async function openWork(
  journeys: Journeys,
  team: Team,
  user: SignedUpUser,
  options: OpenOptions = {},
): Promise<Page> {
  const page = await journeys.open({ ...options, user, workspaceId: team.id });
  await page.locator('[data-tour="app-dock"]').getByRole('button').nth(2).click();
  return page;
}
