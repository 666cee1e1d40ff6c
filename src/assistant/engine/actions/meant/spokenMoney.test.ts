/*
 * Checks how spoken Russian is read as money: which accounts it leaves or reaches, and which sums
 * it names. Both tables run against one shared asset list and one speaker, so rows differ only in
 * their text. The first compares accounts and bare amounts, the second ties each sum to its
 * account and direction.
 */
import { expect, test } from 'vitest';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { spokenMoney } from './spokenMoney.ts';

const account = (name: string, kind = 'account') => ({ id: name, name, kind }) as Asset;
/**
 * Two tills and two cards let vague words fit several accounts: «с карты» expects both cards, «с
 * моей карты» only the speaker's.
 */
const assets = [
  ...['Касса на рынке', 'Касса в цехе', 'Карта Анны', 'Карта Сергея', 'Расчётный счёт', 'Наличные'].map((name) =>
    account(name),
  ),
  account('Лампочка', 'goods'),
  account('Долг за ремонт', 'debt'),
];
const tills = ['Касса на рынке', 'Касса в цехе'];

// «В кассу» reaches both tills, while «деньги в кассе» moves nothing. Three bulbs at 400 make
// 1200, but a transfer between two accounts expects no sums.
test.each<[text: string, from: string[], to: string[], sums: number[]]>([
  ['перекинула с карты Серёжи на свою 3000', ['Карта Сергея'], ['Карта Анны'], []],
  ['с моей карты ушло 350 за лампочки е27', ['Карта Анны'], [], [350]],
  ['взяла из кассы 500 на такси, в цехе', ['Касса в цехе'], [], [500]],
  ['сняла с расчётного 9000 наличкой', ['Расчётный счёт'], ['Наличные'], [9000]],
  ['переложила 3000 с расчётного в наличку', ['Расчётный счёт'], ['Наличные'], []],
  ['купила 3 лампочки, 900 рублей с карты', ['Карта Анны', 'Карта Сергея'], [], [900]],
  ['с билетов сегодня 2300 в кассу', [], tills, [2300]],
  ['18400 на расчётный, оттуда же 3000 за аренду', ['Расчётный счёт'], ['Расчётный счёт'], [18400, 3000]],
  ['наторговали на 3400, деньги в кассе', [], [], [3400]],
  ['за лампочки отдали 600', [], [], [600]],
  ['продали 3 лампочки по 400, деньги в кассе', [], [], [1200]],
  ['продали 300 кило лампочек по 28, деньги в кассу', [], tills, []],
  ['за неделю продали 30 лампочек на 15 ватт', [], [], []],
])('«%s»', (text, from, to, sums) => {
  const money = spokenMoney({ text, assets, speaker: 'Анна Крылова' });
  const names = (accounts: readonly Asset[]) => accounts.map(({ name }) => name);
  expect([names(money.from), names(money.to), money.sums.map(({ amount }) => amount)]).toEqual([from, to, sums]);
});

// A sum with neither account nor direction is written as its amount alone. In 31000 = 19000 +
// 12000 the whole is expected as the total, not as a third sum.
test.each<[text: string, sums: [amount: number, account?: string, leaves?: boolean][], total?: number]>([
  [
    'за багет 3200 с карты Анны, а 300 за ксерокс из кассы в цехе',
    [
      [3200, 'Карта Анны', true],
      [300, 'Касса в цехе', true],
    ],
  ],
  ['с расчётного 8400 за доставку, грузчикам 1500 наличными', [[8400, 'Расчётный счёт', true], [1500]]],
  ['из кассы на рынке 500 на лёд и 200 пакетов', [[500, 'Касса на рынке', true]]],
  [
    'собрали 31000, на расчётный 19000, на мою карту 12000',
    [
      [19000, 'Расчётный счёт', false],
      [12000, 'Карта Анны', false],
    ],
    31000,
  ],
  [
    '1000 мне на карту, 500 наличкой и 1500 Сергею на карту',
    [[1000, 'Карта Анны', false], [500], [1500, 'Карта Сергея', false]],
  ],
])('each sum of «%s» has its own account', (text, told, total) => {
  const money = spokenMoney({ text, assets, speaker: 'Анна Крылова' });
  // Rebuilding each row pads short tuples with undefined, since toEqual compares array lengths.
  expect(money.sums.map(({ amount, account, leaves }) => [amount, account?.name, leaves])).toEqual(
    told.map(([amount, account, leaves]) => [amount, account, leaves]),
  );
  // Rows without a total assert that none was read.
  expect(money.total).toBe(total);
});
