import { isMoneyUnit } from '../../../core/money/currencies.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { kindFromWords } from '../../../core/warehouse/kindFromWords.ts';
import type { ItemKind } from '../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../orchestrator/requestTypes.ts';
import { firstText } from './firstText.ts';

type Described = Pick<ProposedAction, 'type' | 'payload'> & Partial<Pick<ProposedAction, 'result'>>;

/** The categories by which models tell an account and a debt from goods. */
const MONEY_CATEGORIES: Record<string, 'debt' | 'cash'> = { касса: 'cash', обязательство: 'debt' };

/** Whether an action concerns a debt, a money account or neither. Models may leave `asset_kind` out. */
export function moneyAssetKind(payload: ActionPayload): 'debt' | 'cash' | null {
  if (payload.asset_kind === 'debt' || payload.asset_kind === 'cash') return payload.asset_kind;
  const category = trimText(payload.category).toLowerCase();
  if (Object.hasOwn(MONEY_CATEGORIES, category)) return MONEY_CATEGORIES[category];
  if (!isMoneyUnit(payload.unit)) return null;
  const name = firstText(payload, 'asset_name', 'name_match', 'current_name', 'name');
  return kindFromWords({ name, category }) === 'debt' ? 'debt' : 'cash';
}

/** The kind of an item that an action creates. */
export const newItemKind = (payload: ActionPayload): ItemKind =>
  (({ debt: 'debt', cash: 'account', goods: 'goods' }) as const)[moneyAssetKind(payload) ?? 'goods'];

const RECORD_WORDS = { debt: 'долг', cash: 'счёт', goods: 'ресурс' };
const MOVEMENT_WORDS: Record<'debt' | 'cash' | 'goods', Record<string, string>> = {
  goods: { received: 'приход', issued: 'выдача', transferred: 'перемещение', written_off: 'списание' },
  debt: { received: 'долг', issued: 'погашение', transferred: 'перевод', written_off: 'списание' },
  cash: { received: 'приход', issued: 'расход', transferred: 'перевод', written_off: 'списание' },
};

const DESCRIPTIONS: Record<string, (payload: ActionPayload) => string> = {
  REMEMBER_FACT: ({ title }) => `заметка «${trimText(title)}»`,
  FORGET_FACT: () => 'удаление заметки из памяти',
  PAY_DEBT: ({ quantity_change }) => `выплата долга: ${trimText(quantity_change)} руб.`,
  TRANSFER_MONEY: (payload) =>
    `перевод ${trimText(payload.quantity_change)} ${trimText(payload.unit) || '₽'}: ${trimText(payload.source_location)} → ${trimText(payload.target_location)}`,
  CREATE_ASSET_DRAFT: (payload) =>
    `${RECORD_WORDS[moneyAssetKind(payload) ?? 'goods']} «${trimText(payload.name) || 'без названия'}»`,
  UPDATE_ASSET_DRAFT: (payload) =>
    `${RECORD_WORDS[moneyAssetKind(payload) ?? 'goods']} «${firstText(payload, 'name_match', 'current_name', 'name') || 'указанный'}»`,
  CREATE_INVENTORY_EVENT_DRAFT: describeMovement,
  CREATE_TASK_DRAFT: ({ title }) => `задача «${trimText(title) || 'без названия'}»`,
  UPDATE_TASK_DRAFT: (payload) =>
    `задача «${firstText(payload, 'title_match', 'current_title', 'old_title', 'title') || 'указанная'}»`,
  CREATE_ASSET_SECTION_DRAFT: ({ name }) => `раздел «${trimText(name) || 'без названия'}»`,
  UPDATE_PROFILE_DRAFT: () => 'профиль',
  UPDATE_ASSET_SECTION_DRAFT: () => 'раздел',
  UPDATE_ASSETS_BATCH: () => 'позиции склада',
  UPDATE_DOCUMENT_DRAFT: () => 'документ',
  UPDATE_DOCUMENTS_BATCH: () => 'документы',
  UPDATE_INVENTORY_EVENT_DRAFT: () => 'операция',
  DELETE_INVENTORY_EVENT_DRAFT: () => 'отмена операции',
  ARCHIVE_TASKS_BATCH: () => 'архивация задач',
  OPEN_APP_VIEW: () => 'открытие раздела',
  CREATE_TEAM_INVITE: () => 'приглашение в команду',
  PROPOSE_STATUS_CHANGE: () => 'статус задачи',
};

/** One action as a short phrase: «выдача 5 шт «Болты» → Объект». */
export function describeAction({ type, payload }: Described): string {
  return Object.hasOwn(DESCRIPTIONS, type) ? DESCRIPTIONS[type](payload ?? {}) : 'действие';
}

function describeMovement(payload: ActionPayload): string {
  const kind = moneyAssetKind(payload);
  const quantity = Number(payload.quantity_change);
  const amount =
    Number.isFinite(quantity) && quantity > 0 ? `${quantity} ${trimText(payload.unit) || (kind ? '₽' : 'шт')}` : '';
  const name = trimText(payload.asset_name) || (kind ? 'счёт' : 'позиция');
  const place = trimText(payload.target_location);
  // Money that comes in is on its way to the account that it is booked on.
  const target = place === name ? '' : place;
  const words = MOVEMENT_WORDS[kind ?? 'goods'];
  const word = words[trimText(payload.event_type)] ?? 'операция';
  return [word, amount, `«${name}»`, target && `→ «${target}»`].filter(Boolean).join(' ');
}

/** Types whose executor tells itself what it did. */
const SELF_DESCRIBING = new Set([
  'PAY_DEBT',
  'QUERY_WORKSPACE',
  'ADD_TASK_COMMENT',
  'UPDATE_TASK_RESOURCES',
  'UPDATE_TASK_ASSIGNEES',
  'UPDATE_TEAM_ACCESS',
  'CREATE_TASK_DRAFT',
  'UPDATE_TASK_DRAFT',
  'PROPOSE_STATUS_CHANGE',
  'TRANSFER_MONEY',
]);

/** Past participles without the ending that agrees with the noun. */
const CREATED = 'создан';
const UPDATED = { masculine: 'обновлён', other: 'обновлен' };
const CARRIED_OUT = { masculine: 'проведён', other: 'проведен' };
const DONE = 'выполнен';
const KEPT = 'сохранен';

function doneWord(type: string) {
  if (type === 'CREATE_INVENTORY_EVENT_DRAFT') return CARRIED_OUT;
  if (type.startsWith('CREATE_') && type !== 'CREATE_TEAM_INVITE') return CREATED;
  if (type === 'REMEMBER_FACT') return KEPT;
  return type.startsWith('UPDATE_') ? UPDATED : DONE;
}

/** «приход проведён», «задача создана», «погашение проведено», «документы обновлены» */
function agree(noun: string, word: ReturnType<typeof doneWord>): string {
  const ending = /[ая]$/.test(noun) ? 'а' : /[ое]$/.test(noun) ? 'о' : /[ыи]$/.test(noun) ? 'ы' : '';
  if (typeof word === 'string') return word + ending;
  return ending ? word.other + ending : word.masculine;
}

export function actionSuccessSummary(action: Described): string {
  const told = SELF_DESCRIBING.has(action.type) ? trimText(action.result?.summary) : '';
  const done = describeAction(action);
  return told || `${done} ${agree(done.split(' ')[0], doneWord(action.type))}`;
}
