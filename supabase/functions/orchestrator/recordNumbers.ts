import type { RecordKind } from '../../../src/assistant/engine/actions/table/actionSpec.ts';
import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { UUID_PATTERN } from '../../../src/core/records/ids.ts';
import { isNameOf } from '../../../src/core/tasks/assignees/assigneeMatching.ts';
import { matchByName } from '../../../src/core/text/matchNames.ts';
import { findAssets } from '../../../src/core/warehouse/findAssets.ts';
import { recordFields } from './namedRecords.ts';
import type { WorkspaceRecords } from './records.ts';

/** The letter before a record's number: «т4» is a task. */
const LETTERS: Record<RecordKind, string> = {
  people: 'ч',
  assets: 'с',
  asset_sections: 'р',
  tasks: 'т',
  inventory_events: 'о',
  documents: 'д',
  memory_events: 'ф',
};

/** Keyboards and models mix up letters that look alike. */
const LOOKALIKES: Record<string, string> = { c: 'с', t: 'т', o: 'о', p: 'р', d: 'д', f: 'ф', '4': 'ч' };

const NUMBER = /^[^\p{L}\d]*([\p{L}4])(\d{1,5})(?![\p{L}\d])/u;

/** Short numbers in place of UUIDs: they cost less, and a small model copies them without a slip. */
export class RecordNumbers {
  private readonly byId = new Map<string, string>();
  private readonly ids = new Map<string, string>();
  private readonly counts = new Map<RecordKind, number>();

  numberOf(kind: RecordKind, id: string): string {
    const known = this.byId.get(id);
    if (known) return known;
    const count = (this.counts.get(kind) ?? 0) + 1;
    const number = LETTERS[kind] + count;
    this.counts.set(kind, count);
    this.byId.set(id, number);
    this.ids.set(number, id);
    return number;
  }

  /** The number of a record that is listed. */
  known(id: string): string | undefined {
    return this.byId.get(id);
  }

  /** Also of «[т4]» and «т4 Покрасить забор». */
  idOf(written: string): string | undefined {
    const [, letter = '', digits] = written.toLowerCase().match(NUMBER) ?? [];
    return this.ids.get((LOOKALIKES[letter] ?? letter) + digits);
  }
}

/** The same action with the ids of the records that it means, whether the model has given numbers, ids or names. */
export function withRecordIds(
  action: ProposedAction,
  numbers: RecordNumbers,
  records: WorkspaceRecords,
): ProposedAction {
  const kinds = recordFields(action);
  const resolve = (fields: ActionPayload): ActionPayload =>
    Object.fromEntries(
      Object.entries(fields).map(([field, value]) => {
        if (NAMES.test(field) && typeof value === 'string') return [field, withNames(value, numbers, records)];
        if (!Object.hasOwn(kinds, field) || !value) return [field, value];
        const idOf = (written: unknown) => findId(String(written), kinds[field], numbers, records);
        return [field, Array.isArray(value) ? value.map(idOf) : idOf(value)];
      }),
    );
  const payload = resolve(action.payload);
  if (Array.isArray(payload.items)) payload.items = payload.items.map(resolve);
  return { ...action, payload };
}

const NAMES = /_(?:names?|match|title|location)$/;

const ONLY_NUMBERS = /^\p{L}\d{1,5}(?:, ?\p{L}\d{1,5}){0,50}$/u;

/** Numbers in place of names are read as the names that they stand for: «ч2, ч3». A shelf may well be called «Д1». */
function withNames(written: string, numbers: RecordNumbers, records: WorkspaceRecords): string {
  const named = [...records.assets, ...records.sections];
  if (!ONLY_NUMBERS.test(written) || named.some(({ name }) => name === written)) return written;
  const titled = [...records.tasks, ...records.documents];
  const nameOf = (number: string): string => {
    const id = numbers.idOf(number);
    const isMeant = (record: { id: string }) => record.id === id;
    return (
      named.find(isMeant)?.name ?? titled.find(isMeant)?.title ?? records.people.find(isMeant)?.full_name ?? number
    );
  };
  return written.split(/, ?/).map(nameOf).join(', ');
}

function findId(written: string, kind: RecordKind, numbers: RecordNumbers, records: WorkspaceRecords): string {
  const known = numbers.idOf(written);
  if (known || UUID_PATTERN.test(written)) return known ?? written;
  const hits = recordsNamed(written, kind, records);
  return hits.length === 1 ? hits[0].id : written;
}

function recordsNamed(name: string, kind: RecordKind, records: WorkspaceRecords): { id: string }[] {
  switch (kind) {
    case 'people':
      return records.people.filter(({ full_name }) => isNameOf(name, full_name));
    case 'assets':
      return findAssets(records.assets, name);
    case 'asset_sections':
      return matchByName(records.sections, name, (section) => section.name);
    case 'tasks':
      return matchByName(records.tasks, name, ({ title }) => title);
    case 'documents':
      return matchByName(records.documents, name, ({ title }) => title);
    case 'memory_events':
      return matchByName(records.notes, name, ({ title }) => title);
    default:
      return [];
  }
}
