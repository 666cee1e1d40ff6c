import type { SupabaseClient } from '@supabase/supabase-js';
import { answering, Refusal } from '../_shared/answers.ts';
import { answerOf, type SignedInCaller, serviceBackend, signedInCaller } from '../_shared/backend.ts';
import { readJson } from '../_shared/readBody.ts';
import { readTicket, type TicketForm } from './readTicket.ts';

const REQUEST_LIMIT = 40 * 1024 * 1024;
const HOURLY_LIMIT = 10;

/** Takes a letter to support. The mail itself goes out later, since the person waits for the number only. */
export const handle = answering(async (request) => {
  const caller = await signedInCaller(request);
  if (!caller) throw new Refusal(401, 'Войдите в аккаунт, чтобы написать в поддержку.');
  const form = readTicket(await readJson(request, REQUEST_LIMIT, caller));
  const backend = serviceBackend();
  const number = (await knownNumber(backend, caller, form)) ?? (await storeTicket(backend, caller, form));
  return Response.json({ ok: true, ticketId: `D-${number}` });
});

/** The same form arrives again when its answer got lost. */
async function knownNumber(backend: SupabaseClient, { user }: SignedInCaller, { id }: TicketForm) {
  const { data } = await backend
    .from('support_tickets')
    .select('number')
    .eq('user_id', user.id)
    .eq('id', id)
    .maybeSingle()
    .throwOnError();
  return data?.number as number | undefined;
}

async function storeTicket(backend: SupabaseClient, caller: SignedInCaller, form: TicketForm): Promise<number> {
  await refuseFlood(backend, caller);
  // Files first: a ticket in the table is complete and may be mailed.
  const files = await storeFiles(backend, caller, form);
  const { id, topic, contact, message, diagnostics } = form;
  const { data, error } = await backend
    .from('support_tickets')
    .upsert(
      { user_id: caller.user.id, id, topic, contact, message, diagnostics, files, ...(await spaceOf(caller, form)) },
      { onConflict: 'user_id,id', ignoreDuplicates: true },
    )
    .select('number');
  if (error) {
    // Unless the same form, sent twice at once, was stored by the other request.
    const isStored = await knownNumber(backend, caller, form);
    if (!isStored) await backend.storage.from('support').remove(files.map(({ path }) => path));
    throw error;
  }
  await backend.rpc('wake_job', { p_job: 'mail' });
  // Nothing comes back when the same form, sent twice at once, was stored by the other request.
  return data[0]?.number ?? (await knownNumber(backend, caller, form));
}

/** Counts the letter before its files are stored: many at once would otherwise all pass. */
async function refuseFlood(backend: SupabaseClient, { user }: SignedInCaller): Promise<void> {
  const limits = { p_hourly: HOURLY_LIMIT, p_daily: 24 * HOURLY_LIMIT };
  const fits = await answerOf(backend.rpc('count_use', { p_user_id: user.id, p_what: 'support', ...limits }));
  if (!fits) throw new Refusal(429, 'Слишком много обращений. Попробуйте через час.');
}

async function storeFiles(backend: SupabaseClient, { user }: SignedInCaller, { id, files }: TicketForm) {
  return Promise.all(
    files.map(async ({ name, content }, index) => {
      const path = `${user.id}/${id}/${index + 1}`;
      const { error } = await backend.storage.from('support').upload(path, content, { upsert: true });
      if (error) throw new Error(error.message);
      return { name, path };
    }),
  );
}

/** The space that the letter is about, as far as the person belongs to it. */
async function spaceOf({ backend }: SignedInCaller, { workspaceId }: TicketForm) {
  if (!workspaceId) return {};
  const { data: isMember } = await backend.rpc('is_workspace_member', { p_workspace_id: workspaceId });
  if (!isMember) return {};
  const { data } = await backend.from('workspaces').select('name').eq('id', workspaceId).maybeSingle();
  return data ? { workspace_id: workspaceId, workspace_name: data.name } : {};
}
