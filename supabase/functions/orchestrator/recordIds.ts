import { NAME_BESIDE_ID, recordFields } from '../../../src/assistant/engine/actions/namedRecords.ts';
import type { RecordKind } from '../../../src/assistant/engine/actions/table/actionSpec.ts';
import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { UUID_PATTERN } from '../../../src/core/records/ids.ts';
import { peopleCalled } from '../../../src/core/tasks/assignees/assigneeMatching.ts';
import { matchByName } from '../../../src/core/text/matchNames.ts';
import { findMoved } from '../../../src/core/warehouse/findAssets.ts';
import { kindsOf, type RecordNumbers } from './recordNumbers.ts';
import type { WorkspaceRecords } from './records.ts';

/** The records, and whose call it is. */
export interface CalledRecords extends WorkspaceRecords {
  speakerId: string;
}

const NAMES = /_(?:names?|match|title|location)$/;
/** What models call the person who is speaking. */
const SPEAKER = /^(?:я|мне|меня|себе|себя|сам[аи]?|(?:current[_ ]?)?user|me|myself|self)$/i;

/** The same action with the ids of the records that it calls by their numbers, ids or names. */
export function withRecordIds(given: ProposedAction, numbers: RecordNumbers, records: CalledRecords): ProposedAction {
  const action = withOwnKind(given, numbers, records);
  const kinds = recordFields(action);
  const resolve = (fields: ActionPayload): ActionPayload => {
    const resolved: ActionPayload = {};
    for (const [field, value] of Object.entries(fields)) {
      if (NAMES.test(field) && typeof value === 'string') resolved[field] = withNames(value, numbers, records);
      else if (!Object.hasOwn(kinds, field) || !value) resolved[field] = value;
      else if (Array.isArray(value)) resolved[field] = value.map((one) => idOf(String(one), kinds[field], fields));
      else resolved[field] = idOf(String(value), kinds[field], fields);
    }
    for (const [field, name] of NAME_BESIDE_ID) {
      const isNew = field === 'asset_id' && resolved.asset_ref;
      if (!Object.hasOwn(kinds, field) || resolved[field] || !resolved[name] || isNew) continue;
      const id = idOf(String(resolved[name]), kinds[field], resolved);
      if (id !== String(resolved[name])) resolved[field] = id;
    }
    return resolved;
  };
  const idOf = (written: string, kind: RecordKind, fields: ActionPayload): string => {
    const id = numbers.idOf(written);
    const own = id && kindsOf(records).get(id);
    if (id && own === kind) return id;
    // «Отмени приход крекеров» by the number of the crackers: their last movement.
    const moved = kind === 'inventory_events' && records.events.find(({ asset_id }) => asset_id && asset_id === id);
    if (moved) return moved.id;
    if (UUID_PATTERN.test(written)) return written;
    if (kind === 'people' && SPEAKER.test(written)) return records.speakerId;
    const called =
      kind === 'assets'
        ? findMoved(records.assets, written, placesIn(fields), records.sections)
        : recordsCalled(written, kind, records);
    return called.length === 1 ? called[0].id : written;
  };

  const payload = resolve(action.payload);
  if (Array.isArray(payload.items)) payload.items = payload.items.map(resolve);
  return { ...action, payload };
}

/** «В теплице 290 горшков» counts those that lie there; without a number the shelf is a new one. */
const placesIn = (fields: ActionPayload): ActionPayload =>
  fields.quantity === undefined ? fields : { source_location: fields.section_name, ...fields };

/** What is called by its number has a kind of its own, whatever the model calls it. */
function withOwnKind(action: ProposedAction, numbers: RecordNumbers, records: CalledRecords): ProposedAction {
  const { entity_id } = action.payload;
  const id = numbers.idOf(String(entity_id ?? '')) ?? String(entity_id);
  const kind =
    id && ({ tasks: 'task', assets: 'asset' } as Partial<Record<string, string>>)[kindsOf(records).get(id) ?? ''];
  return kind ? { ...action, payload: { ...action.payload, entity_type: kind } } : action;
}

const ONLY_NUMBERS = /^\p{L}\d{1,5}(?:, ?\p{L}\d{1,5}){0,50}$/u;

/** Numbers in place of names are read as the names that they stand for: «ч2, ч3». A shelf may well be called «Д1». */
function withNames(written: string, numbers: RecordNumbers, records: CalledRecords): string {
  if (SPEAKER.test(written)) return nameOf(records.speakerId, records) ?? written;
  const isName = [...records.assets, ...records.sections].some(({ name }) => name === written);
  if (!ONLY_NUMBERS.test(written) || isName) return written;
  const called = (number: string) => nameOf(numbers.idOf(number) ?? '', records) ?? number;
  return written.split(/, ?/).map(called).join(', ');
}

/** What a record is called. */
function nameOf(id: string, records: WorkspaceRecords): string | undefined {
  const kind = kindsOf(records).get(id);
  return kind && namesOf(kind, records).find((row) => row.id === id)?.name;
}

/** What the model says, with the records called as people call them. */
export const asPeopleRead = (text: string, numbers: RecordNumbers, records: WorkspaceRecords): string =>
  numbers.withoutNumbers(text, (id, number) =>
    records.assets.some(({ name }) => name.toLowerCase().split(' ').includes(number)) ? undefined : nameOf(id, records),
  );

/** The records of a kind, under the names that people give them; `kind` tells goods, accounts and debts apart. */
export function namesOf(
  kind: RecordKind,
  records: WorkspaceRecords,
): readonly { id: string; name: string; kind?: string | null }[] {
  const titled = ({ id, title }: { id: string; title: string }) => ({ id, name: title });
  switch (kind) {
    case 'people':
      return records.people.map(({ id, full_name }) => ({ id, name: full_name }));
    case 'assets':
      return records.assets;
    case 'asset_sections':
      return records.sections;
    case 'tasks':
      return records.tasks.map(titled);
    case 'documents':
      return records.documents.map(titled);
    case 'memory_events':
      return records.notes.map(titled);
    case 'inventory_events':
      return records.events.map(({ id, asset_name }) => ({ id, name: asset_name ?? '' }));
  }
}

function recordsCalled(name: string, kind: RecordKind, records: WorkspaceRecords): readonly { id: string }[] {
  if (kind === 'people') return peopleCalled(name, records.people, ({ full_name }) => full_name);
  return matchByName(namesOf(kind, records), name, (record) => record.name);
}
