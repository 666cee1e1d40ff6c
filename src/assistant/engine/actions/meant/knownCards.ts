import { isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { readAmount } from '../../../../core/text/amount.ts';
import { itemStems, nameStems } from '../../../../core/text/matchNames.ts';
import { capitalize, trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits, sizesToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { findAssets, findSection, sectionNameById } from '../../../../core/warehouse/findAssets.ts';
import type { Asset, AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { CHOICES_SHOWN } from '../../parser/answers.ts';
import { isReply } from '../../parser/intentTypes.ts';
import { nameTakenReply } from '../../parser/stock/nameTaken.ts';
import { unitOfAmount, unitOfWord } from '../../parser/stock/units.ts';
import { askForSection, chooseCard } from '../../parser/whichItem.ts';
import { inventoryToolName } from '../inventoryToolName.ts';
import { amountsFor, EACH, sizesIn } from './amountAsSaid.ts';
import { BORDER } from './clauses.ts';
import { type Doubt, guessed, isDoubt, type Outcome } from './doubt.ts';
import { listenExactly, listenTo, saidAmounts, saysAll } from './heard.ts';
import { isCounted, MOVE, saidDirections, spokenDirection, tellsOfDeed } from './spokenMovement.ts';
import { isStillToCome } from './toldOtherwise.ts';
import { ANY_KIND, kindsAsWell, tellingWords } from './whichKind.ts';

export interface KnownStock {
  text: string;
  /** What the person said before: a shelf that was named then still holds. */
  earlier: string;
  assets: readonly Asset[];
  sections: readonly AssetSection[];
  /** The names of all who work here. */
  people?: readonly string[];
  /** The name of who is speaking. */
  speaker?: string;
  /** The items that the answer moves: «14 кило альбиона и 9 клери». */
  moved?: readonly unknown[];
}

const CREATE = 'CREATE_ASSET_DRAFT';
const EDIT = 'UPDATE_ASSET_DRAFT';
const isNew = ({ type }: ProposedAction): boolean => type === CREATE;
const isMovement = ({ type }: ProposedAction): boolean => type === MOVE;

/** Cards of the same goods on other shelves. */
export const namesakesOf = (card: Asset, assets: readonly Asset[]): Asset[] =>
  assets.filter((other) => other !== card && other.status !== 'written_off' && itemStems(other) === itemStems(card));

/** Each movement and edit with the one card that it means, or the question which one that is. */
export function onKnownCards(
  proposed: readonly ProposedAction[],
  known: KnownStock,
): { actions: ProposedAction[]; doubts: Doubt[] } {
  const created = proposed.filter(isNew);
  const stock = { ...known, moved: proposed.map(({ payload }) => payload.asset_id) };
  const found = proposed.map((action) => {
    if (isNew(action)) return existingInstead(withoutItsReceipt(action, proposed), proposed, stock);
    if (isMovement(action)) return withCard(action, created, stock);
    return withoutDoubt(action, action.payload.id ?? action.payload.entity_id, stock);
  });
  return { actions: found.flatMap((outcome) => (isDoubt(outcome) ? [] : outcome)), doubts: found.filter(isDoubt) };
}

const linkOf = ({ client_ref, name }: ActionPayload): string => trimText(client_ref) || trimText(name);
const isMadeBy = ({ payload: movement }: ProposedAction, { payload }: ProposedAction): boolean =>
  !movement.asset_id &&
  [movement.asset_ref, movement.asset_name].some(
    (link) => trimText(link) && [linkOf(payload), trimText(payload.name)].some((name) => isSameName(name, link)),
  );
/** «Саженец туи» and «Саженцы туи» */
const isSameName = (one: string, other: unknown): boolean => nameStems(one) === nameStems(trimText(other));

/** «Привезли 20 метров бархата» as a new card of 20 and a receipt of 20: they came once. */
function withoutItsReceipt(action: ProposedAction, proposed: readonly ProposedAction[]): ProposedAction {
  const { quantity } = action.payload;
  const isReceived = proposed.some(
    (other) =>
      isMovement(other) &&
      isMadeBy(other, action) &&
      other.payload.event_type === 'received' &&
      other.payload.quantity_change === quantity,
  );
  return isReceived ? { ...action, payload: { ...action.payload, quantity: 0 } } : action;
}

const isOnlyCounted = (text: string): boolean => isCounted(text) && saidDirections(text).length === 0;

/** A "new" card that is there already: its movements go on that one, and a quantity that has come is a receipt. */
function existingInstead(action: ProposedAction, proposed: readonly ProposedAction[], stock: KnownStock): Outcome {
  const { name, quantity } = action.payload;
  if (quantity && isStillToCome(stock.text)) return toBuy(trimText(name));
  // «Конусов насчитала 34»
  const [counted, ...others] = isOnlyCounted(stock.text) ? findAssets(goodsIn(stock), trimText(name)) : [];
  if (quantity && counted && others.length === 0 && !says(stock.text, ORDERS_CARD))
    return [{ ...action, type: EDIT, payload: { id: counted.id, quantity } }];
  const cards = existingCards(action, stock);
  if (cards.length === 0) return likeExisting(action, proposed, stock);
  if (proposed.some((other) => isMovement(other) && isMadeBy(other, action))) return [];
  const isReceived = spokenDirection(stock.text) === 'received';
  // «Напечатали 20 магнитов», «дала хлеб в долг на 1200»
  const hasCome =
    isReceived || isDebt(cards[0]) || (saidAmounts(stock.text).includes(Number(quantity)) && tellsOfDeed(stock.text));
  if (!quantity || !hasCome) {
    const reply = nameTakenReply(trimText(name), cards[0].section_id, stock.assets);
    return reply ? { ask: reply.say, hint: `такая позиция уже есть: ${cards[0].id} «${cards[0].name}»` } : [action];
  }
  const doubt = isReceived ? {} : { _to_confirm: true };
  const movement = { event_type: 'received', quantity_change: quantity, asset_name: cards[0].name, ...doubt };
  return withCard({ ...action, type: MOVE, payload: movement }, [], stock);
}

const ORDERS_CARD = russian`\<(?:заве(?:д|ст)|созда|добав|внес|нов(?:ый|ая|ое|ые|ую|ых)\>|позици|карточк|накладн|не было)`;

/** «Привезли рабизин» and «тираж кита приехал» as new cards, while there are «Вакцина Рабизин» and «Кит Тимоша». */
function likeExisting(action: ProposedAction, proposed: readonly ProposedAction[], stock: KnownStock): Outcome {
  const { quantity, section_name, asset_kind } = action.payload;
  const name = trimText(action.payload.name);
  const assets = goodsIn(stock);
  const named = findAssets(assets, name);
  const isReceived = Boolean(quantity) && spokenDirection(stock.text) === 'received';
  const isMoved = proposed.some((other) => isMovement(other) && isMadeBy(other, action));
  if (named.length > 0 && isReceived && !isMoved) {
    const movement = { event_type: 'received', quantity_change: quantity, asset_name: name, _to_confirm: true };
    const payload = section_name ? { ...movement, target_location: section_name } : movement;
    return withCard({ ...action, type: MOVE, payload }, [], { ...stock, assets });
  }
  const isMoney = asset_kind === 'cash' || asset_kind === 'debt';
  if (isMoved || isMoney || says(stock.text, ORDERS_CARD)) return [action];
  const like = named.length > 0 ? named : sameNoun(name, stock);
  if (like.length === 0) return [action];
  const listed = like.map((card) => `${card.id} «${card.name}»`).join(', ');
  return [guessed(action, `уже есть ${listed}. Если речь об этом, запиши движение, ${MOVE}`)];
}

/** «Куртки мужские» are another kind than «Куртки детские». */
function sameNoun(name: string, stock: KnownStock): Asset[] {
  const heard = listenExactly(name);
  const isOther = (card: Asset) =>
    name.split(' ').some((word) => (isKind(word) || /^\d/.test(word)) && listenTo(word)(card.name).length === 0);
  return goodsLike(name, false, stock).filter((card) => heard(card.name.split(' ')[0]).length > 0 && !isOther(card));
}

function existingCards({ payload }: ProposedAction, { assets, sections }: KnownStock): Asset[] {
  const stems = nameStems(trimText(payload.name));
  const shelf = trimText(payload.section_id) || findSection(sections, trimText(payload.section_name))?.id;
  return assets.filter(
    (card) =>
      card.status !== 'written_off' &&
      itemStems(card) === stems &&
      (!shelf || !card.section_id || card.section_id === shelf),
  );
}

function withCard(action: ProposedAction, created: readonly ProposedAction[], stock: KnownStock): Outcome {
  const { payload } = action;
  const { assets, sections } = stock;
  const maker = created.find((creation) => isMadeBy(action, creation));
  const name = trimText(maker?.payload.name ?? payload.asset_name);
  if (payload.asset_id) return withoutDoubt(action, payload.asset_id, stock);
  const existing = maker ? existingCards(maker, stock) : findAssets(assets, name);
  if (maker && existing.length === 0) {
    const shelf = trimText(maker.payload.section_name) || sectionNameById(sections, trimText(maker.payload.section_id));
    const target = payload.event_type === 'received' && !trimText(payload.target_location) ? shelf : undefined;
    return [{ ...action, payload: { ...payload, asset_name: name, ...(target && { target_location: target }) } }];
  }
  if (existing.length === 0) return unknownGoods(action, name, stock);
  const kinds = kindsCounted(existing, stock.text);
  if (kinds.length > 1) {
    const hint = `это ${kinds.map(({ card }) => `${card.id} «${card.name}»`).join(' и ')}: запиши каждую отдельно`;
    const { asset_ref: _, ...shared } = payload;
    return kinds.map(({ card, quantity_change }) =>
      guessed({ ...action, payload: { ...shared, asset_id: card.id, asset_name: card.name, quantity_change } }, hint),
    );
  }

  const place = payload.event_type === 'received' ? payload.target_location : payload.source_location;
  const shelf = findSection(sections, trimText(place));
  const there = shelf ? existing.filter(({ section_id }) => section_id === shelf.id) : [];
  const inFull = existing.filter((item) => saysAll(stock.text, item.name));
  const meant = inFull.length > 0 ? inFull : existing;
  // Which of several shelves is meant shows below.
  const isOneName = meant.every((item) => itemStems(item) === itemStems(meant[0]));
  const one =
    there.length === 1
      ? there[0]
      : isOneName
        ? meant[0]
        : (bestSaid(meant, payload, stock.text) ?? bestSaid(meant, payload, `${stock.earlier} ${stock.text}`));
  const card = one || chooseCard(existing, { ...stock, workspaceId: '', events: [] });
  if (isReply(card)) return { ask: card.say };
  const { asset_ref: _, ...movement } = payload;
  return withoutDoubt(
    { ...action, payload: { ...movement, asset_id: card.id, asset_name: card.name } },
    card.id,
    stock,
  );
}

/** «С0 и с1 побились, по 20 штук», «4 футболки L и 2 M»: the kinds that have each their own word and number there. */
function kindsCounted(cards: readonly Asset[], text: string): { card: Asset; quantity_change: number }[] {
  const each = readAmount(numeralsToDigits(text).match(EACH)?.groups?.amount);
  const parts = text.split(BORDER).map((part) => ({ part, stems: nameStems(part).split(' ') }));
  const wordsOf = (card: Asset) => itemStems(card).split(' ');
  return cards.flatMap((card) => {
    const own = wordsOf(card).filter((word) =>
      cards.every((other) => other === card || !wordsOf(other).includes(word)),
    );
    const told = parts.find(({ stems }) => own.some((word) => stems.includes(word)));
    const [amount = each, ...more] = told && !each ? amountsFor(told.part, [card], undefined) : [];
    return told && amount && more.length === 0 ? [{ card, quantity_change: amount }] : [];
  });
}

/** Of several kinds the one whose own word was said, or which is counted in the unit that was: «две кроны», «6 кило». */
function bestSaid(cards: readonly Asset[], { quantity_change }: ActionPayload, text: string): Asset | undefined {
  const said = new Set(nameStems(sizesToDigits(text)).split(' '));
  const shared = (card: Asset) => tellingWords(itemStems(card)).filter((word) => said.has(word)).length;
  const most = Math.max(...cards.map(shared));
  const best = cards.filter((card) => shared(card) === most);
  const unit = unitOfAmount(numeralsToDigits(text), Number(quantity_change));
  const counted = best.filter((card) => unit !== null && unitOfWord(card.unit ?? '') === unit);
  return [best, counted].find((found) => found.length === 1)?.[0];
}

/** «Надо купить 2 канистры» */
const toBuy = (name: string): Doubt => ({
  ask: `«${capitalize(name)}»: поставить задачу?`,
  hint: 'этого ещё не было: поставь задачу, CREATE_TASK_DRAFT',
});

/** Goods that nobody has entered yet: what has come becomes a card with that quantity, once the person agrees. */
function unknownGoods(action: ProposedAction, name: string, stock: KnownStock): Outcome {
  const { payload } = action;
  if (inventoryToolName(payload).startsWith('money.')) return unknownDebt(action, stock);
  const like = goodsLike(name, payload.event_type === 'received', stock);
  const listed = like.map((card) => `${card.id} «${card.name}»`).join(', ');
  const hint = `позиции «${name}» нет${listed && `, похожи: ${listed}`}`;
  if (like.length > 0) {
    const card = chooseCard(like, { ...stock, workspaceId: '', events: [] });
    if (isReply(card)) return { ask: card.say, hint };
    return [guessed({ ...action, payload: { ...payload, asset_id: card.id, asset_name: card.name } }, hint)];
  }
  if (isStillToCome(stock.text)) return toBuy(name);
  const shelf = findSection(stock.sections, trimText(payload.target_location));
  if (payload.event_type !== 'received' || !shelf) {
    const reply = askForSection(name, { ...stock, workspaceId: '', events: [] });
    return isReply(reply) ? { ask: reply.say, hint } : [action];
  }
  const card = {
    name: capitalize(name),
    quantity: 0,
    unit: unitOfAmount(numeralsToDigits(stock.text), Number(payload.quantity_change)) ?? 'шт',
    section_id: shelf.id,
    client_ref: name,
  };
  return [
    { ...action, type: CREATE, payload: { ...card, _to_confirm: true } },
    { ...action, payload: { ...payload, asset_ref: name, asset_name: card.name, _to_confirm: true } },
  ];
}

const goodsIn = ({ assets }: KnownStock): Asset[] =>
  assets.filter((card) => !isMoneyAccount(card) && card.status !== 'written_off');

/** «Картошка» may be «Картофель». What has come may also be new, unless the whole name was said. */
function goodsLike(name: string, isWhole: boolean, stock: KnownStock): Asset[] {
  const heard = listenTo(name);
  const shared = goodsIn(stock).map((card) => ({ card, words: heard(card.name).length }));
  const most = Math.max(1, ...shared.map(({ words }) => words));
  return shared
    .filter(({ card, words }) => words === most && (!isWhole || words === itemStems(card).split(' ').length))
    .map(({ card }) => card);
}

const KIND = /(?:[ыио]й|[аяоеыи]я|[оеыи]е|[уюя]ю|[ыи]х|[ое]го|[ое]му|[ыи]м)$/;

/** «Обычное молоко» is the one that the speaker means. */
const isKind = (word: string): boolean =>
  (word.length >= 5 && KIND.test(word.toLowerCase()) && !ANY_KIND.test(word.toLowerCase()) && !/^обычн/i.test(word)) ||
  /^\d+[а-яa-z]{1,2}$/i.test(word);

/** «Мужские куртки» and «УЗО 63А» are no «Куртки детские» and no «УЗО 40А»: the word beside the name that it lacks. */
function otherKindSaid(card: Asset, text: string): string | null {
  const own = itemStems(card).split(' ');
  const words = sizesToDigits(text).split(/[\s,.;:!?]+/);
  const noun = words.findIndex((word) => nameStems(word) === own[0]);
  const said = new Set(nameStems(text).split(' '));
  const lacksOne = own.slice(1).some((word) => !said.has(word));
  if (noun < 0 || !lacksOne || isMoneyAccount(card)) return null;
  const beside = [words[noun - 1], words[noun + 1]].filter((word) => word && !own.includes(nameStems(word)));
  const other = beside.find(
    (word) => listenTo(word)(card.name).length === 0 && isKind(word) && unitOfWord(word.replace(/^\d+/, '')) === null,
  );
  return other ? `${words[noun]} ${other}` : null;
}

const kinOf = (card: Asset, stock: KnownStock): Asset[] =>
  goodsIn(stock).filter((item) => itemStems(item).split(' ')[0] === itemStems(card).split(' ')[0]);

const LARGE = russian`\<(?:больш|крупн)`;
const SMALL = russian`\<(?:мал(?:еньк|ый|ая|ую|ые|ых|ого|ой)|мелк)`;

/** «Большой раствор» is the one of 360 ml, and no other kind than the one of 100 ml. */
function ofSize(card: Asset, moved: unknown, stock: KnownStock): Asset | undefined {
  const said = stock.text;
  const sizeOf = ({ name }: Asset) => sizesIn(name).reduce((size, one) => size * one, 1);
  const kin = kinOf(card, stock).toSorted((one, other) => sizeOf(one) - sizeOf(other));
  // «Мелкую, 41/50» names the size itself.
  const figures = numeralsToDigits(said).match(/\d{1,6}/g) ?? [];
  const numbers = figures.map(Number).filter((figure) => figure !== moved);
  const isSized =
    kin.length > 1 &&
    kin.every(({ name }) => sizesIn(name).length > 0 && !sizesIn(name).some((size) => numbers.includes(size)));
  return isSized ? (says(said, LARGE) ? kin.at(-1) : says(said, SMALL) ? kin[0] : undefined) : undefined;
}

/** The other kinds of it go by their ids. */
function otherKindHint(card: Asset, said: string, kin: readonly Asset[]): string {
  const listed = kin
    .filter((item) => item !== card)
    .slice(0, CHOICES_SHOWN)
    .map(({ id, name }) => `${id} «${name}»`)
    .join(', ');
  return `это «${card.name}», а человек говорит «${said}»${listed && `. Есть и ${listed}`}`;
}

/** A payment to a debt that nobody has entered would only fail. */
function unknownDebt(action: ProposedAction, { assets }: KnownStock): Outcome {
  const debts = action.payload.asset_kind === 'debt' ? assets.filter(isDebt) : [];
  const listed = debts.map(({ id, name }) => `${id} «${name}»`).join(', ');
  const question = `Какой долг: ${debts.map(({ name }) => name).join(', ')}?`;
  return debts.length > 0 ? { ask: question, hint: `такого долга нет, есть ${listed}` } : [action];
}

/** Of several cards of one name a model takes any: the one is meant whose shelf was said. */
function withoutDoubt(action: ProposedAction, id: unknown, stock: KnownStock): Outcome {
  const card = stock.assets.find((asset) => asset.id === id);
  const others = card && !isNew(action) ? namesakesOf(card, stock.assets) : [];
  const sized = card && isMovement(action) ? ofSize(card, action.payload.quantity_change, stock) : undefined;
  if (card && sized === card) return [action];
  const otherKind = card && isMovement(action) ? (sized ? stock.text : otherKindSaid(card, stock.text)) : null;
  if (card && otherKind) {
    const payload = sized ? { ...action.payload, asset_id: sized.id, asset_name: sized.name } : action.payload;
    return [guessed({ ...action, payload }, otherKindHint(card, otherKind, sized ? [sized] : kinOf(card, stock)))];
  }
  if (card && isMovement(action) && !isMoneyAccount(card)) {
    const { alike, isTold, meant } = kindsAsWell(card, action.payload.quantity_change, stock);
    if (meant) {
      const payload = { ...action.payload, asset_id: meant.id, asset_name: meant.name };
      return [guessed({ ...action, payload }, `это «${card.name}», а человек говорит о ${meant.id} «${meant.name}»`)];
    }
    if (alike.length > 0 && isTold) return [{ ...action, payload: { ...action.payload, _to_confirm: true } }];
    const kind = chooseCard([card, ...alike], { ...stock, workspaceId: '', events: [] });
    if (isReply(kind)) return { ask: kind.say };
  }
  if (!card || others.length === 0) return [action];
  const heard = listenTo(`${stock.text} ${stock.earlier}`);
  const isSaid = ({ section_id }: Asset) => heard(sectionNameById(stock.sections, section_id) ?? '').length > 0;
  // «Подними в зал» names where the goods go, and not where they lie.
  const { event_type, target_location } = action.payload;
  const target = event_type === 'transferred' ? findSection(stock.sections, trimText(target_location))?.id : undefined;
  const cards = [card, ...others].filter(({ section_id }) => !target || section_id !== target);
  const named = cards.filter(isSaid);
  if (named.includes(card) || (cards.length === 1 && cards[0] === card)) return [action];
  const chosen = named.length === 1 ? named[0] : chooseCard(cards, { ...stock, workspaceId: '', events: [] });
  if (isReply(chosen)) return { ask: chosen.say };
  const field = ['asset_id', 'entity_id'].find((one) => action.payload[one]) ?? 'id';
  return [{ ...action, payload: { ...action.payload, [field]: chosen.id } }];
}
