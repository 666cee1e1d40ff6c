import { isPaidFrom } from '../../../src/assistant/engine/actions/meant/accountPlaces.ts';
import { guessed } from '../../../src/assistant/engine/actions/meant/doubt.ts';
import {
  listenExactly,
  listenTo,
  type Named,
  recordsHeard,
  saysAll,
  saysExactly,
  saysHalf,
} from '../../../src/assistant/engine/actions/meant/heard.ts';
import { wordsOfThings } from '../../../src/assistant/engine/actions/meant/peopleNamed.ts';
import { shelfCalled } from '../../../src/assistant/engine/actions/meant/shelves.ts';
import { saidAmounts } from '../../../src/assistant/engine/actions/meant/spokenAmounts.ts';
import { listenToTitles } from '../../../src/assistant/engine/actions/meant/titlesHeard.ts';
import { RENAMES } from '../../../src/assistant/engine/actions/meant/withoutUnsaid.ts';
import type { RecordKind } from '../../../src/assistant/engine/actions/table/actionSpec.ts';
import { specOf } from '../../../src/assistant/engine/actions/table/actions.ts';
import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { spokenUnit, unitOfWord } from '../../../src/assistant/engine/parser/stock/units.ts';
import { wordsInstead } from '../../../src/assistant/engine/parser/wordsInstead.ts';
import { UUID_PATTERN } from '../../../src/core/records/ids.ts';
import { peopleCalled } from '../../../src/core/tasks/assignees/assigneeMatching.ts';
import { normalizeTaskStatus, TASK_STATUSES } from '../../../src/core/tasks/taskVocabulary.ts';
import { matchByName } from '../../../src/core/text/matchNames.ts';
import { normalizeForMatch } from '../../../src/core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../src/core/text/numerals.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import { findAssets, findSection } from '../../../src/core/warehouse/findAssets.ts';
import { recordFields } from './namedRecords.ts';
import { queryAsAsked } from './queryAsAsked.ts';
import { deadlineText } from './recordLines.ts';
import { kindsOf, type RecordNumbers } from './recordNumbers.ts';
import type { WorkspaceRecords } from './records.ts';

/** The records, and who speaks of them in which words. */
export interface SpokenRecords extends WorkspaceRecords {
  said: string;
  /** The person's last messages before that. */
  earlier: string;
  timeZone: string;
  /** All that the last messages say, and their files. */
  heard: string;
  /** Pictures may show what no words name. */
  hasPictures: boolean;
  speakerId: string;
  /** What all calls of the answer name. */
  called: ReadonlySet<string>;
}

