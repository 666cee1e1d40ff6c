import type { RecordKind } from '../../../src/assistant/engine/actions/table/actionSpec.ts';
import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { isMoneyAccount } from '../../../src/core/money/ledger.ts';
import { UUID_PATTERN } from '../../../src/core/records/ids.ts';
import { isNameOf } from '../../../src/core/tasks/assignees/assigneeMatching.ts';
import { matchByName, nameStems, roughStem } from '../../../src/core/text/matchNames.ts';
import { normalizeText } from '../../../src/core/text/normalizeText.ts';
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

/** The records, and who speaks of them in which words. */
export interface SpokenRecords extends WorkspaceRecords {
  said: string;
  /** What the person said before. */
  earlier: string;
  speakerId: string;
  /** With several calls nobody can say which record belongs to which. */
  isOnlyCall: boolean;
}

/** The same action with the ids of the records that it means, whether the model has given numbers, ids or names. */
export function withRecordIds(action: ProposedAction, numbers: RecordNumbers, records: SpokenRecords): ProposedAction {
  const kinds = recordFields(action);
  let isGuessed = false;
  const idOf = (written: string, field: string): string => {
    const kind = kinds[field];
    const id = findId(written, kind, numbers, records);
    const isMadeUp = id === written && MADE_UP.test(id);
    const isOther = SUBJECT.test(field) && numbers.idOf(written) === id && isUnsaid(id, kind, records);
    const meant = isMadeUp || isOther ? recordSaid(kind, records, isOther ? id : undefined) : undefined;
    isGuessed ||= meant !== undefined;
    return meant ?? id;
  };
  const resolve = (fields: ActionPayload): ActionPayload => {
    const resolved = Object.fromEntries(
      Object.entries(fields).map(([field, value]) => {
        if (NAMES.test(field) && typeof value === 'string') return [field, withNames(value, numbers, records)];
        if (!Object.hasOwn(kinds, field) || !value) return [field, value];
        const one = (written: unknown) => idOf(String(written), field);
        return [field, Array.isArray(value) ? value.map(one) : one(value)];
      }),
    );
    for (const [field, shownAs] of BESIDE_ID) {
      const isNamed = Object.hasOwn(kinds, field) && !resolved[field] && resolved[shownAs];
      const named = isNamed ? recordsNamed(String(resolved[shownAs]), kinds[field], records) : [];
      if (named.length === 1) resolved[field] = named[0].id;
    }
    return resolved;
  };
  const payload = resolve(action.payload);
  if (Array.isArray(payload.items)) payload.items = payload.items.map(resolve);
  if (payload.search) {
    const search = String(payload.search);
    if (payload.entity === 'assets' && isOnlyInNotes(search, records)) payload.entity = 'inventory_events';
    payload.search = searchedFor(search, payload.entity, records);
  }
  return { ...action, payload: isGuessed ? { ...payload, _to_confirm: true } : payload };
}

