/*
 * Describes the actions that move goods and money: recording, correcting and cancelling a
 * movement, transferring between one's own accounts and paying a debt. Goods and money share the
 * fields of a movement, and `moneyAssetKind` decides from the payload which wording fits. A new
 * movement can point through `asset_ref` at an item created in the same reply, by the `client_ref`
 * that `CREATE_ASSET_DRAFT` takes in the stock table. Transfers and debt payments have fields of
 * their own, because each names two accounts or debts.
 */
import type { ActionType } from '../../../../core/records/actionTypes.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { countedUnit } from '../../../../core/text/unitWords.ts';
import { WRITABLE_EVENT_TYPES } from '../../../../core/warehouse/stockVocabulary.ts';
import { number, oneOf, text } from '../../orchestrator/fieldSchema.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { inventoryToolName } from '../inventoryToolName.ts';
import { ASSET_KIND, moneyAssetKind } from '../moneyAssetKind.ts';
import { type ActionSpec, ID } from './actionSpec.ts';

/**
 * Shared by recording and correcting a movement. It stands apart from `MOVEMENT_FIELDS` because
 * its hint concerns money only.
 */
const MONEY_UNIT = text('для денег: валюта, если человек её назвал');
/**
 * The quantity carries no sign: `event_type` alone says whether something comes or goes, so an
 * issue of 5 is written as 5 and not as -5. Both the recording and the correcting action spread
 * these fields, so a change here alters both schemas.
 */
const MOVEMENT_FIELDS = {
  event_type: oneOf(WRITABLE_EVENT_TYPES),
  quantity_change: number('сколько, без минуса', { minimum: 0 }),
  asset_id: text(),
  asset_name: text(),
  source_location: text('откуда'),
  target_location: text('куда или кому'),
  note: text('для списания причина; для денег «[Статья: …] [Контрагент: …] за что»'),
};

/**
 * The same event reads differently by kind: `issued` is «выдача» for goods, «погашение» for a debt
 * and «расход» for cash. The outer keys must match what `moneyAssetKind` returns, plus `goods` for
 * everything that isn't money.
 */
const MOVEMENT_WORDS: Record<'debt' | 'cash' | 'goods', Record<string, string>> = {
  goods: { received: 'приход', issued: 'выдача', transferred: 'перемещение', written_off: 'списание' },
  debt: { received: 'долг', issued: 'погашение', transferred: 'перевод', written_off: 'списание' },
  cash: { received: 'приход', issued: 'расход', transferred: 'перевод', written_off: 'списание' },
};

/**
 * Builds the phrase from up to four parts and leaves out those that are empty. A cash payload with
 * `issued`, quantity 0, no name and the target «Иван» becomes «расход «счёт» → «Иван»».
 */
function describeMovement(payload: ActionPayload): string {
  const kind = moneyAssetKind(payload);
  // A missing quantity turns into NaN, and null or an empty text into 0. The check for a finite
  // number above zero drops all of these, so the phrase then simply has no amount.
  const quantity = Number(payload.quantity_change);
  // A unit given in the payload wins; otherwise money of either kind is shown in roubles and goods
  // in pieces.
  const unit = trimText(payload.unit) || (kind ? '₽' : 'шт');
  const amount = Number.isFinite(quantity) && quantity > 0 ? `${quantity} ${countedUnit(quantity, unit)}` : '';
  const name = trimText(payload.asset_name) || (kind ? 'счёт' : 'позиция');
  const place = trimText(payload.target_location);
  // Money that comes in is on its way to the account that it is booked on.
  const target = place === name ? '' : place;
  // Without a money kind the goods row applies, so the lookup always finds a set of words.
  const words = MOVEMENT_WORDS[kind ?? 'goods'];
  // An event type without a word in the row still gets a readable phrase.
  const word = words[trimText(payload.event_type)] ?? 'операция';
  // `target &&` yields the empty text when there is no target, and `filter` then removes it
  // together with an empty amount, so no double spaces or loose arrow remain.
  return [word, amount, `«${name}»`, target && `→ «${target}»`].filter(Boolean).join(' ');
}