/** The same action with the ids of the records that it means, whether the model has given numbers, ids or names. */
export function withRecordIds(given: ProposedAction, numbers: RecordNumbers, records: SpokenRecords): ProposedAction {
  const action = withOwnKind(given, numbers, records);
  const { type } = action;
  const kinds = recordFields(action);
  const hints: string[] = [];
  const unsure: string[] = [];
  const idOf = (written: string, field: string, isOnly = true): string => {
    const id = findId(written, kinds[field], numbers, records);
    // «Все, кроме отчёта»: of a list the words may name what is not in it.
    if (!SUBJECT.test(field) || !isOnly) return id;
    const { meant, hint } = recordMeant(id, kinds[field], records, MONEY_KIND[field]);
    if (hint) hints.push(`${field}: ${hint}`);
    if (hint || (!records.hasPictures && isUnsaid(id, kinds[field], records))) unsure.push(field);
    return meant;
  };
  // What is renamed is there.
  const isThere = says(records.said, RENAMES);
  const resolve = (fields: ActionPayload): ActionPayload => {
    const resolved = Object.fromEntries(
      Object.entries(fields).map(([field, value]) => {
        if (NAMES.test(field) && typeof value === 'string') {
          const named = withNames(value, numbers, records);
          if (field === 'section_name') return [field, shelfCalled(named, records.sections)?.name ?? named];
          return [field, NAMES_PEOPLE.test(field) ? wholeNames(named, records) : named];
        }
        if (!Object.hasOwn(kinds, field) || !value) return [field, value];
        const one = (written: unknown, isOnly?: boolean) => idOf(String(written), field, isOnly);
        return [field, Array.isArray(value) ? value.map((each) => one(each, value.length === 1)) : one(value)];
      }),
    );
    const canBeNew = !isThere && Boolean(action.payload.create_if_missing || fields.create_if_missing);
    for (const [field, shownAs] of canBeNew ? [] : BESIDE_ID) {
      if (!Object.hasOwn(kinds, field) || resolved[field] || !resolved[shownAs]) continue;
      const id = idOf(String(resolved[shownAs]), field);
      // Of other kinds only the newest are known here.
      if (id !== resolved[shownAs] || ALL_KNOWN.includes(kinds[field])) resolved[field] = id;
    }
    return resolved;
  };
  const payload = resolve(action.payload);
  const due = records.tasks.find(({ id }) => id === payload.id)?.due_date;
  // «В 11, поставь время» keeps the task's own day.
  if (due && /^\d{1,2}:\d{2}$/.test(String(payload.due_date)))
    payload.due_date = `${deadlineText(due, records.timeZone).slice(0, 10)} ${payload.due_date}`;
  if (Array.isArray(payload.items))
    payload.items = payload.items.map((one) => withoutOwnName(resolve(one), kinds.id, records));
  if (type === 'QUERY_WORKSPACE') return { ...action, payload: queryAsAsked(payload, records) };

  for (const [field, ...names] of subjectsOf(type)) {
    const isNamed = [field, ...names].some((one) => payload[one]);
    const id = isNamed ? '' : idOf('', field) || (kinds[field] === 'inventory_events' && correctedBy(records)) || '';
    if (id) payload[field] = id;
  }
  const marks = {
    ...(unsure.length > 0 && { _to_confirm: true }),
    ...(hints.length > 0 && { _hint: hints.join('; ') }),
  };
  return { ...action, payload: { ...withoutOwnName(payload, kinds.id, records), ...marks } };
}

/** «Пылесос в ремонте» as the status of a task: what is called by its number or name has a kind of its own. */
function withOwnKind(action: ProposedAction, numbers: RecordNumbers, records: SpokenRecords): ProposedAction {
  const { entity_id } = action.payload;
  if (!entity_id) return action;
  const isOne = (kind: RecordKind) => {
    const found = findId(String(entity_id), kind, numbers, records);
    return namesOf(kind, records).some(({ id }) => id === found);
  };
  const [isTask, isAsset] = [isOne('tasks'), isOne('assets')];
  if (isTask === isAsset) return action;
  // «Задачу с литаврами на паузу» by the number of the drums
  const called = isAsset && says(records.said, OF_TASK) ? recordsHeard(namesOf('tasks', records), records.said) : [];
  if (called.length === 1)
    return { ...action, payload: { ...action.payload, entity_type: 'task', entity_id: called[0].id } };
  const meant = { ...action, payload: { ...action.payload, entity_type: isTask ? 'task' : 'asset' } };
  if (!isTask || normalizeTaskStatus(String(action.payload.proposed_status))) return meant;
  // «Печку починили» as a stove that works again: what was to be done is done.
  const proposed_status = action.payload.proposed_status === 'available' ? 'done' : 'in_progress';
  return guessed({ ...meant, payload: { ...meant.payload, proposed_status } }, TASK_STATUS);
}

const OF_TASK = russian`\<задач[аеиу]\>`;
const TASK_STATUS = `proposed_status задачи: одно из ${TASK_STATUSES.join(', ')}`;

