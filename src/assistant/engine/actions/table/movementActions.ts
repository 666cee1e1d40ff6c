import { trimText } from '../../../../core/text/normalizeText.ts';
import { WRITABLE_EVENT_TYPES } from '../../../../core/warehouse/stockVocabulary.ts';
import { number, oneOf, text } from '../../orchestrator/fieldSchema.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import type { ActionType } from '../actionTypes.ts';
import { inventoryToolName } from '../inventoryToolName.ts';
import { ASSET_KIND, moneyAssetKind } from '../moneyAssetKind.ts';
import { type ActionSpec, ID } from './actionSpec.ts';

const MONEY_UNIT = text('money: the currency the user named');
const MOVEMENT_FIELDS = {
  event_type: oneOf(WRITABLE_EVENT_TYPES),
  quantity_change: number('always positive', { minimum: 0 }),
  asset_id: text(),
  asset_name: text(),
  source_location: text('where the goods leave; for issued, consumed, transferred and written_off'),
  target_location: text('where they go; for received, issued, consumed and transferred'),
  note: text('for written_off the reason; for money "[Статья: …] [Контрагент: …] …", never "[Перевод]"'),
};

const MOVEMENT_WORDS: Record<'debt' | 'cash' | 'goods', Record<string, string>> = {
  goods: { received: 'приход', issued: 'выдача', transferred: 'перемещение', written_off: 'списание' },
  debt: { received: 'долг', issued: 'погашение', transferred: 'перевод', written_off: 'списание' },
  cash: { received: 'приход', issued: 'расход', transferred: 'перевод', written_off: 'списание' },
};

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

/** Goods and money that come, go or change their place. */
export const MOVEMENT_ACTIONS = {
  CREATE_INVENTORY_EVENT_DRAFT: {
    tool: inventoryToolName,
    runs: 'create',
    changesRecords: true,
    offline: true,
    offlineInTeam: true,
    describe: describeMovement,
    done: 'carriedOut',
    schema: {
      description:
        'Records a movement: receipt, issue, transfer or write-off of goods, income or expense of an account.',
      fields: {
        ...MOVEMENT_FIELDS,
        asset_ref: text('client_ref of an item created in the same reply'),
        asset_kind: ASSET_KIND,
        unit: MONEY_UNIT,
      },
      needs: [['event_type'], ['quantity_change'], ['asset_id', 'asset_name', 'asset_ref']],
    },
  },
  UPDATE_INVENTORY_EVENT_DRAFT: {
    tool: 'inventory.update',
    runs: 'update',
    changesRecords: true,
    offline: true,
    offlineInTeam: true,
    describe: () => 'операция',
    done: 'updated',
    schema: {
      description: 'Corrects a recorded movement.',
      fields: { id: ID, ...MOVEMENT_FIELDS, unit: MONEY_UNIT },
      needs: [['id']],
    },
  },
  DELETE_INVENTORY_EVENT_DRAFT: {
    tool: 'inventory.write_off',
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: true,
    describe: () => 'отмена операции',
    done: 'done',
    progress: () => 'Отменяю операцию…',
    schema: {
      description: 'Cancels a recorded movement.',
      fields: { id: ID },
      needs: [['id']],
    },
  },
  TRANSFER_MONEY: {
    tool: 'money.transfer',
    runs: 'create',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    tellsItself: true,
    describe: (payload) =>
      `перевод ${trimText(payload.quantity_change)} ${trimText(payload.unit) || '₽'}: ${trimText(payload.source_location)} → ${trimText(payload.target_location)}`,
    done: 'done',
    schema: {
      description: 'Moves money between two accounts of one currency.',
      fields: {
        from_asset_id: text(),
        to_asset_id: text(),
        quantity_change: number(),
        unit: text('the currency'),
        source_location: text('name of the account that pays'),
        target_location: text('name of the account that receives'),
      },
      needs: [['from_asset_id'], ['to_asset_id'], ['quantity_change']],
    },
  },
  PAY_DEBT: {
    tool: 'money.pay_debt',
    runs: 'create',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    isAnnounced: true,
    tellsItself: true,
    describe: ({ quantity_change }) => `выплата долга: ${trimText(quantity_change)} руб.`,
    done: 'done',
    schema: {
      description: 'Pays a debt from an account.',
      fields: {
        quantity_change: number('in roubles; for another currency ask for the roubles'),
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
