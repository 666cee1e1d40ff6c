import { allMatches, russian, says } from '../../../core/text/russianPattern.ts';
import { countedUnit, unitOfWord } from '../../../core/text/unitWords.ts';
import type { StockMoveType } from '../../../core/warehouse/movementTable.ts';
import { ASKED_MOVEMENT, movementWords } from '../../../core/warehouse/movementWords.ts';
import type { Asset, AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { namedInFull } from '../../../reports/namedInFull.ts';
import { recordsHeard } from '../orchestrator/heard.ts';
import { accountsIn, goesAcross, leavesShelf } from '../orchestrator/saidWays.ts';
import { isPlace } from '../parser/stock/places.ts';
import { noteOf } from './tasks.ts';
import { HANDED, shelfHeard, type Told } from './told.ts';

/** «Завяли», «потеряли»: the reason of a write-off */
const LOST = russian`\<(?<how>${movementWords(['spoken'], 'written_off')})`;

/** «Выдали на кухню» takes it off the balance, as no transfer does. */
const ISSUED = russian`\<(?:${movementWords(ASKED_MOVEMENT, 'issued')}|дали\>)`;

/** «На ярмарку», «в ремонт», «на полку Двор», but not «в баре», «в долг» */
const GOAL = russian`\<(?:на|во?) (?:полку |раздел )?(?!долг\>|полк|[а-яё]{1,20}[^ое]е\>)[а-яё]{3,20}(?: \d{1,6}(?= со?\>|$))?`;

/** «С полки Товары на продажу» says nothing of where they go. */
function goalIn(text: string, sections: readonly AssetSection[]): string {
  const names = namedInFull(text, sections).places;
  const isInName = ({ index = 0 }: RegExpMatchArray) => names.some(({ from, to }) => from < index && index < to);
  const [goal = ''] = allMatches(text, GOAL).find((match) => !isInName(match)) ?? [];
  return goal.trim();
}

const STOCK = russian`\<склад`;

/** What can be one of two is offered for both: «20 пачек бумаги». */
export function goodsOrders(told: Told): string[] {
  const { another } = told;
  const [order, other] = ordersWith(told);
  const isThere = another && (another.quantity > 0 || told.moved === 'received');
  return [order, isThere && told.amount ? ordersWith({ ...told, item: another })[0] : other].filter(Boolean);
}

/** Only what there is can be handed out, and no shop has another's goods. */
function ordersWith(told: Told): string[] {
  const { text, item: named, goods, sections, accounts, amount } = told;
  if (told.newShelf) return [`добавь раздел ${told.newShelf}`];
  const shelfOf = (card?: Asset) => sections.find(({ id }) => id === card?.section_id) ?? sections[0];
  if (told.newGoods && sections.length > 0) {
    const { name } = told.shelf ?? shelfOf(recordsHeard(goods, told.newGoods)[0]);
    return [`пришло ${told.newGoods} на полку ${name}`, noteOf(told)];
  }
  if (told.newGoods) return [`добавь позицию ${told.newGoods}`, noteOf(told)];
  if (!named && amount) return [noteOf(told)];
  const item = named ?? goods.find(({ quantity }) => quantity > 0) ?? goods[0];
  if (!item) return [`добавь позицию Цемент 5 кг${sections.length > 0 ? ` в раздел ${sections[0].name}` : ''}`];

  const shelf = shelfOf(item);
  const from = shelf ? `с полки ${shelf.name}` : 'со склада';
  const receive = `пришло ${counted(item, amount || (named ? 1 : 5), told.counted)} на ${shelf ? `полку ${shelf.name}` : 'склад'}`;
  const balance = `сколько осталось ${item.name}`;
  const said = goalIn(text, sections);
  // «Положи 3 зайца в готовое», where they stand; «верни на склад», where no shelf is called so
  const goalShelf = shelfHeard(sections, said);
  const isPut = (goalShelf ?? (says(said, STOCK) ? shelf : null)) === shelf;
  const moved = told.moved === 'received' && !isPut ? movedFrom(told, said) : told.moved;
  // «Вернули» is to us or from us.
  const isPlain = named && moved && !says(text, HANDED);
  if (named && amount && told.isCounted) return [`поставь остаток ${item.name} ${amount}`, balance];
  if (named && (moved || amount) && moved !== 'received' && item.quantity < (amount || 1))
    return [balance, noteOf(told)];
  if (item.quantity <= 0) return [receive];
  const some = counted(item, Math.min(item.quantity, amount || 1), told.counted);
  const others = sections.filter((section) => section !== shelf);
  // «Продали шлем на Сбер»
  const isPaidTo = told.sum && accountsIn(said, accounts).length > 0;
  const goal = isPut || isPaidTo || !isPlace(said.replace(/^\S+ /, '')) ? '' : said;
  const target = shelfHeard(others, goal) ?? (moved === 'transferred' ? others[0] : undefined);
  const isIssued = moved === 'issued' && says(told.unnamed, ISSUED);
  const taker = told.whom ?? (target ? isIssued && `на полку ${target.name}` : goal);
  const issue = `выдай ${some} ${from} ${(moved !== 'received' && taker) || 'на объект'}`;
  if (moved === 'written_off') return [`спиши ${some} ${from}, ${text.match(LOST)?.groups?.how ?? 'брак'}`, issue];
  if (named && target && moved !== 'received' && !isIssued)
    return [`перемести ${some} ${from} на полку ${target.name}`, isPlain ? balance : issue];
  // «Отдали 5 л масла в бокс 1» takes none of what that shelf has.
  const hasCome = moved === 'received' || (isPut && (goalShelf || !isIssued));
  const orders = hasCome || !named ? [receive, issue] : [issue, receive];
  return isPlain ? [orders[0], balance] : orders;
}

/** «Привезли из сарая в теплицу», «повар получил из сарая», «на кухню дали»: nothing has come from elsewhere. */
function movedFrom({ text, unnamed, sections }: Told, goal: string): StockMoveType {
  if (says(unnamed, ISSUED) && shelfHeard(sections, goal)) return 'issued';
  return goesAcross(text, sections) ? 'transferred' : leavesShelf(text, sections) ? 'issued' : 'received';
}

/** «1 банка» would stand in the wrong case, and of other words nobody knows the forms. */
function counted({ name, unit }: Asset, count: number, said = ''): string {
  // «2 мешка», where it is kept in kilograms: the order asks.
  const saidUnit = unitOfWord(said.replace(/^[\d\s,.]+/, ''));
  if (saidUnit && saidUnit !== (unitOfWord(unit) ?? unit)) return `${said.trim()} ${name}`;
  const word = countedUnit(count, unit);
  const isClear = count > 1 ? unitOfWord(unit) : /^[а-я]{1,3}\.?$/.test(word);
  return [count, isClear ? word : '', name].filter(Boolean).join(' ');
}
