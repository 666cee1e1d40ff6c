/*
 * Feeds phrases to ownOrders in workspaces that hold different records, then parses each
 * suggestion again in the same workspace. A suggestion passes if it yields an action, awaits an
 * answer or is a stock request. The phrases themselves need not parse.
 */
import { expect, test } from 'vitest';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import type { IntentContext } from '../parser/intentTypes.ts';
import { parseLocalIntent } from '../parser/parseLocalIntent.ts';
import { isStockInfoRequest } from '../requests/stockMove.ts';
import { card, section } from '../testing/shop.ts';
import { ownOrders } from './ownOrders.ts';

const sections = [section('pier', 'Причал'), section('shed', 'Сарай')];
const goods = [card('oar', 'Весло', 'шт', { section_id: 'pier' }), card('rope', 'Канат', 'м', { section_id: 'shed' })];
const accounts = [card('till', 'Касса проката', '₽'), card('bank', 'Альфа', '₽')];
const debts = [card('diesel', 'Долг за солярку', '₽', { kind: 'debt' }), card('gleb', 'Глеб', '₽', { kind: 'debt' })];

/**
 * Keys in more win, and both shelves are there by default, so a space without shelves must pass
 * empty sections.
 */
const space = (assets: Asset[], more: Partial<IntentContext> = {}): IntentContext => ({
  ...{ workspaceId: 'ws', assets, sections, events: [], tasks: [], people: [] },
  ...more,
});

/**
 * Goods on no shelf lose section_id together with the sections, or their cards would point to
 * shelves the space lacks.
 */
const SPACES: Record<string, IntentContext> = {
  empty: space([], { sections: [] }),
  'with empty shelves': space([]),
  'of a shop that is sold out': space(goods.map((item) => ({ ...item, quantity: 0 }))),
  'with goods on no shelf': space(
    goods.map((item) => ({ ...item, section_id: null })),
    { sections: [] },
  ),
  'that only counts money': space(accounts, { sections: [] }),
  'that only keeps debts': space(debts, { sections: [] }),
  'with everything': space([...goods, ...accounts, ...debts], {
    tasks: [{ id: 't', title: 'Покрасить лодку', status: 'todo' }] as never,
  }),
};

const SAID = [
  'как тут быть',
  'сломали 2 весла',
  'купили 3 багра',
  'перенесли канат в сарай',
  'получили 700 за лодку',
  'перекинули 300 из кассы на альфу',
  'Глеб вернул 400',
  'взяли 900 в долг у Ирины',
  'лодка покрашена',
  'канат закончился',
  'пропало весло',
  'соседи заплатили 4000',
  'в кассе проката 300',
  'сделай полку Чердак',
  'подмети причал',
  'нам отдали долг 500',
];

test.each(Object.keys(SPACES))('Whatever can be offered in a space %s is an order there', (kind) => {
  for (const text of SAID) {
    // Suggestions of every topic are checked, not just the one spoken of: «подмети причал» in the
    // empty space also gives «добавь кассу Основная».
    const examples = Object.values(ownOrders(text, SPACES[kind])).flat();
    for (const example of examples) {
      const { actions = [], awaitsAnswer } = parseLocalIntent(example, SPACES[kind]) ?? {};
      const works = actions.length > 0 || awaitsAnswer || isStockInfoRequest(example);
      // A soft expectation lets the loops go on, so one run reports every failing pair.
      expect.soft(works, `${text}: ${example}`).toBe(true);
    }
  }
});