/** «т41», "12", "task_7": no name, and no record has it. */
const MADE_UP = /^(?!.*-.*-)(?:\p{L}{0,2}[-_ #№]?\d{1,6}|[a-z_]{1,20}\d{1,6})$/iu;

const NAMES = /_(?:names?|match|title|location)$/;

/** The field that says what the order is about. */
const SUBJECT = /^(?:ids?|asset_id|entity_id)$/;

/** The one record that a name means is known by its id from here on. Movements ask by themselves which card they mean. */
const BESIDE_ID = [
  ['id', 'title_match'],
  ['id', 'name_match'],
  ['debt_asset_id', 'debt_name'],
  ['cash_asset_id', 'cash_name'],
] as const;

/** What models call the person who is speaking. */
const SPEAKER =
  /^(?:я|мне|меня|мной|себе|себя|сам[аи]?|(?:текущий )?пользователь|(?:current[_ ]?)?user|me|myself|self|speaker)$/i;

const ONLY_NUMBERS = /^\p{L}\d{1,5}(?:, ?\p{L}\d{1,5}){0,50}$/u;

/** Numbers in place of names are read as the names that they stand for: «ч2, ч3». A shelf may well be called «Д1». */
function withNames(written: string, numbers: RecordNumbers, records: SpokenRecords): string {
  if (SPEAKER.test(written)) return records.people.find(({ id }) => id === records.speakerId)?.full_name ?? written;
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

function findId(written: string, kind: RecordKind, numbers: RecordNumbers, records: SpokenRecords): string {
  const known = numbers.idOf(written);
  if (known || UUID_PATTERN.test(written)) return known ?? written;
  if (kind === 'people' && SPEAKER.test(written)) return records.speakerId;
  const hits = recordsNamed(written, kind, records);
  return hits.length === 1 ? hits[0].id : written;
}

const SEARCHED: Record<string, RecordKind> = {
  assets: 'assets',
  inventory_events: 'assets',
  tasks: 'tasks',
  documents: 'documents',
};

/** A search compares letters, and «рабизина» stands in no name: the word as the records have it. */
function searchedFor(search: string, entity: unknown, records: SpokenRecords): string {
  const kind = SEARCHED[String(entity)];
  if (!kind) return search;
  const names = namesOf(kind, records).map(({ name }) => normalizeText(name));
  const forms = [normalizeText(search), roughStem(search), nameStems(search)];
  const written = forms.find((form) => form.length >= 3 && names.some((name) => name.includes(form)));
  if (written) return written === forms[0] ? search : written;
  const hits = recordsNamed(search, kind, records);
  return (hits.length === 1 && namesOf(kind, records).find(({ id }) => id === hits[0].id)?.name) || forms[1];
}

/** «Сколько отдали ветеринару?»: no item is called so, but money went there. */
function isOnlyInNotes(search: string, { assets, events }: SpokenRecords): boolean {
  const isNoted = events.some(({ note }) => normalizeText(note).includes(roughStem(search)));
  return isNoted && findAssets(assets, search).length === 0;
}

const sharedWords = (name: string, text: string): number => {
  const said = new Set(nameStems(text).split(' '));
  return nameStems(name)
    .split(' ')
    .filter((word) => word.length >= 3 && said.has(word)).length;
};

/** A small model takes the number of the next line: the person has said no word of that record's name. */
function isUnsaid(id: string, kind: RecordKind, records: SpokenRecords): boolean {
  const record = namesOf(kind, records).find((one) => one.id === id);
  return records.isOnlyCall && Boolean(record && !soundsLike(record.name, `${records.said} ${records.earlier}`));
}

/** «Яиц» and «Яйца», «сап» and «Сапборд» begin alike: that a name was said is easily believed. */
function soundsLike(name: string, text: string): boolean {
  const beginnings = (words: string) =>
    (normalizeText(words).match(/[\p{L}\d]{3,}/gu) ?? []).map((word) => word.replaceAll('й', 'и').slice(0, 3));
  const said = beginnings(text);
  return beginnings(name).some((beginning) => said.includes(beginning));
}

/** The one record that the person's own words name, of the same sort as the one that a model took in its place. */
function recordSaid(kind: RecordKind, records: SpokenRecords, taken?: string): string | undefined {
  const isMoney = (id: string) => records.assets.some((item) => item.id === id && isMoneyAccount(item));
  const scores = namesOf(kind, records)
    .filter(({ id }) => !taken || isMoney(id) === isMoney(taken))
    .map(({ id, name }) => ({ id, score: sharedWords(name, records.said) }));
  const most = Math.max(1, ...scores.map(({ score }) => score));
  const best = scores.filter(({ score }) => score === most);
  return best.length === 1 ? best[0].id : undefined;
}

function namesOf(kind: RecordKind, records: WorkspaceRecords): { id: string; name: string }[] {
  const titled = ({ id, title }: { id: string; title: string }) => ({ id, name: title });
  switch (kind) {
    case 'people':
      return [];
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

function recordsNamed(name: string, kind: RecordKind, records: WorkspaceRecords): { id: string }[] {
  if (kind === 'people') return records.people.filter(({ full_name }) => isNameOf(name, full_name));
  if (kind === 'assets') return findAssets(records.assets, name);
  return matchByName(namesOf(kind, records), name, (record) => record.name);
}
