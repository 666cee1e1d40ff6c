import { expect, test } from 'vitest';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { spokenMoney } from './spokenMoney.ts';

const account = (name: string, kind = 'account') => ({ id: name, name, kind }) as Asset;
const assets = [
  ...['Касса на рынке', 'Касса в цехе', 'Карта Анны', 'Карта Сергея', 'Расчётный счёт', 'Наличные'].map((name) =>
    account(name),
  ),
  account('Лампочка', 'goods'),
  account('Долг за ремонт', 'debt'),
];
const tills = ['Касса на рынке', 'Касса в цехе'];

test.each<[text: string, from: string[], to: string[], sums: number[]]>([
  ['перекинула с карты Серёжи на свою 3000', ['Карта Сергея'], ['Карта Анны'], []],
  ['с моей карты ушло 350 за лампочки е27', ['Карта Анны'], [], [350]],
  ['взяла из кассы 500 на такси, в цехе', ['Касса в цехе'], [], []],
  ['сняла с расчётного 9000 наличкой', ['Расчётный счёт'], ['Наличные'], [9000]],
  ['купила 3 лампочки, 900 рублей с карты', ['Карта Анны', 'Карта Сергея'], [], [900]],
  ['с билетов сегодня 2300 в кассу', [], tills, [2300]],
  ['18400 на расчётный, оттуда же 3000 за аренду', ['Расчётный счёт'], ['Расчётный счёт'], [18400, 3000]],
  ['наторговали на 3400, деньги в кассе', [], [], [3400]],
  ['за лампочки отдали 600', [], [], [600]],
  ['продали 3 лампочки по 400, деньги в кассе', [], [], [1200]],
  ['за неделю продали 30 лампочек на 15 ватт', [], [], []],
])('«%s»', (text, from, to, sums) => {
  const money = spokenMoney({ text, assets, speaker: 'Анна Крылова' });
  const names = (accounts: readonly Asset[]) => accounts.map(({ name }) => name);
  expect([names(money.from), names(money.to), money.sums.map(({ amount }) => amount)]).toEqual([from, to, sums]);
});