/** Goods and money that come, go or change their place. */
export const MOVEMENT_ACTIONS = {
  CREATE_INVENTORY_EVENT_DRAFT: {
    tool: inventoryToolName,
    idOf: null,
    runs: 'create',
    changesRecords: true,
    leavesRecord: true,
    offline: true,
    offlineInTeam: true,
    describe: describeMovement,
    done: 'carriedOut',
    schema: {
      purpose:
        'Записать движение: received — привезли, пришли деньги; issued — выдали, потратили; transferred — перенесли; written_off — списали.',
      fields: {
        ...MOVEMENT_FIELDS,
        asset_ref: text('client_ref позиции, которую ты создаёшь в этом же ответе'),
        asset_kind: ASSET_KIND,
        unit: MONEY_UNIT,
      },
      needs: [['event_type'], ['quantity_change'], ['asset_id', 'asset_name', 'asset_ref']],
    },
  },
  UPDATE_INVENTORY_EVENT_DRAFT: {
    tool: 'inventory.update',
    idOf: 'inventory_events',
    runs: 'update',
    changesRecords: true,
    offline: true,
    offlineInTeam: true,
    tellsItself: true,
    describe: () => 'операция',
    done: 'updated',
    schema: {
      purpose: 'Исправить записанное движение.',
      fields: { id: ID, ...MOVEMENT_FIELDS, unit: MONEY_UNIT },
      needs: [['id']],
    },
  },
  DELETE_INVENTORY_EVENT_DRAFT: {
    tool: 'inventory.write_off',
    idOf: 'inventory_events',
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: true,
    // Cancelling goes by the catalogue row `inventory.write_off`, not by `inventory.update` as a
    // correction does, so a change to the rules for write-offs also affects who may cancel a
    // movement and what is asked first.
    describe: () => 'отмена операции',
    done: 'done',
    progress: () => 'Отменяю операцию…',
    schema: {
      purpose: 'Отменить записанное движение.',
      fields: { id: ID },
      needs: [['id']],
    },
  },
  TRANSFER_MONEY: {
    tool: 'money.transfer',
    idOf: null,
    runs: 'create',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    tellsItself: true,
    // Uses the names of the accounts, not their ids. With '500', «Касса» and «Банк» and no unit it
    // reads «перевод 500 ₽: Касса → Банк».
    describe: (payload) =>
      `перевод ${trimText(payload.quantity_change)} ${trimText(payload.unit) || '₽'}: ${trimText(payload.source_location)} → ${trimText(payload.target_location)}`,
    done: 'done',
    schema: {
      purpose: 'Перевести деньги с одного своего счёта на другой.',
      fields: {
        from_asset_id: text(),
        to_asset_id: text(),
        quantity_change: number(),
        unit: text('валюта'),
        source_location: text('название счёта, с которого'),
        target_location: text('название счёта, на который'),
        note: text('за что'),
      },
      needs: [['from_asset_id', 'source_location'], ['to_asset_id', 'target_location'], ['quantity_change']],
    },
  },
  PAY_DEBT: {
    tool: 'money.pay_debt',
    idOf: null,
    runs: 'create',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    isAnnounced: true,
    tellsItself: true,
    // The currency is fixed because the schema has no `unit`: the model is told to ask for the sum
    // in roubles when another currency was named.
    describe: ({ quantity_change }) => `выплата долга: ${trimText(quantity_change)} руб.`,
    done: 'done',
    schema: {
      purpose: 'Выплатить долг со счёта.',
      fields: {
        quantity_change: number('в рублях; названа другая валюта — спроси сумму в рублях'),
        debt_asset_id: text(),
        debt_name: text(),
        cash_asset_id: text(),
        cash_name: text(),
        note: text(),
      },
      needs: [['quantity_change'], ['debt_asset_id', 'debt_name'], ['cash_asset_id', 'cash_name']],
    },
  },
} satisfies Partial<Record<ActionType, ActionSpec>>;
