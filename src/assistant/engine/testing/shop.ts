/*
 * Supplies fixed data for parser tests: builders for single cards and sections, and a ready shop
 * made with them. Its clock stands at 07:00 UTC, which is 10:00 in Moscow, so relative dates come
 * out the same on every run.
 */
import type { Asset, AssetSection, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import type { IntentContext } from '../parser/intentTypes.ts';

/**
 * `more` is spread last and wins over the defaults: a card in «₽» starts as an `account`, and
 * `kind: 'debt'` turns it into a debt. The cast hides that fields not listed here are undefined.
 */
export const card = (id: string, name: string, unit = 'шт', more: Partial<Asset> = {}) =>
  ({
    ...{ id, name, unit, kind: unit === '₽' ? 'account' : 'goods' },
    ...{ category: 'material', status: 'available', quantity: 100, section_id: null, ...more },
  }) as Asset;
export const section = (id: string, name: string) => ({ id, name, sort_order: 0 }) as AssetSection;

/** A small shop, as the parser knows it. */
export const SHOP: IntentContext = {
  workspaceId: 'ws',
  now: new Date('2026-03-09T07:00:00Z'),
  timeZone: 'Europe/Moscow',
  sections: [section('s1', 'Склад'), section('s2', 'Инструмент'), section('s3', 'Полка Б')],
  assets: [
    card('a1', 'Цемент М500', 'упак.', { section_id: 's1' }),
    card('a2', 'Кабель ВВГ', 'м'),
    card('a3', 'Кабель UTP', 'м'),
    card('a4', 'Дрель', 'шт', { section_id: 's2' }),
    card('a5', 'Саморезы', 'шт'),
    card('a6', 'Гвозди', 'кг'),
    card('m1', 'Касса Основная', '₽', { category: 'Касса' }),
    card('m2', 'Сбер', '₽', { category: 'Касса' }),
    card('d1', 'Долг Семёнов', '₽', { kind: 'debt', category: 'Обязательство' }),
  ],
  events: [{ id: 'e1', event_type: 'issued', quantity_change: 2, asset_name: 'Дрель' } as InventoryEvent],
};
