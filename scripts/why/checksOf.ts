/*
 * Collects what speaks against one call of a language model, judged by the records of `SHOP`.
 * `readCall` turns the call into an action or into faults, the ids that the action names are
 * looked up among the records, and `doubtsOf` weighs the action against the words. All three kinds
 * of finding come back as lines of text, the faults first.
 */
import { doubtsOf } from '../../src/assistant/engine/orchestrator/doubts.ts';
import { modelTools } from '../../src/assistant/engine/orchestrator/modelTools.ts';
import { readCall } from '../../src/assistant/engine/orchestrator/readCall.ts';
import { onlyAsks } from '../../src/assistant/engine/orchestrator/said.ts';
import type { ModelCall } from '../../src/assistant/engine/orchestrator/writtenCalls.ts';
import { SHOP } from '../../src/assistant/engine/testing/shop.ts';
import { judged } from '../../supabase/functions/orchestrator/judged.ts';
import { namedRecords } from '../../supabase/functions/orchestrator/namedRecords.ts';
import { withRecordIds } from '../../supabase/functions/orchestrator/recordIds.ts';
import { kindsOf, RecordNumbers } from '../../supabase/functions/orchestrator/recordNumbers.ts';
import type { WorkspaceRecords } from '../../supabase/functions/orchestrator/records.ts';

const ANNA = { userId: 'anna', workspaceId: 'ws', isTeam: true, isOwner: true, canEdit: true, visibleTabs: null };

/** What would send a language model's call back after these words, each behind the name of its check. */
export function checksOf(text: string, call: ModelCall): string[] {
  const { assets, sections, events, timeZone = '' } = SHOP;
  const nothing = { tasks: [], documents: [], notes: [], people: [], slang: [] };
  const records = { assets, sections, events, ...nothing } as unknown as WorkspaceRecords;
  const called = { ...records, timeZone, speakerId: 'anna' };
  const { type } = call;
  // Without an action only the faults are told, since both later checks need one to look at.
  const { action, faults } = readCall(call, modelTools(ANNA), { timeZone }, (one) =>
    withRecordIds(one, new RecordNumbers(), called),
  );
  // The one sentence serves as the text, as what was spoken and as what was read, so these never
  // differ here.
  const heard = {
    text,
    isQuestion: onlyAsks(text),
    spoken: text,
    read: text,
    people: new Set<string>(),
    isUnderstood: true,
  };
  const said = { ...heard, currency: 'RUB' as const, timeZone };
  const doubts = action ? doubtsOf(action, { actions: [action], said, records: judged(records, null) }) : [];
  // An id that belongs to no record is reported under a check of its own, named `id`.
  const unknown = (action ? namedRecords(action) : [])
    .filter(({ id }) => !kindsOf(records).has(id))
    .map(({ id }) => ({ check: 'id', told: `${type}: записи «${id}» нет` }));
  return [...faults, ...unknown, ...doubts].map(({ check, told }) => `${check}: ${told}`);
}
