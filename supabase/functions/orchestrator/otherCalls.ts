import { MOVE } from '../../../src/assistant/engine/actions/meant/spokenMovement.ts';
import type { HistoryEntry } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import type { ModelCall } from '../../../src/assistant/engine/orchestrator/writtenCalls.ts';
import { normalizeText } from '../../../src/core/text/normalizeText.ts';
import { stillOffered } from './history.ts';
import type { RecordNumbers } from './recordNumbers.ts';
import type { WorkspaceRecords } from './records.ts';

type Fields = Record<string, unknown>;

/** «Памятку удали» as a task that goes: documents have their own bin. */
export function documentsAsSuch(call: ModelCall, numbers: RecordNumbers, { documents }: WorkspaceRecords): ModelCall {
  const { ids } = (call.given ?? {}) as Fields;
  const meant = [ids ?? []].flat().map((one) => numbers.idOf(String(one)) ?? one);
  const isDocuments = meant.length > 0 && meant.every((id) => documents.some((document) => document.id === id));
  return call.type === 'ARCHIVE_TASKS_BATCH' && isDocuments
    ? { type: 'UPDATE_DOCUMENTS_BATCH', given: { items: meant.map((id) => ({ id, archive: true })) } }
    : call;
}

/** «Смени название полки «Сухой склад»» as the name of an item: what the model calls it is a shelf alone. */
export function shelvesAsSuch(call: ModelCall, numbers: RecordNumbers, records: WorkspaceRecords): ModelCall {
  const { id, name_match, name } = (call.given ?? {}) as Fields;
  const written = String(id || name_match || '');
  const isCalled = (one: { id: string; name: string }) =>
    one.id === numbers.idOf(written) || normalizeText(one.name) === normalizeText(written);
  const shelf = records.assets.some(isCalled) ? undefined : records.sections.find(isCalled);
  return call.type === 'UPDATE_ASSET_DRAFT' && name && shelf
    ? { type: 'UPDATE_ASSET_SECTION_DRAFT', given: { id: shelf.id, name } }
    : call;
}

/** «Ой, не 12, а 2» to a movement that still waits for the user's word: nothing is booked yet that could be edited. */
export function offerCorrected(call: ModelCall, history: readonly HistoryEntry[]): ModelCall {
  const { id, ...changes } = (call.given ?? {}) as Fields;
  const [offer, ...others] = stillOffered(history).filter(({ type }) => type === MOVE);
  if (call.type !== 'UPDATE_INVENTORY_EVENT_DRAFT' || id || !offer || others.length > 0) return call;
  const offered = Object.entries(offer.payload ?? {}).filter(([key]) => !key.startsWith('_'));
  return { type: MOVE, given: { ...Object.fromEntries(offered), ...changes } };
}
