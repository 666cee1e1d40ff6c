import { newUuid, UUID_PATTERN } from '../../../core/records/ids.ts';
import { nameStems } from '../../../core/text/matchNames.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { findSection } from '../../../core/warehouse/findAssets.ts';
import { absQuantity, stockChange } from '../../../core/warehouse/stockVocabulary.ts';
import type { Asset, AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../orchestrator/requestTypes.ts';
import { firstText } from './firstText.ts';
import { MONEY_CATEGORIES, moneyAssetKind, newItemKind } from './moneyAssetKind.ts';
import { entriesOf, NAME_BESIDE_ID, namedRecords, recordFields } from './namedRecords.ts';
import { type Step, stepsOf } from './steps.ts';
import type { RecordKind } from './table/actionSpec.ts';

/**
 * Makes the actions of one reply fit together, before any of them runs, is shown or is stored: what they say of each
 * other's new records is bound to these, and what belongs together becomes one action.
 */
export const prepareReply = (actions: readonly ProposedAction[]): ProposedAction[] =>
  joinSteps(bindNewRecords(actions));

/** Where an action keeps the id of the row that it makes. */
const MADE: Readonly<Record<string, { kind: RecordKind; idField: string } | undefined>> = {
  CREATE_ASSET_DRAFT: { kind: 'assets', idField: 'id' },
  CREATE_TASK_DRAFT: { kind: 'tasks', idField: 'task_id' },
};
const NEW_SHELF = 'CREATE_ASSET_SECTION_DRAFT';

interface NewRecord {
  kind: RecordKind;
  id: string;
  name: string;
  /** How other actions of the reply refer to it. */
  link: string;
  action: ProposedAction;
}

/** Gives new records their ids wherever the same reply speaks of them, and names them by these. */
export function bindNewRecords(actions: readonly ProposedAction[]): ProposedAction[] {
  const made = actions.flatMap((action) => newRecordOf(action) ?? []);
  const shelves = actions.filter(({ type }) => type === NEW_SHELF).map(({ payload }) => trimText(payload.name));
  const named = new Set<NewRecord>();
  const bound = actions.map((action) => withNewIds(action, { made, shelves, named }));
  return bound.map((action, at) => {
    const record = made.find((one) => one.action === actions[at]);
    if (!record) return action;
    const { client_ref: _, ref: __, [idFieldOf(action)]: ___, ...payload } = action.payload;
    const id = named.has(record) || UUID_PATTERN.test(record.link) ? { [idFieldOf(action)]: record.id } : {};
    return { ...action, payload: { ...payload, ...(record.kind === 'assets' && categoryOf(payload)), ...id } };
  });
}

const idFieldOf = ({ type }: ProposedAction): string => MADE[type]?.idField ?? '';

function newRecordOf(action: ProposedAction): NewRecord | null {
  const { kind } = MADE[action.type] ?? {};
  if (!kind) return null;
  const { payload } = action;
  const given = trimText(payload[idFieldOf(action)]);
  const link = given || firstText(payload, 'client_ref', 'ref', 'asset_ref');
  const id = UUID_PATTERN.test(given) ? given : newUuid();
  return { kind, id, name: firstText(payload, 'name', 'title'), link, action };
}

/** A debt and an account are told by it, whoever makes the card. */
const categoryOf = (payload: ActionPayload): ActionPayload => {
  const kind = moneyAssetKind(payload);
  return kind && !trimText(payload.category) ? { category: MONEY_CATEGORIES[kind] } : {};
};

interface NewOnes {
  made: readonly NewRecord[];
  shelves: readonly string[];
  /** Those that another action speaks of. */
  named: Set<NewRecord>;
}

function withNewIds(action: ProposedAction, { made, shelves, named }: NewOnes): ProposedAction {
  const kinds = recordFields(action);
  const idOf = (kind: RecordKind, said: unknown): string | undefined => {
    const others = made.filter((record) => record.kind === kind && record.action !== action && trimText(said));
    const linked = others.filter(({ link, id }) => [link, id].includes(trimText(said)));
    const [meant, ...more] = linked.length > 0 ? linked : others.filter(({ name }) => isSameName(said, name));
    if (!meant || more.length > 0) return undefined;
    named.add(meant);
    return meant.id;
  };
  const bind = ({ asset_ref, depends_on_ref, ...fields }: ActionPayload): ActionPayload => {
    const link = asset_ref ?? depends_on_ref;
    const bound: ActionPayload = { ...fields, ...(link !== undefined && { asset_id: link }) };
    for (const [field, kind] of Object.entries(kinds)) {
      const value = bound[field];
      if (Array.isArray(value)) bound[field] = value.map((one) => idOf(kind, one) ?? one);
      else if (value) bound[field] = idOf(kind, value) ?? value;
    }
    for (const [field, name] of NAME_BESIDE_ID) {
      const id = bound[field] || !Object.hasOwn(kinds, field) ? undefined : idOf(kinds[field], bound[name]);
      if (id) bound[field] = id;
    }
    // A shelf gets its id when it is written, and until then its name says which it is.
    const shelf = shelves.find((name) => [bound.section_id, bound.section_name].some((said) => isSameName(said, name)));
    if (shelf) {
      delete bound.section_id;
      bound.section_name = shelf;
    }
    return bound;
  };
  // What makes a record refers to nothing by its own name.
  const payload = bind(made.some((record) => record.action === action) ? withoutLink(action.payload) : action.payload);
  return {
    ...action,
    payload: Array.isArray(payload.items) ? { ...payload, items: payload.items.map(bind) } : payload,
  };
}

const withoutLink = ({ asset_ref: _, ...payload }: ActionPayload): ActionPayload => payload;

const isSameName = (said: unknown, name: string): boolean =>
  trimText(said) !== '' && nameStems(trimText(said)) === nameStems(name);

type Named = Pick<NewRecord, 'kind' | 'name'>;

interface Stock {
  assets: readonly Asset[];
  sections: readonly AssetSection[];
}

/** The stock as it will be with the shelves and items that a reply makes: its other actions may be about them. */
export function withNewItems<Known extends Stock>(stock: Known, actions: readonly ProposedAction[]): Known {
  const payloadsOf = (made: string): ActionPayload[] =>
    actions.filter(({ type }) => type === made).map(({ payload }) => payload);
  const shelves = payloadsOf(NEW_SHELF).map(
    ({ name }) => ({ id: trimText(name), name: trimText(name) }) as AssetSection,
  );
  const sections = [...stock.sections, ...shelves];
  // Only what others speak of has an id.
  const named = payloadsOf('CREATE_ASSET_DRAFT').filter(({ id }) => id);
  const items = named.map((payload) => {
    const section_id =
      trimText(payload.section_id) || findSection(sections, trimText(payload.section_name))?.id || null;
    return { ...BLANK_ITEM, ...payload, kind: newItemKind(payload), section_id } as Asset;
  });
  return shelves.length + items.length > 0 ? { ...stock, sections, assets: [...stock.assets, ...items] } : stock;
}

const BLANK_ITEM = { quantity: 0, unit: 'шт', description: '', category: '', status: 'available' };

/** Actions that need one another become one action: the last of them, with the others before it. */
export const joinSteps = (actions: readonly ProposedAction[]): ProposedAction[] =>
  togetherIn(actions).map((group) => (group.length > 1 ? asOneAction(group) : group[0]));

/** Which actions belong together, each group in the order in which it is carried out. */
export function togetherIn(actions: readonly ProposedAction[]): ProposedAction[][] {
  let groups: ProposedAction[][] = [];
  for (const action of actions) {
    const belongs = (one: ProposedAction) =>
      needs(one, action) || needs(action, one) || countOfMoved(one, action) || countOfMoved(action, one);
    const isLinked = (group: ProposedAction[]) => group.some(belongs);
    const linked = groups.filter(isLinked);
    groups = [...groups.filter((group) => !linked.includes(group)), [...linked.flat(), action]];
  }
  return groups.map(inOrder);
}

/** Whether the other action has to be carried out first. */
function needs(action: ProposedAction, other: ProposedAction): boolean {
  if (action === other) return false;
  const { idField } = MADE[other.type] ?? {};
  if (idField) return namedRecords(action).some(({ id }) => id === other.payload[idField]);
  if (namesGiven(other).some((name) => isFoundBy(name, action))) return true;
  // «Не цемент, а кабель»: what takes the place of a movement would stand beside it until somebody agrees.
  if (other.type === 'DELETE_INVENTORY_EVENT_DRAFT') return MOVEMENTS.includes(action.type);
  // An important task closes only with its outcome, and closing it moves its materials.
  const isClosedWith = other.type === 'ADD_TASK_COMMENT' || other.type === 'UPDATE_TASK_RESOURCES';
  return isClosedWith && closes(action) && taskOf(action) === taskOf(other);
}

const MOVEMENTS = ['CREATE_INVENTORY_EVENT_DRAFT', 'TRANSFER_MONEY', 'PAY_DEBT'];

/** What an action counts of the goods or money that the other one moves: confirmed the other way round, both would count. */
export const countOfMoved = (action: ProposedAction, other: ProposedAction): ActionPayload | undefined =>
  recordFields(action).id === 'assets' && MOVEMENTS.includes(other.type)
    ? entriesOf(action).find(
        ({ id, quantity }) => id && trimText(quantity) && Object.values(other.payload).includes(id),
      )
    : undefined;

/** The names that a record bears only once the action is carried out: that of a new shelf, and another than before. */
function namesGiven(action: ProposedAction): Named[] {
  const kind = action.type === NEW_SHELF ? 'asset_sections' : recordFields(action).id;
  return kind ? entriesOf(action).map(({ name, title }) => ({ kind, name: trimText(name ?? title) })) : [];
}

/** Whether an action has only this name for a record that it is about. */
const isFoundBy = ({ kind, name }: Named, action: ProposedAction): boolean =>
  entriesOf(action).some((fields) =>
    IN_PLACE_OF_ID.some(
      ([id, said]) => recordFields(action)[id] === kind && !fields[id] && isSameName(fields[said], name),
    ),
  );

/** Fields that name a record in words. */
const IN_PLACE_OF_ID = [
  ['id', 'name_match'],
  ['id', 'title_match'],
  ['section_id', 'section_name'],
  ['parent_id', 'parent_title'],
];

export const closes = ({ payload }: ProposedAction): boolean => (payload.status ?? payload.proposed_status) === 'done';
export const taskOf = ({ payload }: ProposedAction): unknown => payload.id ?? payload.entity_id;

/** Each behind what it needs; else as the reply has them. */
function inOrder(group: readonly ProposedAction[]): ProposedAction[] {
  const waiting = [...group];
  const ordered: ProposedAction[] = [];
  while (waiting.length > 0) {
    const ready = waiting.findIndex((action) => !waiting.some((other) => needs(action, other)));
    ordered.push(...waiting.splice(Math.max(ready, 0), 1));
  }
  return ordered;
}

function asOneAction(group: readonly ProposedAction[]): ProposedAction {
  const steps = group.flatMap(stepsOf).map(({ type, payload }) => {
    const { _before, ...own } = payload;
    return { type, payload: own };
  });
  const before = steps.slice(0, -1).map((step) => withOpeningStock(step, steps));
  const last = group[group.length - 1];
  const replaced = group.flatMap(({ payload }) => payload._replaces ?? []);
  return {
    ...last,
    payload: {
      ...steps[steps.length - 1].payload,
      _before: before,
      ...(replaced.length > 0 && { _replaces: replaced }),
    },
    ...(group.some(({ shown_first }) => shown_first) && { shown_first: true }),
    requires_human_confirmation: group.some((action) => action.requires_human_confirmation),
  };
}

/** A new card of 20 and a receipt of 20: they came once. What leaves without having come was there before. */
function withOpeningStock(step: Step, steps: readonly Step[]): Step {
  const { id, section_id, section_name } = step.payload;
  if (step.type !== 'CREATE_ASSET_DRAFT' || !id) return step;
  const changes = steps.map((one) => changeOf(id, one));
  const came = sumOf(changes.filter((change) => change > 0));
  const said = trimText(step.payload.quantity);
  const quantity = said ? Number(said) - (Number(said) === came ? came : 0) : Math.max(0, -sumOf(changes));
  // What came to a shelf lies there.
  const place = steps.find((one) => changeOf(id, one) > 0)?.payload.target_location;
  const isPlaced = !place || section_id || section_name;
  return { ...step, payload: { ...step.payload, quantity, ...(!isPlaced && { _maybe_section: place }) } };
}

/** What a step adds to the balance of an item. */
function changeOf(id: unknown, { payload }: Step): number {
  const { quantity_change, event_type, asset_id, to_asset_id, from_asset_id, cash_asset_id, debt_asset_id } = payload;
  if (to_asset_id === id) return absQuantity(quantity_change);
  if ([from_asset_id, cash_asset_id, debt_asset_id].includes(id)) return -absQuantity(quantity_change);
  return asset_id === id ? stockChange(trimText(event_type), quantity_change) : 0;
}

const sumOf = (numbers: readonly number[]): number => numbers.reduce((sum, number) => sum + number, 0);