/** Models repeat the name of what they change, and the unit it was counted in: «м500, 31 мешок» is no new name. */
function withoutOwnName(payload: ActionPayload, kind: RecordKind | undefined, records: SpokenRecords): ActionPayload {
  const own = kind && namesOf(kind, records).find(({ id }) => id === payload.id)?.name;
  const isRenamed = says(records.said, RENAMES);
  const pointsAtIt = (field: string, value: unknown) =>
    /^(?:title|name)$/.test(field)
      ? value === own ||
        saysAll(String(payload.title_match ?? payload.name_match ?? ''), String(value)) ||
        (!isRenamed && saysAll(own ?? '', String(value)))
      : field === 'unit' && !says(records.said, OTHER_UNIT);
  return Object.fromEntries(Object.entries(payload).filter(([field, value]) => !own || !pointsAtIt(field, value)));
}

const OTHER_UNIT = russian`\<(?:единиц|измеря|(?:вести|веди|считать|считай|учитывай) (?:[а-яё]{1,20} ){0,2}в\>)`;

/** The fields that have to name the records of such an action, each with what may stand in its place. */
function subjectsOf(type: string): (readonly string[])[] {
  if (type === 'CREATE_INVENTORY_EVENT_DRAFT') return [['asset_id', 'asset_name', 'asset_ref']];
  const needs = specOf(type)?.schema.needs.filter(([field]) => SUBJECT.test(field)) ?? [];
  return needs.map((group) => [...group, 'items']);
}

/** Which sort of money such a field names. */
const MONEY_KIND: Record<string, string> = { debt_asset_id: 'debt', cash_asset_id: 'account' };

const NAMES = /_(?:names?|match|title|location)$/;
const NAMES_PEOPLE = /^(?:assignee_names?|member_name|.*_location)$/;

/** The fields that say what the order is about. */
const SUBJECT = /^(?:ids?|entity_id|(?:[a-z]+_)?asset_id)$/;

/** The one record that a name means is known by its id from here on. Movements ask by themselves which card they mean. */
const BESIDE_ID = [
  ['id', 'title_match'],
  ['id', 'name_match'],
  ['debt_asset_id', 'debt_name'],
  ['cash_asset_id', 'cash_name'],
  ['member_id', 'member_name'],
] as const;

const ALL_KNOWN: readonly RecordKind[] = ['tasks', 'assets'];

/** What models call the person who is speaking. */
const SPEAKER =
  /^(?:я|мне|меня|мной|себе|себя|сам[аи]?|(?:текущий )?пользователь|(?:current[_ ]?)?user|me|myself|self|speaker)$/i;

const CALLED_BY_NUMBER: readonly RecordKind[] = ['assets', 'asset_sections', 'tasks', 'documents', 'people'];
const ONLY_NUMBERS = /^\p{L}\d{1,5}(?:, ?\p{L}\d{1,5}){0,50}$/u;

/** Numbers in place of names are read as the names that they stand for: «ч2, ч3». A shelf may well be called «Д1». */
function withNames(given: string, numbers: RecordNumbers, records: SpokenRecords): string {
  // «Николай Гончар (ч3)»
  const written = given.replace(/(?<=\S) ?\(\p{L}\d{1,5}\)/gu, '');
  if (!ONLY_NUMBERS.test(written) || isTyped(written, records)) return written;
  if (CALLED_BY_NUMBER.some((kind) => namesOf(kind, records).some(({ name }) => name === written))) return written;
  const called = (number: string) => nameOf(numbers.idOf(number) ?? '', records) ?? number;
  return written.split(/, ?/).map(called).join(', ');
}

function nameOf(id: string, records: WorkspaceRecords): string | undefined {
  const kind = kindsOf(records).get(id);
  return kind && namesOf(kind, records).find((row) => row.id === id)?.name;
}

/** What the model says, with the records called as people call them. «Яйцо с1» keeps a name that only looks like a number. */
export const asPeopleRead = (text: string, numbers: RecordNumbers, records: SpokenRecords): string =>
  numbers.withoutNumbers(text, (id, number) => {
    const isName = [records.said, ...records.assets.map(({ name }) => name)].some((said) => saysExactly(said, number));
    return isName ? undefined : nameOf(id, records);
  });

