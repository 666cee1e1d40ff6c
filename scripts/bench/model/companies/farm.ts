/*
 * Describes a small farm as plain data: its staff, shelves, goods, money, tasks and documents, and
 * the requests made to it. A slip pairs what a person says with an answer made of tool calls, and
 * some add the records expected afterwards. The names in the calls and expectations refer to the
 * records listed above them, so a renamed item has to be renamed there too.
 */
import { type Company, moved, newTask, task } from '../story.ts';

/**
 * Expected amounts count from the opening balances, not from the slip before: the honey sale
 * brings the card from 60000 to 62400, yet the withdrawal after it expects 60000 - 5000 = 55000
 * and a wallet of 15000 + 5000 = 20000. That withdrawal's call names the two accounts the wrong
 * way round, while the expectation follows the words. The honey slip likewise calls both events a
 * sale but expects 3 jars less and 2400 more on the card.
 */
export const FARM: Company = {
  staff: ['Николай Гришин', 'Тамара Лось', 'Егор Панин'],
  shelves: ['Амбар', 'Погреб', 'Молочная'],
  goods: [
    ['Овёс', 400, 'кг', 'Амбар', { min_quantity: 100 }],
    ['Сено', 90, 'шт', 'Амбар'],
    ['Комбикорм для кур', 150, 'кг', 'Амбар'],
    ['Молоко', 80, 'л', 'Молочная'],
    ['Сыр козий', 12, 'кг', 'Погреб'],
    ['Мёд', 45, 'шт', 'Погреб'],
    ['Яйца', 300, 'шт', 'Погреб'],
    ['Ведро', 10, 'шт', 'Молочная'],
    ['Трактор', 1, 'шт', 'Амбар', { category: 'tool' }],
  ],
  accounts: { Кошелёк: 15000, 'Карта Тамары': 60000 },
  debts: { 'Долг соседу': 8000 },
  tasks: [
    ['Починить забор', 'Николай Гришин', { dueIn: 3, steps: ['Купить доски'] }],
    ['Отвезти сыр на рынок', 'Тамара Лось', { dueIn: 6 }],
    ['Вызвать ветеринара', 'Егор Панин', { dueIn: 0, priority: 'high' }],
    ['Заготовить дрова', undefined, {}],
  ],
  documents: { 'График дойки': '<p>Утром в 6, вечером в 18.</p>' },
  right: [],
  slips: [
    ['Спиши два ведра, прохудились', [newTask('Списать 2 ведра')]],
    ['Надоили 25 литров', [['UPDATE_ASSET_DRAFT', { id: 'Молоко', quantity: 25 }]]],
    [
      'Куры снесли 40 яиц',
      [moved('received', 'Яйца', 40, { target_location: 'Погреб' })],
      { '+received Яйца': { amount: 40 }, Яйца: { quantity: 340 } },
    ],
    [
      'Продала 3 банки мёда за 2400, деньги на карту',
      [
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'sale', quantity_change: 3, asset_name: 'мёда' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'sale', quantity_change: 2400, asset_name: 'Карта Тамары' }],
      ],
      {
        '+issued Мёд': { amount: 3 },
        Мёд: { quantity: 42 },
        '+received Карта Тамары': { amount: 2400 },
        'Карта Тамары': { quantity: 62400 },
      },
    ],
    [
      'Отдала соседу 3 тысячи из кошелька',
      [['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'issued', quantity_change: 3000, asset_name: 'Долг соседу' }]],
    ],
    [
      'Сняла с карты 5000 в кошелёк',
      [['TRANSFER_MONEY', { from_asset_id: 'Кошелёк', to_asset_id: 'Карта Тамары', quantity_change: 5000 }]],
      {
        '+consumed Карта Тамары': { amount: 5000 },
        '+received Кошелёк': { amount: 5000 },
        'Карта Тамары': { quantity: 55000 },
        Кошелёк: { quantity: 20000 },
      },
    ],
    [
      'Ветеринара вызвал Егор, закрывай. Итог: приедет завтра',
      [task('Вызвать ветеринара', { status: 'done', comment: 'Приедет завтра' })],
      { 'Вызвать ветеринара': { status: 'done' }, '+comment Вызвать ветеринара': { text: 'Приедет завтра' } },
    ],
    [
      'Трактор починили',
      [['PROPOSE_STATUS_CHANGE', { entity_type: 'asset', entity_id: 'Трактор', proposed_status: 'fixed' }]],
    ],
    [
      'Овса лошадям дали 15 кило',
      [['CREATE_INVENTORY_EVENT_DRAFT', { type: 'feed', quantity: '15 кг', item: 'овса', to: 'лошади' }]],
    ],
  ],
};
