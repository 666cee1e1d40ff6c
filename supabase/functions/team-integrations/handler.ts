/*
 * Takes a request to list, verify, save, pause, resume or sync a workspace's connections and
 * passes it through a fixed order of checks: a signed-in caller, a well-formed order, then the
 * right to that workspace. Only after these does carryOut run the action, and its result goes back
 * as JSON. A failed check throws a Refusal with its own status inside the answering wrapper.
 */
import * as v from 'valibot';
import { answering, Refusal } from '../_shared/answers.ts';
import { answerOf, signedInCaller } from '../_shared/backend.ts';
import { connectTo } from '../_shared/exchange/connectTo.ts';
import { ExchangeFailure } from '../_shared/exchange/otherSystem.ts';
import type { Reach } from '../_shared/outsideFetch.ts';
import { readJson } from '../_shared/readBody.ts';
import { readConnectionForm } from './connectionForm.ts';
import { listConnections, saveConnection, switchConnection } from './connections.ts';

const REQUEST_LIMIT = 64 * 1024;

const Id = v.pipe(v.string(), v.uuid());
/**
 * The first variant is loose because the form's fields travel beside action and must survive
 * parsing for readConnectionForm; v.object in the second drops unknown keys.
 */
const Order = v.variant('action', [
  v.looseObject({ action: v.picklist(['list', 'verify', 'save']), workspaceId: Id }),
  v.object({ action: v.picklist(['pause', 'resume', 'sync']), workspaceId: Id, id: Id }),
]);

/** Connections of a team to 1C and Bitrix24, for its owner alone. The job `exchange` runs them. */
export const handleWithin = (reach?: Reach) =>
  answering(async (request) => {
    const caller = await signedInCaller(request);
    if (!caller) throw new Refusal(401, 'Войдите в аккаунт, чтобы настроить обмен.');
    const order = v.safeParse(Order, await readJson(request, REQUEST_LIMIT));
    if (!order.success) throw new Refusal(400, 'Запрос не поддерживается.');
    const isOwner = await answerOf(caller.backend.rpc('can_exchange', { p_workspace_id: order.output.workspaceId }));
    if (!isOwner) throw new Refusal(403, 'Обмен настраивает владелец команды.');
    try {
      // Response.json throws on undefined, so an action without a result answers with an empty
      // object.
      return Response.json((await carryOut(order.output, caller.user.id, reach)) ?? {});
    } catch (failure) {
      // An ExchangeFailure reaches the caller as a 400 with its own message; other errors pass on
      // unchanged.
      throw failure instanceof ExchangeFailure ? new Refusal(400, failure.message) : failure;
    }
  });

export const handle = handleWithin();

async function carryOut(order: v.InferOutput<typeof Order>, userId: string, reach?: Reach) {
  switch (order.action) {
    case 'list':
      return { connections: await listConnections(order.workspaceId) };
    case 'verify':
      return connectTo(readConnectionForm(order), reach).verify();
    case 'save':
      return saveConnection(order.workspaceId, userId, readConnectionForm(order));
    default:
      return switchConnection(order.workspaceId, order.id, order.action);
  }
}
