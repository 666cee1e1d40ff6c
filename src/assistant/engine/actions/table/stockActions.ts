/*
 * Describes the actions that create and change stock items, accounts, debts and the shelves they
 * lie on. Accounts and debts are items too: they use the same fields, and `moneyAssetKind` tells
 * them apart where the catalogue row or the wording differs. The fields for creating an item are
 * the base of those for editing one, which gives some of them another meaning. Arrivals and issues
 * belong to the movement table; here a quantity is the whole stock as counted.
 */
import type { ActionType } from '../../../../core/records/actionTypes.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { ASSET_STATUSES, UNITS } from '../../../../core/warehouse/stockVocabulary.ts';
import { flag, list, number, oneOf, record, text } from '../../orchestrator/fieldSchema.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { firstText } from '../firstText.ts';
import { ASSET_KIND, moneyAssetKind } from '../moneyAssetKind.ts';
import { type ActionSpec, BY_NAME, clearable, countOf, ID, NAME_MATCH, PASSAGES } from './actionSpec.ts';

/**
 * `quantity` is the total that there is, never a difference, and can't be below 0. For an account
 * or debt, `unit` holds the currency and `category` marks the kind.
 */
const ASSET_FIELDS = {
  name: text(),
  category: text('для счёта «Касса», для долга «Обязательство»'),
  quantity: number('сколько есть всего', { minimum: 0 }),
  unit: text(`${UNITS.join(', ')}; для денег валюта`),
  status: oneOf(ASSET_STATUSES),
  description: text(),
  serial_number: text(),
  serial_numbers: list(text()),
  section_id: text(),
  section_name: text('название полки из списка'),
};
/**
 * The order matters: the keys after the spread override those of `ASSET_FIELDS`. There
 * `description` is the whole text, here it is added to the old one, and serial numbers join the
 * earlier ones. Moving the spread to the end would tell the model the creating meaning again. Old
 * text is changed through `replace` and emptied through `clear`.
 */
const ASSET_EDIT = {
  id: ID,
  name_match: NAME_MATCH,
  ...ASSET_FIELDS,
  description: text('что дописать к описанию'),
  serial_number: text('ещё один номер, прежние останутся'),
  serial_numbers: list(text(), 'ещё номера, прежние останутся'),
  replace: PASSAGES,
  create_if_missing: flag(),
  clear: clearable('description', 'serial_number', 'section_id'),
};

/**
 * Keyed by the money kinds, with `goods` as the key that callers fall back to when there is none.
 */
const RECORD_WORDS = { debt: 'долг', cash: 'счёт', goods: 'ресурс' };

/**
 * A shelf whose name begins with the word «счёт» is announced as an account.
 */
function sectionProgress(payload: ActionPayload): string {
  const name = trimText(payload.name) || 'раздел';
  // The lookahead demands that the word ends there, since `\b` in JavaScript doesn't treat
  // Cyrillic letters as parts of words. «Счёт для ремонта» matches, but «Счётчики» doesn't,
  // because a letter follows. `ё` is listed by itself as it lies outside the range `а-я`.
  return /^сч[её]т(?![а-яёa-z])/i.test(name) ? `Выделяю счёт «${name}»…` : `Создаю раздел «${name}»`;
}

/**
 * Should a type stand both here and in `MOVEMENT_ACTIONS`, the movement row would silently win,
 * because `actions.ts` spreads that table later.
 */
