import type { SupabaseClient } from '@supabase/supabase-js';
import { type SignedUpUser, signUpUser, type TestServer } from '../../server/testing/testServer.ts';

export interface Person {
  id: string;
  client: SupabaseClient;
}

/** Signs these people up under these names. */
export async function signUp<Name extends string>(server: TestServer, ...names: Name[]): Promise<Record<Name, Person>> {
  const people = await Promise.all(names.map((name) => signUpUser(server, { name })));
  return Object.fromEntries(people.map((person, index) => [names[index], personOf(person)])) as Record<Name, Person>;
}

function personOf({ user, client }: SignedUpUser): Person {
  return { id: user.id, client };
}

interface Answer<Data> {
  data: Data;
  error: { message: string } | null;
}

/** What a request brought; its error fails the test. */
export async function dataOf<Data>(request: PromiseLike<Answer<Data>>): Promise<NonNullable<Data>> {
  const { data, error } = await request;
  if (error) throw new Error(error.message);
  return data as NonNullable<Data>;
}

/** How a request was refused; undefined when it went through. */
export async function refusalOf(request: PromiseLike<Answer<unknown>>): Promise<string | undefined> {
  return (await request).error?.message;
}

export async function call<Result = string>(person: Person, procedure: string, values: object = {}): Promise<Result> {
  return (await dataOf(person.client.rpc(procedure, values))) as Result;
}

/** The owner's team, which the others join as the product has it: by invitation. */
export async function makeTeam(owner: Person, ...members: Person[]): Promise<string> {
  const team = await call(owner, 'configure_shared_workspace', { p_purpose: 'team', p_name: 'Стройка' });
  for (const member of members) {
    const { invite_code } = await dataOf(
      member.client.from('profiles').select('invite_code').eq('id', member.id).single(),
    );
    const invitation = await call(owner, 'invite_team_member', { p_invite_code: invite_code, p_workspace_id: team });
    await call(member, 'accept_team_invite', { p_invite_id: invitation });
  }
  return team;
}