/** «Я, Галя, Русик» as who is speaking and the only colleagues who are called so; of two the one whose surname was said, too. */
function wholeNames(names: string, { people, sections, said, speakerId }: SpokenRecords): string {
  const heard = listenExactly(said);
  const whole = (name: string): string => {
    if (SPEAKER.test(name)) return people.find(({ id }) => id === speakerId)?.full_name ?? name;
    const called = peopleCalled(name, people, ({ full_name }) => full_name);
    const sure = called.length > 1 ? called.filter(({ full_name }) => heard(full_name).length > 0) : called;
    return sure.length === 1 && !findSection(sections, name) ? sure[0].full_name : name;
  };
  // «Юля с Алиной»
  return names
    .split(/, ?| (?:и|со?) (?=[А-ЯЁ]|(?:я|мне|меня|мной)$)/)
    .map(whole)
    .join(', ');
}

/** People never see the numbers: «с1» in their words is the «Яйцо С1». */
const isTyped = (written: string, { said, assets }: SpokenRecords): boolean =>
  ONLY_NUMBERS.test(written) && saysExactly(said, written) && findAssets(assets, written).length > 0;

function findId(written: string, kind: RecordKind, numbers: RecordNumbers, records: SpokenRecords): string {
  const numbered = numbers.idOf(written);
  const isEcho = kind === 'assets' && isTyped(written, records) && isUnsaid(numbered ?? '', kind, records);
  // «Отмени приход крекеров» by the number of the crackers: their last movement.
  const moved = kind === 'inventory_events' && records.events.find(({ asset_id }) => asset_id && asset_id === numbered);
  if (moved) return moved.id;
  // «Предоплата за окна» by the number of the task about them names no account.
  const own = numbered && kindsOf(records).get(numbered);
  const known = isEcho || (own && own !== kind) ? undefined : numbered;
  if (known || UUID_PATTERN.test(written)) return known ?? written;
  if (kind === 'people' && SPEAKER.test(written)) return records.speakerId;
  const hits = recordsNamed(written, kind, records);
  return hits.length === 1 ? hits[0].id : written;
}

/** «Ой, не 12, а 10» means what was booked last. */
const correctedBy = ({ said, events }: SpokenRecords): string | undefined =>
  wordsInstead(said, '') === null ? undefined : events[0]?.id;

const SHOWN = 5;

const IT = russian`\<(?:ее|его|их|эт[уи])\>`;

/**
 * The record that an order is about. A small model takes the number of the next line, or one that no record has: where
 * the user's words name another record better, that one is meant.
 */
function recordMeant(
  id: string,
  kind: RecordKind,
  records: SpokenRecords,
  sort?: string,
): { meant: string; hint?: string } {
  const rows = namesOf(kind, records);
  const chosen = rows.find((row) => row.id === id);
  if (chosen && kind === 'inventory_events') return { meant: movementTold(id, records) };
  if (!chosen && UUID_PATTERN.test(id)) return { meant: id };
  const names = records.people.map(({ full_name }) => full_name);
  const said = chosen?.kind === 'goods' ? wordsOfThings(records.said, names, rows) : records.said;
  const hear = kind === 'tasks' ? listenToTitles : (text: string, listen = listenTo) => listen(text);
  const own = chosen ? hear(said)(chosen.name) : [];
  // What somebody has spoken of before gives way only to a name that was really said.
  const isSpokenOf = chosen && hear(records.heard)(chosen.name).length > own.length;
  // «Перекинь её Николаю, Игорь нужен на Садовой»
  if (isSpokenOf && own.length === 0 && says(said, IT)) return { meant: id };
  const heard = hear(said, isSpokenOf ? listenExactly : listenTo);
  const others = new Set(
    rows
      .filter((row) => row !== chosen && [row.id, row.name].some((called) => records.called.has(called)))
      .flatMap((row) => heard(row.name)),
  );
  const rivals = rows
    .filter((row) => row !== chosen && (chosen?.kind ?? sort ?? row.kind) === row.kind)
    // «Ледобур 130 и жилет»: the first word already has its record.
    .map((row) => ({ ...row, words: heard(row.name).filter((word) => !others.has(word)) }))
    .filter(({ words }) => words.length > own.length && own.every((word) => words.includes(word)))
    .sort((one, other) => other.words.length - one.words.length);
  if (chosen && (rivals.length === 0 || isCountedIn(id, rivals[0].id, records))) return { meant: id };

  const listed = rivals.slice(0, SHOWN).map((row) => `${row.id} «${row.name}»`);
  const known = chosen ? `это «${chosen.name}», а человек говорит о другом` : id ? `записи «${id}» нет` : 'не хватает';
  const hint = [known, listed.length > 0 && `похоже на ${listed.join(', ')}`].filter(Boolean).join(', ');
  const [best, next] = rivals;
  // A number that the model has given holds, unless nobody has spoken of that record, or another was named in full. Of
  // two like tasks one word tells which is meant: «казанских встретил».
  const isNamed =
    best &&
    ((kind === 'tasks' && !isSpokenOf && (own.length > 0 || listenExactly(said)(best.name).length > 0)) ||
      saysExactly(said, best.name) ||
      (own.length === 0 && !isSpokenOf && saysHalf(said, best.name)));
  const isMeant = best && best.words.length > (next?.words.length ?? 0) && (!chosen || isNamed);
  return { meant: isMeant ? best.id : id, hint };
}