export const STOCK_ACTIONS = {
  CREATE_ASSET_DRAFT: {
    // The row depends on the payload: a debt or cash goes by `account.create`, anything else by
    // `asset.create`.
    tool: (payload) => (moneyAssetKind(payload) ? 'account.create' : 'asset.create'),
    idOf: null,
    runs: 'create',
    changesRecords: true,
    leavesRecord: true,
    offline: true,
    offlineInTeam: true,
    // «Краска» without a money kind reads «ресурс «Краска»»; an unnamed debt reads «долг «без
    // названия»».
    describe: (payload) =>
      `${RECORD_WORDS[moneyAssetKind(payload) ?? 'goods']} «${trimText(payload.name) || 'без названия'}»`,
    done: 'created',
    progress: ({ name }) => `Добавляю «${trimText(name) || 'ресурс'}»…`,
    schema: {
      purpose: 'Завести новую позицию склада, счёт или долг.',
      fields: {
        ...ASSET_FIELDS,
        asset_kind: ASSET_KIND,
        min_quantity: number('предупредить, когда останется меньше'),
        client_ref: text('имя, которым движения этого же ответа назовут позицию в asset_ref'),
      },
      needs: [['name']],
    },
  },
  UPDATE_ASSET_DRAFT: {
    tool: 'asset.update',
    idOf: 'assets',
    runs: 'update',
    changesRecords: true,
    offline: true,
    offlineInTeam: true,
    // `name` comes last because in an edit it is the new name, while the user knows the item by
    // the one it has now.
    describe: (payload) =>
      `${RECORD_WORDS[moneyAssetKind(payload) ?? 'goods']} «${firstText(payload, 'name_match', 'current_name', 'name') || 'указанный'}»`,
    done: 'updated',
    schema: {
      purpose:
        'Изменить позицию: название, полку, описание или пересчитанный остаток. Если товар привезли или забрали, это движение.',
      fields: ASSET_EDIT,
      needs: [BY_NAME],
    },
  },
  UPDATE_ASSETS_BATCH: {
    tool: 'asset.update',
    idOf: 'assets',
    runs: 'update',
    changesRecords: true,
    // Several items change at once, so the user is asked regardless of the payload.
    asks: () => true,
    offline: true,
    offlineInTeam: true,
    describe: () => 'позиции склада',
    done: 'updated',
    // `move_zero_stock` is looked at first: when it is set, the phrase speaks of all empty items
    // even if `items` is filled too. Otherwise four entries give «Переношу 4 позиц.».
    progress: ({ move_zero_stock, items }) => {
      if (move_zero_stock) return 'Переношу все нулевые остатки…';
      return countOf(items) > 0 ? `Переношу ${countOf(items)} позиц.` : 'Обновляю позиции…';
    },
    schema: {
      purpose: 'Изменить сразу несколько позиций.',
      fields: {
        items: list(record(ASSET_EDIT)),
        move_zero_stock: flag('перенести все позиции с нулевым остатком'),
        section_name: text('полка для всех'),
        create_if_missing: flag(),
      },
      needs: [['items', 'move_zero_stock']],
    },
  },
  CREATE_ASSET_SECTION_DRAFT: {
    tool: 'asset.create',
    idOf: null,
    runs: 'create',
    changesRecords: true,
    leavesRecord: true,
    offline: true,
    offlineInTeam: true,
    describe: ({ name }) => `раздел «${trimText(name) || 'без названия'}»`,
    done: 'created',
    progress: sectionProgress,
    schema: {
      purpose: 'Завести полку склада.',
      fields: { name: text() },
      needs: [['name']],
    },
  },
  UPDATE_ASSET_SECTION_DRAFT: {
    tool: 'asset.update',
    idOf: 'asset_sections',
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: true,
    describe: () => 'раздел',
    done: 'updated',
    // The new name is optional, as only the place in the list may change. An empty name makes the
    // inserted part empty, which leaves «Переименовываю раздел…»; «Краски» gives «Переименовываю
    // раздел → «Краски»…».
    progress: ({ name }) => `Переименовываю раздел${trimText(name) && ` → «${trimText(name)}»`}…`,
    schema: {
      purpose: 'Переименовать полку или сменить её место в списке.',
      fields: { id: ID, name_match: NAME_MATCH, name: text(), sort_order: number() },
      needs: [BY_NAME],
    },
  },
} satisfies Partial<Record<ActionType, ActionSpec>>;
