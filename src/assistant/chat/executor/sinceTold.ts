import { supabase } from '../../../core/backend/client.ts';
import { applyPendingMutations } from '../../../core/offline/applyMutations.ts';
import { fetchAllQueryRows } from '../../../core/records/pagedReads.ts';
import { taskIdFromNoteVudo } from '../../../core/tasks/materials/taskNote.ts';
import { lastTold } from '../../../core/warehouse/stockItems.ts';
import { stockChange } from '../../../core/warehouse/stockVocabulary.ts';
import { loadCachedList } from '../../../core/warehouse/warehouseCache.ts';
import type { Asset, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import type { PendingAction } from '../../engine/actions/chatRecords.ts';
import { closes, taskOf } from '../../engine/actions/prepareReply.ts';
import { agreement } from '../../engine/parser/answers.ts';
import type { ThreadMessage } from '../thread/assistantThread.ts';
import type { ActionRun } from './actionRun.ts';
import { orFromDevice } from './findRecord.ts';

interface SinceTold {
  toldAt?: string;
  moved: number;
  /** Another balance was told later, whichever of the two is written first. */
  isCounted: boolean;
}

/**
 * What has become of an item since somebody told what there is of it: the card of their count may have waited for days.
 * They have counted with all that they had ordered before.
 */
export async function sinceTold(run: ActionRun, itemId: string, item: Asset | undefined): Promise<SinceTold> {
  const { session, stored, messageId, workspaceId } = run;
  const { messages } = session.thread;
  const reply = messages.findIndex(({ id }) => id === messageId);
  // «Да» agrees to what was told before, and «дальше» brings it.
  const isOrder = ({ role, content }: ThreadMessage, at: number) =>
    role === 'user' && at < reply && !agreement(content, false);
  const own = messages.findLastIndex((one, at) => isOrder(one, at) && one.content === stored.message);
  const told = own < 0 ? messages.findLastIndex(isOrder) : own;
  if (told < 0) return { moved: 0, isCounted: false };

  // What runs with its reply is no later than the steps beside it.
  const isAtOnce = stored.created_at && stored.result?.source !== 'confirm';
  const until = isAtOnce ? Date.parse(String(stored.created_at)) : Number.POSITIVE_INFINITY;
  const toldAt = messages[told].created_at;
  const isSince = (moment: string) => Date.parse(moment) > Date.parse(toldAt) && Date.parse(moment) <= until;
  const movements = await readMovements(workspaceId, itemId, toldAt);
  const next = messages.findIndex(({ role }, at) => role === 'user' && at > told);
  const known = messages
    .slice(0, next < 0 ? undefined : next)
    .flatMap(({ proposed_actions }) => proposed_actions ?? []);
  const isSeen = seenBy([...known, stored]);
  return {
    toldAt,
    moved: movements
      .filter((movement) => isSince(movement.created_at) && !isSeen(movement))
      .reduce((sum, { event_type, quantity_change }) => sum + stockChange(event_type, quantity_change), 0),
    isCounted: isSince(lastTold(item)),
  };
}

const ANY_ID = /[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}/g;

/** Tells whether a movement comes from one of these actions, which were ordered before a count or together with it. */
function seenBy(actions: readonly PendingAction[]): (movement: InventoryEvent) => boolean {
  const written = new Set(JSON.stringify(actions.map(({ payload, result }) => [payload, result])).match(ANY_ID));
  const closed = actions.filter(closes).map(taskOf);
  return ({ id, other_half_id, note }) =>
    written.has(id) || written.has(other_half_id ?? '') || closed.includes(taskIdFromNoteVudo(note));
}

/** The movements of an item since a moment, with those that this device has not sent yet. */
async function readMovements(workspaceId: string, itemId: string, since: string): Promise<InventoryEvent[]> {
  const query = () =>
    supabase
      .from('inventory_events')
      .select('*')
      .match({ workspace_id: workspaceId, asset_id: itemId })
      .gt('created_at', since)
      .order('id');
  const events = await orFromDevice(
    async () => {
      const known = { assets: [], sections: [], events: (await fetchAllQueryRows(query)) as InventoryEvent[] };
      await applyPendingMutations(workspaceId, known);
      return known.events;
    },
    () => loadCachedList(workspaceId, 'events'),
  );
  return events.filter(({ asset_id, created_at }) => asset_id === itemId && Date.parse(created_at) > Date.parse(since));
}
