/*
 * Gives each topic its fixed questions; those on goods begin with the item and shelf that were
 * recognised, so the most specific comes first.
 */
import type { Told } from './told.ts';
import type { Topic } from './topic.ts';

export function questionsAbout({ item, shelf }: Told): Record<Topic, string[]> {
  return {
    money: ['сколько денег на счетах', 'финансовый отчёт за месяц в pdf'],
    debts: ['сколько у нас долгов'],
    goods: [
      ...(item ? [`сколько осталось ${item.name}`] : []),
      ...(shelf ? [`что осталось на полке ${shelf.name}`] : []),
      'покажи остатки',
    ],
    tasks: ['покажи задачи', 'что просрочено'],
  };
}
