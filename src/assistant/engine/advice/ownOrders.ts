import { debtOrders } from './debts.ts';
import { goodsOrders } from './goods.ts';
import { moneyOrders } from './money.ts';
import { taskOrders } from './tasks.ts';
import { type KnownRecords, readTold, type Told } from './told.ts';
import type { Topic } from './topic.ts';

/** Orders about the workspace's own records: what the text seems to want stands first. */
export function ordersFor(told: Told): Record<Topic, string[]> {
  const [money, goods] = [moneyOrders(told), goodsOrders(told)];
  // «Купили муку за 2300» wants both.
  const isPaid = (told.item || told.newGoods) && told.hasPrice;
  return { money, debts: debtOrders(told), goods: isPaid ? [goods[0], money[0]] : goods, tasks: taskOrders(told) };
}

export const ownOrders = (text: string, known: KnownRecords) => ordersFor(readTold(text, known));