/**
 * «Такси было 1200, а не 1500» is the only movement whose reason, item or amount was said, whichever the model took.
 * «Ой, из кассы» names where the last one belongs.
 */
function movementTold(id: string, { events, said }: SpokenRecords): string {
  if (wordsInstead(said, '') !== null) return id;
  const heard = listenExactly(said);
  const amounts = saidAmounts(said);
  const told = events.filter(
    ({ asset_name, note, quantity_change }) =>
      heard(`${asset_name} ${note}`).length > 0 || amounts.includes(Number(quantity_change)),
  );
  return told.length === 1 ? told[0].id : id;
}

/** «Заправил снегоуборщик, 12 литров»: petrol is kept in litres, and the machine is not. */
function isCountedIn(id: string, rival: string, { assets, said }: SpokenRecords): boolean {
  const unit = spokenUnit(numeralsToDigits(said));
  const [own, other] = [id, rival].map((one) => unitOfWord(assets.find((item) => item.id === one)?.unit ?? ''));
  return unit !== null && unit === own && unit !== other;
}

/** Nobody has spoken of the record, though there are others like it. */
function isUnsaid(id: string, kind: RecordKind, records: SpokenRecords): boolean {
  const rows = namesOf(kind, records);
  const chosen = rows.find((row) => row.id === id);
  if (!chosen || rows.filter((row) => row.kind === chosen.kind).length === 1) return false;
  if (isPaidFrom(records.heard, chosen) || listenTo(records.heard)(chosen.name).length > 0) return false;
  // «Шампусик»: of all names only «Шампанское» begins so.
  const said = beginningsOf(records.said);
  const alike = rows.filter(({ name }) => beginningsOf(name).some((beginning) => said.includes(beginning)));
  return alike.length !== 1 || alike[0] !== chosen;
}

const beginningsOf = (text: string): string[] =>
  normalizeForMatch(text)
    .split(' ')
    .filter((word) => word.length > 4)
    .map((word) => word.slice(0, 4));

/** `kind` tells money, debts and goods apart. */
function namesOf(kind: RecordKind, records: WorkspaceRecords): (Named & { kind?: string | null })[] {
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

function recordsNamed(name: string, kind: RecordKind, records: WorkspaceRecords): { id: string }[] {
  if (kind === 'people') return peopleCalled(name, records.people, ({ full_name }) => full_name);
  if (kind === 'assets') return findAssets(records.assets, name);
  const named = matchByName(namesOf(kind, records), name, (record) => record.name);
  // «Трату на обед отмени»
  const isNoted = named.length === 0 && kind === 'inventory_events';
  return isNoted ? matchByName(records.events, name, ({ note }) => note ?? '') : named;
}
