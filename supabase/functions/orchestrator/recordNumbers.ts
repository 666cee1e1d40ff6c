import type { RecordKind } from '../../../src/assistant/engine/actions/table/actionSpec.ts';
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

/** As much of a name as no case ending changes. */
const NAME_BEGINNING = 3;

const NUMBER = /^[^\p{L}\d]*([\p{L}4])(\d{1,5})(?![\p{L}\d])/u;

/** What kind of record each id names. */
export function kindsOf(records: WorkspaceRecords): ReadonlyMap<string, RecordKind> {
  const { people, assets, sections, tasks, events, documents, notes } = records;
  const lists = {
    people,
    assets,
    asset_sections: sections,
    tasks,
    inventory_events: events,
    documents,
    memory_events: notes,
  };
  return new Map(
    Object.entries(lists).flatMap(([kind, rows]) =>
      rows.map(({ id }): [string, RecordKind] => [id, kind as RecordKind]),
    ),
  );
}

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

  /** People know no numbers: «Глазурь синяя (с4)» and «с1 Долг за рассаду» need none, «Брал ч2» says the name. */
  withoutNumbers(text: string, nameOf: (id: string, number: string) => string | undefined): string {
    const name = (number: string) => nameOf(this.ids.get(number) ?? '', number);
    return text
      .replace(/ ?[([](\p{Ll}\d{1,5})[)\]]/gu, (found, number) => (name(number) ? '' : found))
      .replace(/(?<![\p{L}\d])(\p{Ll}\d{1,5})(?![\p{L}\d])(:? )?/gu, (found, number, gap = '', at, whole) => {
        const called = name(number);
        if (!called) return found;
        const next = whole.slice(at + found.length).replace(/^[«"]/, '');
        return next.startsWith(called.slice(0, NAME_BEGINNING)) ? '' : called + gap;
      });
  }

  /** Also of «[т4]» and «т4 Покрасить забор». */
  idOf(written: string): string | undefined {
    const [, letter = '', digits] = written.toLowerCase().match(NUMBER) ?? [];
    return this.ids.get((LOOKALIKES[letter] ?? letter) + digits);
  }
}
