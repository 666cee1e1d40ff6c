import { trimText } from '../../../../core/text/normalizeText.ts';
import { ASSET_STATUSES, UNITS } from '../../../../core/warehouse/stockVocabulary.ts';
import { flag, list, number, oneOf, record, text } from '../../orchestrator/fieldSchema.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import type { ActionType } from '../actionTypes.ts';
import { firstText } from '../firstText.ts';
import { ASSET_KIND, moneyAssetKind } from '../moneyAssetKind.ts';
import { type ActionSpec, BY_NAME, clearable, countOf, ID, NAME_MATCH } from './actionSpec.ts';

const ASSET_FIELDS = {
  name: text(),
  category: text('"Касса" for a money account, "Обязательство" for a debt'),
  quantity: number('money: the amount as the user said it, its currency in unit', { minimum: 0 }),
  unit: text(`${UNITS.join(', ')}; a currency for money`),
  status: oneOf(ASSET_STATUSES),
  description: text(),
  serial_number: text(),
  serial_numbers: list(text(), 10),
  section_id: text(),
  section_name: text('name of an existing section'),
};
const ASSET_EDIT = {
  id: ID,
  name_match: NAME_MATCH,
  ...ASSET_FIELDS,
  create_if_missing: flag(),
  clear: clearable('description', 'serial_number', 'section_id'),
};

const RECORD_WORDS = { debt: 'долг', cash: 'счёт', goods: 'ресурс' };

function sectionProgress(payload: ActionPayload): string {
  const name = trimText(payload.name) || 'раздел';
  return /^сч[её]т(?![а-яёa-z])/i.test(name) ? `Выделяю счёт «${name}»…` : `Создаю раздел «${name}»`;
}

export const STOCK_ACTIONS = {
  CREATE_ASSET_DRAFT: {
    tool: (payload) => (moneyAssetKind(payload) ? 'account.create' : 'asset.create'),
    runs: 'create',
    changesRecords: true,
    offline: true,
    offlineInTeam: true,
    describe: (payload) =>
      `${RECORD_WORDS[moneyAssetKind(payload) ?? 'goods']} «${trimText(payload.name) || 'без названия'}»`,
    done: 'created',
    progress: ({ name }) => `Добавляю «${trimText(name) || 'ресурс'}»…`,
    schema: {
      description: 'Creates a stock item, a money account or a debt.',
      fields: {
        ...ASSET_FIELDS,
        asset_kind: ASSET_KIND,
        min_quantity: number('warn below this'),
        client_ref: text('a name by which movements of the same reply refer to the item as asset_ref'),
      },
      needs: [['name']],
    },
  },
  UPDATE_ASSET_DRAFT: {
    tool: 'asset.update',
    runs: 'update',
    changesRecords: true,
    offline: true,
    offlineInTeam: true,
    describe: (payload) =>
      `${RECORD_WORDS[moneyAssetKind(payload) ?? 'goods']} «${firstText(payload, 'name_match', 'current_name', 'name') || 'указанный'}»`,
    done: 'updated',
    schema: {
      description: 'Changes fields of one existing item. Goods that come or go are movements.',
      fields: ASSET_EDIT,
      needs: [BY_NAME],
    },
  },
  UPDATE_ASSETS_BATCH: {
    tool: 'asset.update',
    runs: 'update',
    changesRecords: true,
    asks: () => true,
    offline: true,
    offlineInTeam: true,
    describe: () => 'позиции склада',
    done: 'updated',
    progress: ({ move_zero_stock, items }) => {
      if (move_zero_stock) return 'Переношу все нулевые остатки…';
      return countOf(items) > 0 ? `Переношу ${countOf(items)} позиц.` : 'Обновляю позиции…';
    },
    schema: {
      description: 'Changes several items at once.',
      fields: {
        items: list(record(ASSET_EDIT), 500),
        move_zero_stock: flag('all items without stock'),
        section_name: text('the section for all of them'),
        create_if_missing: flag(),
      },
      needs: [['items', 'move_zero_stock']],
    },
  },
  CREATE_ASSET_SECTION_DRAFT: {
    tool: 'asset.create',
    runs: 'create',
    changesRecords: true,
    offline: true,
    offlineInTeam: true,
    describe: ({ name }) => `раздел «${trimText(name) || 'без названия'}»`,
    done: 'created',
    progress: sectionProgress,
    schema: {
      description: 'Creates a section (a shelf) of the stock.',
      fields: { name: text() },
      needs: [['name']],
    },
  },
  UPDATE_ASSET_SECTION_DRAFT: {
    tool: 'asset.update',
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: true,
    describe: () => 'раздел',
    done: 'updated',
    progress: ({ name }) => `Переименовываю раздел${trimText(name) && ` → «${trimText(name)}»`}…`,
    schema: {
      description: 'Renames or moves a section.',
      fields: { id: ID, name_match: NAME_MATCH, name: text(), sort_order: number() },
      needs: [BY_NAME],
    },
  },
} satisfies Partial<Record<ActionType, ActionSpec>>;
