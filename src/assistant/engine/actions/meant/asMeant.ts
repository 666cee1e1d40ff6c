import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { findSection } from '../../../../core/warehouse/findAssets.ts';
import type { Asset, InventoryEvent } from '../../../../core/warehouse/warehouseTypes.ts';
import { saysCode } from '../../orchestrator/codeWords.ts';
import { ONLY_BY_HAND } from '../../orchestrator/questionFor.ts';
import { NAMES_RECORD } from '../../orchestrator/readFields.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { takesBack } from '../../parser/takesBack.ts';
import { wordsInstead } from '../../parser/wordsInstead.ts';
import { parseArchiveAllTasks } from '../../requests/archiveAllTasks.ts';
import { hasQuestionForm } from '../../requests/questions.ts';
import { isThanks } from '../../requests/smallTalk.ts';
import { isRecordingAction } from '../actionTypes.ts';
import { wantsAnswer } from '../replyChecks.ts';
import { accessAsSaid, type Member } from './accessAsSaid.ts';
import { amountAsSaid, amountsFor, amountsIn, saysOne, uncounted } from './amountAsSaid.ts';
import { betweenShelves, shelfOfAll } from './betweenShelves.ts';
import { BORDER, type TellApart, tellApart } from './clauses.ts';
import { completedTask, taskJustMade } from './completedTask.ts';
import { guessed, isDoubt, type Outcome, takeHints } from './doubt.ts';
import { listenTo, saysAll, saysHalf } from './heard.ts';
import { type KnownStock, onKnownCards } from './knownCards.ts';
import { leftOut } from './leftOut.ts';
import { changeOf, moneyAsMeant, sumAsMoney, withTransfer } from './moneyAsMeant.ts';
import { isIncoming, movementAsSaid } from './movementAsSaid.ts';
import {
  aboutOpenTask,
  type KnownTask,
  movementAsTask,
  orderAboutTask,
  sameTaskAgain,
  taskInsteadOf,
} from './orderAboutTask.ts';
import { peopleAsSaid } from './peopleAsSaid.ts';
import { placesOf } from './places.ts';
import { recordAsMoney } from './recordAsMoney.ts';
import { SHELF, saidKind } from './saidKind.ts';
import { INFINITIVE } from './sameWork.ts';
import {
  type Direction,
  isCounted,
  isDenied,
  isRecounted,
  saidDirections,
  spokenChange,
  spokenDirection,
} from './spokenMovement.ts';
import { taskAsSaid } from './taskAsSaid.ts';
import { toldOtherwise } from './toldOtherwise.ts';
import { PAID } from './whoPays.ts';
import { withoutUnsaid } from './withoutUnsaid.ts';
import { withoutWhen, withPersonOfTitle } from './workInTitle.ts';

export interface KnownRecords extends KnownStock {
  tasks: readonly KnownTask[];
  documents?: readonly { id: string; title: string }[];
  /** Of the books. */
  currency?: string;
  events?: readonly InventoryEvent[];
  /** What the last message has led to. */
  carriedOut?: readonly Pick<ProposedAction, 'type' | 'payload'>[];
  /** All that the last messages say, and their files. */
  heard?: string;
  /** Pictures may say what no words do. */
  hasPictures?: boolean;
  isOnlyCall?: boolean;
  /** All that the answer books. */
  booked?: readonly ProposedAction[];
  /** The types of all calls of the answer. */
  callTypes?: readonly string[];
  members?: readonly Member[];
}

export interface Meant {
  actions: ProposedAction[];
  /** What the user is asked in place of the actions that are missing. */
  question: string | null;
  /** What the model may have got wrong, in its own terms. */
  hints: string[];
  /** Only something is missing. */
  isShort: boolean;
}

const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';

/**
 * The actions of a language model, held against the user's own words and the stock. A small model knows what has
 * happened and picks the wrong tool for it: an edit for «привезли», a new card for goods that have one.
 */
export function asMeant(proposed: readonly ProposedAction[], records: KnownRecords): Meant {
  const { text, heard = text, people = [], speaker = '', members = [], hasPictures } = records;
  const isOnlyCall = proposed.length === 1;
  const about = tellApart(text, goodsNames(proposed, records.assets));
  const team = { text, heard, people, speaker, members, tasks: records.tasks, isOnlyCall };
  const booked = commentsFirst(withoutTotals(proposed, records.assets)).flatMap((action): Outcome[] => {
    if (hasPictures) return [[action]];
    const sum = action.type === MOVE ? sumAsMoney(action, records, proposed) : recordAsMoney(action, records);
    if (isDoubt(sum) || sum[0] !== action) return [sum];
    const name = records.tasks.find(({ id }) => id === action.payload.id)?.title;
    const card = records.assets.find(({ id }) => id === action.payload.id)?.name;
    const told = peopleAsSaid(withoutUnsaid(withPersonOfTitle(action, people), { text, heard, name }), team);
    // «Два куба, берёзу» completes what was said of the firewood, and so may «к субботе».
    const subject = name ?? card ?? '';
    const isDetail =
      !withoutWhen(text).includes(' ') ||
      (listenTo(records.earlier)(subject).length > 0 && listenTo(text)(subject).length === 0);
    const copied = isDetail || !isOnlyCall ? undefined : told.find((one) => copiesMessage(one, text));
    if (copied) return [[guessed(copied, COPIED)]];
    return told.map((one) => amountAsSaid(one, { ...records, about }, isOnlyCall));
  });
  const onCards = onKnownCards(booked.flatMap(actionsOf), records);
  onCards.actions = withTransfer(onCards.actions, records.assets);
  const moves = onCards.actions.filter(({ type }) => type === MOVE);
  // With goods and money going both ways, nobody can say which verb belongs to which.
  const isOneWay = new Set(moves.map(({ payload }) => isIncoming(payload.event_type))).size === 1;
  // What another call changes needs no change instead of this one.
  const tasks = records.tasks.filter(({ id }) => !proposed.some(({ payload }) => payload.id === id));
  const callTypes = proposed.map(({ type }) => type);
  const known = { ...records, tasks, callTypes, isOnlyCall, about, booked: onCards.actions };
  const outcomes = onCards.actions.map((action) => withRightTool(action, known, isOneWay));
  const doubts = [...booked.filter(isDoubt), ...onCards.doubts, ...outcomes.filter(isDoubt)];
  const closed = proposed.flatMap(({ type, payload }) =>
    type === 'ADD_TASK_COMMENT' ? [] : [payload.id ?? payload.entity_id],
  );
  const told = wordsOfAnswer(proposed, records);
  const { actions, hints } = takeHints(
    withTransfer(withoutTwins(outcomes.flatMap(actionsOf)), records.assets)
      .map((action) => taskAsSaid(action, records, { closed, told, isOnlyCall }))
      .map((action) => onlyAsked(action, text)),
  );
  const rest = doubts.length === 0 && !hasPictures ? leftOut(actions, records) : null;
  return {
    actions: rest?.action ? [...actions, rest.action] : actions,
    question: doubts[0]?.ask ?? rest?.ask ?? null,
    isShort: rest !== null,
    hints: [...doubts.flatMap(({ hint }) => hint ?? []), ...hints, ...(rest ? [rest.hint] : [])],
  };
}

const COPIED =
  'это слова человека, а не их смысл. Новое дело зовётся «Помыть окна», а рассказ, оплата, выдача и правка — это другие вызовы';

/** «Руслан взял дождевик» as the name of a new task, as a comment or as a note: whoever only copies it has not understood it. */
const copiesMessage = ({ type, payload }: ProposedAction, text: string): boolean =>
  COPYING.includes(type) &&
  [payload.title, payload.description, payload.content]
    .map(trimText)
    .some((written) => saysAll(written, text) && !says(written.split(' ', 1)[0], INFINITIVE));
const COPYING = ['CREATE_TASK_DRAFT', 'UPDATE_TASK_DRAFT', 'ADD_TASK_COMMENT', 'UPDATE_ASSET_DRAFT'];

/** What the answer itself says, and what the records are called that it is about. */
const wordsOfAnswer = (proposed: readonly ProposedAction[], { assets, tasks }: KnownRecords): string =>
  proposed
    .flatMap(({ payload: { id, asset_id, content, description, note, title } }) => [
      assets.find((item) => item.id === (asset_id ?? id))?.name,
      tasks.find((task) => task.id === id)?.title,
      ...[content, description, note, title].map(trimText),
    ])
    .join(' ');

/** What is new has no card yet. */
const goodsNames = (proposed: readonly ProposedAction[], assets: readonly Asset[]): string[] => [
  ...assets.filter((item) => !isMoneyAccount(item)).map(({ name }) => name),
  ...proposed.flatMap(({ type, payload }) => (type === 'CREATE_ASSET_DRAFT' ? [trimText(payload.name)] : [])),
];

/** The words, and what they say of each of several things. */
interface HeardRecords extends KnownRecords {
  about: TellApart;
}

/** The same records with only the words that tell of this card. */
function heardOf(card: Asset | undefined, stock: HeardRecords): HeardRecords {
  const clause = card && !isMoneyAccount(card) && stock.about(card.name)?.clause;
  return clause ? { ...stock, text: clause } : stock;
}

/** «Два сломались» as a write-off of 2 and as the number that is left: the movement says both. */
function withoutTotals(actions: readonly ProposedAction[], assets: readonly Asset[]): ProposedAction[] {
  const isTold = ({ type, payload: { id, quantity } }: ProposedAction) =>
    type === 'UPDATE_ASSET_DRAFT' &&
    actions.some(({ type: other, payload: { asset_id, quantity_change } }) => {
      const before = Number(assets.find((item) => item.id === id)?.quantity);
      const after = [before - Number(quantity_change), before + Number(quantity_change)];
      return other === MOVE && asset_id === id && after.includes(Number(quantity));
    });
  return actions.filter((action) => !isTold(action));
}

/** An important task closes only once its conclusion is written. A task that is made here has no id yet. */
function commentsFirst(actions: readonly ProposedAction[]): ProposedAction[] {
  const isFirst = ({ type, payload }: ProposedAction) => type === 'ADD_TASK_COMMENT' && Boolean(payload.id);
  return [...actions.filter(isFirst), ...actions.filter((action) => !isFirst(action))];
}

/** One receipt that was called by the item's number, and again by its name, and a payment with an expense beside it. */
const withoutTwins = (actions: readonly ProposedAction[]): ProposedAction[] =>
  actions.filter(({ type, payload }, place) => {
    // «Заправка» and «[Статья: Топливо] Заправка», or nothing
    const tellsAlike = (field: string, other: ActionPayload) =>
      [payload, other].some((one, at, both) => saysAll(trimText(one[field]), trimText(both[1 - at][field])));
    const isTwin = (other: ProposedAction) =>
      other.type === type &&
      MOVED.every((field) => other.payload[field] === payload[field]) &&
      // Goods that were counted once are written off once.
      (payload.event_type === 'written_off' || tellsAlike('note', other.payload)) &&
      tellsAlike('target_location', other.payload);
    const isPayment = ({ payload: { cash_asset_id, quantity_change } }: ProposedAction) =>
      cash_asset_id === payload.asset_id && quantity_change === payload.quantity_change;
    const isMoved = payload.asset_id || payload.debt_asset_id;
    return !isMoved || (actions.findIndex(isTwin) === place && !(payload.asset_id && actions.some(isPayment)));
  });
const MOVED = ['asset_id', 'debt_asset_id', 'event_type', 'quantity_change'];

/** «А моцареллу мы списывали?» */
const ONLY_ASKED = 'человек спрашивает, а не поручает. Ответь словами, если записывать нечего';

/** A question wants an answer, and neither a new record nor the screen that may hold one. */
function onlyAsked(action: ProposedAction, text: string): ProposedAction {
  if (action.type === 'OPEN_APP_VIEW' && hasQuestionForm(text))
    return { ...action, payload: { ...action.payload, _hint: ONLY_ASKED } };
  return wantsAnswer(text) && isRecordingAction(action) ? guessed(action, ONLY_ASKED) : action;
}

const actionsOf = (outcome: Outcome): ProposedAction[] => (isDoubt(outcome) ? [] : outcome);

function withRightTool(action: ProposedAction, records: HeardRecords, isOneWay: boolean): Outcome {
  const { payload } = action;
  const card = records.assets.find(({ id }) => id === (payload.asset_id ?? payload.entity_id ?? payload.id));
  const stock = heardOf(card, records);
  const told = saidKind(action, records) ?? toldOtherwise(action, stock);
  if (told) return told;
  switch (action.type) {
    case 'PROPOSE_STATUS_CHANGE':
    case 'UPDATE_ASSET_DRAFT':
      return onKnownShelves(statusOfSome(action, stock) ?? editAsMovement(action, stock), stock);
    case 'UPDATE_INVENTORY_EVENT_DRAFT':
      return [moreOfTheSame(action, stock)];
    case 'UPDATE_ASSETS_BATCH':
      return batchAsMovements(action, stock);
    case 'UPDATE_TASK_DRAFT': {
      // «Праздник отменился, задачу удали» as one that is done
      const deleted = stock.text.split(BORDER).find((clause) => says(clause, DELETE)) ?? '';
      const isOther = !deleted || stock.tasks.some(({ title }) => listenTo(deleted)(title).length > 0);
      if (isOther || payload.status !== 'done' || stock.callTypes?.includes('ARCHIVE_TASKS_BATCH')) return [action];
      const archive = { ...action, type: 'ARCHIVE_TASKS_BATCH', payload: { ids: [payload.id] } };
      return [guessed(archive, 'человек просит удалить задачу, а не закрыть')];
    }
    case 'REMEMBER_FACT':
      return says(stock.text, REMEMBER)
        ? [action]
        : {
            ask: isThanks(stock.text) ? 'Пожалуйста! Что-нибудь ещё?' : 'Запомнить это?',
            hint: 'человек не просил ничего запоминать',
          };
    case 'ARCHIVE_TASKS_BATCH': {
      if (says(stock.text, KEEP)) return { ask: 'Хорошо, ничего не удаляю.', hint: 'человек просит этого не удалять' };
      // «Отчётность сдал» deletes nothing.
      if (!says(`${stock.earlier} ${stock.text}`, DELETES))
        return { ask: '', hint: 'человек не просил удалять: готовую задачу закрывает UPDATE_TASK_DRAFT, status done' };
      const { all: _, ...named } = action.payload;
      if ([named.ids].flat().some(Boolean)) return [{ ...action, payload: named }];
      if (parseArchiveAllTasks(stock.text)) return [action];
      const made = takesBack(stock.text) ? taskJustMade(stock) : null;
      const [task, ...others] = made ? [made] : stock.tasks.filter(({ title }) => saysHalf(stock.text, title));
      if (task && others.length === 0) return [guessed({ ...action, payload: { ids: [task.id] } }, ONLY_THAT)];
      return { ask: 'Какие задачи удалить?', hint: 'назови в ids задачи, которые удалить: all — это все до одной' };
    }
    case 'CREATE_ASSET_DRAFT': {
      const name = trimText(action.payload.section_name);
      const isNewShelf = name && !findSection(stock.sections, name) && says(stock.text, NEW_SHELF);
      return [...(isNewShelf ? [{ ...action, type: 'CREATE_ASSET_SECTION_DRAFT', payload: { name } }] : []), action];
    }
    case 'CREATE_TASK_DRAFT':
      return (
        completedTask(action, stock) ??
        orderAboutTask(action, stock) ??
        sameTaskAgain(action, stock) ??
        (stock.isOnlyCall ? aboutOpenTask(action, stock) : null) ??
        movementAsTask(action, stock.text) ?? [copiesMessage(action, stock.text) ? guessed(action, COPIED) : action]
      );
    case 'UPDATE_TEAM_ACCESS':
      return accessAsSaid(action, stock.text, stock.members);
    default: {
      if (says(stock.text, FORBIDS) || (payload.quantity_change && isDenied(stock.text)))
        return { ask: 'Хорошо, ничего не записываю.', hint: 'этого не было, или человек просит этого не делать' };
      const card = stock.assets.find(({ id, kind }) => id === action.payload.asset_id && kind === 'goods');
      const isCounted = !card || amountsFor(stock.text, [card], undefined).length > 0;
      const task = isCounted ? null : taskInsteadOf(action, card, stock);
      if (task) return task;
      const unsaid = card && !isCounted ? uncounted(action, card, stock.text) : null;
      if (unsaid) return unsaid;
      const money = moneyAsMeant(action, stock);
      if (isDoubt(money)) return money;
      if (money.type !== MOVE) return [money];
      const movement = movementAsSaid(money.payload, stock, isOneWay || stock !== records, records.text);
      const moves = betweenShelves(movement, stock).map((payload) => ({ ...money, payload }));
      const shelf = shelfOfAll(movement, stock);
      return shelf && moves.length === 1
        ? [...moves, { ...action, type: 'UPDATE_ASSET_DRAFT', payload: { id: movement.asset_id, section_id: shelf } }]
        : moves;
    }
  }
}

/** «Отдали в ремонт» as the shelf «Ремонт»: one that nobody has made holds nothing. */
function onKnownShelves(outcome: Outcome, { sections, callTypes }: HeardRecords): Outcome {
  if (isDoubt(outcome) || callTypes?.includes('CREATE_ASSET_SECTION_DRAFT')) return outcome;
  const shelved = outcome.map((action): Outcome => {
    const { section_name, ...others } = action.payload;
    const name = trimText(section_name);
    if (action.type !== 'UPDATE_ASSET_DRAFT' || !name || others.section_id || findSection(sections, name))
      return [action];
    const known = sections.slice(0, SHELVES_SHOWN).map((shelf) => `«${shelf.name}»`);
    const hint = `полки «${name}» нет, есть ${known.join(', ')}`;
    const saysMore = Object.keys(others).some((key) => !NAMES_RECORD.test(key) && !key.startsWith('_'));
    return saysMore
      ? [guessed({ ...action, payload: others }, hint)]
      : { ask: `Полки «${name}» нет. Куда положить?`, hint };
  });
  return shelved.find(isDoubt) ?? shelved.flatMap(actionsOf);
}
const SHELVES_SHOWN = 10;

/** «Заведи полку Аксессуары, туда 12 сумок» */
const NEW_SHELF = russian`\<${SHELF}\>`;
const ONLY_THAT = 'назови в ids только то, что удалить: all — это все задачи';
export const DELETES = russian`\<(?:удал|убер|убра|убир|снес|снос|сотр|стер|вычерк|очист|архив|корзин|отмен|выки|не (?:нуж(?:е)?н|надо|актуальн))`;
const DELETE = russian`\<(?:удал(?:и|ите|ить|яй)|сотри|снеси|вычеркни)\>`;
/** «Не, не удаляй, поставь на завтра» */
const KEEP = russian`\<не (?:удаля|убира|стира|трога)(?:й|йте|ть)\>`;
const REMEMBER = russian`\<(?:запомни|запиши|имей(?:те)? в виду|учти|учитывай|помни|заметь|пометь|сохрани|не забывай|на (?:заметку|будущее))`;
/** «Маркеры не списывай, они ещё пишут» */
const FORBIDS = russian`\<не (?:списыва|выдава|отдава|записыва|проводи|оформля|принима)(?:й|йте|те)?\>`;
/** «Допечатали, ещё 150» */
const MORE = russian`\<еще (?:[а-яё]{2,20} ){0,2}${AMOUNT}`;

/** «Грузчикам ещё 1500» as a new amount of what they got before: it comes on top. */
function moreOfTheSame(action: ProposedAction, { text, events = [] }: KnownRecords): ProposedAction {
  const { id, quantity_change, note } = action.payload;
  const before = events.find((event) => event.id === id);
  const more = readAmount(numeralsToDigits(text).match(MORE)?.groups?.amount);
  if (!before || !more || wordsInstead(text, '') !== null) return action;
  if (![more, Number(before.quantity_change) + more].includes(Number(quantity_change))) return action;
  const { event_type, asset_id, source_location, target_location } = before;
  const places = { source_location, target_location, note: note ?? before.note };
  const payload = { event_type, quantity_change: more, asset_id, ...places };
  return guessed({ ...action, type: MOVE, payload }, `«ещё» — это новое движение, ${MOVE}`);
}
const HAPPENED = russian`\<[а-яё]{3,20}(?:ли|ла)\>`;

const IS_MOVEMENT = 'что пришло или ушло — это движение, CREATE_INVENTORY_EVENT_DRAFT, а не состояние';

/** «Один ламинатор сгорел» and «Эдуард взял лупу» as a status of all that there are: as many have moved as were said. */
function statusOfSome({ payload, ...action }: ProposedAction, stock: KnownStock): Outcome | null {
  const card = stock.assets.find(({ id }) => id === (payload.entity_id ?? payload.id));
  const status = payload.proposed_status ?? payload.status;
  const isTaken = status === 'in_use' && saidDirections(stock.text).includes('issued');
  const event_type = status === 'written_off' ? status : isTaken ? 'issued' : null;
  const isOne = isTaken || (card && saysOne(stock.text, card));
  const [amount = isOne ? 1 : 0] = amountsFor(stock.text, card ? [card] : [], undefined);
  // «Пришла шерсть, 25 метров» as the status of the wool
  const isMoved = amount > 1 || saidDirections(stock.text).length > 0;
  const isThere = payload.proposed_status === 'available' || payload.proposed_status === 'in_use';
  if (
    !event_type &&
    isThere &&
    payload.quantity === undefined &&
    card &&
    isMoved &&
    !saysCode(stock.text, String(status))
  )
    return [guessed({ ...action, payload }, IS_MOVEMENT)];
  if (!event_type || payload.quantity !== undefined || !card || amount >= Number(card.quantity)) return null;
  if (!amount) return [{ ...action, payload: { ...payload, _to_confirm: true } }];
  const movement = { event_type, quantity_change: amount, asset_id: card.id };
  return [{ ...action, type: MOVE, payload: { ...movement, ...placesOf(event_type, card, {}, stock) } }];
}

/** «Привезли 20» sent as an edit that sets 20 is a receipt of 20. */
function editAsMovement(action: ProposedAction, stock: KnownRecords): Outcome {
  const { text, assets } = stock;
  const { quantity, ...edited } = action.payload;
  const card = assets.find(({ id }) => id === (edited.id ?? edited.entity_id));
  if (!card) return [action];
  if (typeof quantity !== 'number') return taskInsteadOf(action, card, stock) ?? [action];
  if (says(text, MINIMUM))
    return { ask: ONLY_BY_HAND, hint: 'минимум меняет только сам человек, в карточке: скажи об этом' };
  const names = edited.name ? [card, { name: String(edited.name) }] : [card];
  const isSize = amountsFor(text, names, undefined).length === 0 && amountsIn(text).includes(quantity);
  // «Десятиметровые кабели теперь в зале»
  if (isSize && Object.keys(edited).some((field) => !NAMES_RECORD.test(field) && !field.startsWith('_')))
    return [{ ...action, payload: edited }];
  if (isMoneyAccount(card)) {
    const isTotal = isRecounted(text) && !says(text, PAID);
    const payload = isTotal ? null : changeOf(card, quantity, stock);
    if (!payload) return [isTotal ? action : guessed(action, TOTAL_OR_MOVEMENT)];
    const money = moneyAsMeant({ ...action, type: MOVE, payload }, stock);
    return isDoubt(money) ? money : [money];
  }
  const before = Number(card.quantity);
  const isMore = readAmount(numeralsToDigits(text).match(MORE)?.groups?.amount) === quantity;
  const event_type =
    spokenDirection(text, quantity) ?? (isMore ? (spokenDirection(stock.earlier) ?? 'received') : null);
  // «Надоили 25 литров»: something has happened, and 25 are hardly all that there is.
  const isUnclear = !event_type && !isCounted(text) && says(text, HAPPENED) && quantity !== before;
  if (isUnclear && amountsFor(text, [card], quantity).includes(quantity)) {
    return {
      ask: `«${card.name}»: всего теперь ${quantity}, или столько пришло?`,
      hint: TOTAL_OR_MOVEMENT,
    };
  }
  return event_type
    ? asMovement(action, card, event_type, stock)
    : (changeNamed(action, card, stock) ?? partMoved(action, card, text) ?? [asTotal(action, card, text)]);
}

const MINIMUM = russian`\<миним`;
const TOTAL_OR_MOVEMENT =
  'quantity — это сколько есть всего. Если столько пришло или ушло, запиши движение, CREATE_INVENTORY_EVENT_DRAFT';

function asMovement(action: ProposedAction, card: Asset, event_type: Direction, stock: KnownStock): Outcome {
  const { quantity, status, description, ...others } = action.payload;
  const before = Number(card.quantity);
  const counted = amountsFor(stock.text, [card], quantity);
  // «Спиши остаток»: all that there is.
  const moved =
    spokenChange(counted.length > 0 ? counted : amountsIn(stock.text), before, Number(quantity)) ??
    (quantity === 0 ? before : null);
  if (!moved) return [guessed(action, TOTAL_OR_MOVEMENT)];
  // What has left is told by the movement, and the rest is as good as before.
  if (status && status !== 'written_off' && status !== 'in_use') others.status = status;
  // «Ира взяла» as an edit that puts the goods on the shelf «Ира».
  const places = placesOf(event_type, card, { target_location: others.section_name, note: description }, stock);
  const movement = { event_type, quantity_change: moved, asset_id: card.id, ...places };
  const restates = ['id', 'name', 'name_match', 'unit', 'section_id', 'section_name'];
  const changesMore = Object.keys(others).some((field) => !restates.includes(field) && !field.startsWith('_'));
  return [...(changesMore ? [{ ...action, payload: others }] : []), { ...action, type: MOVE, payload: movement }];
}

/** «Докупили сотню»: whoever names the difference, and not the sum, tells of a movement. */
function changeNamed(action: ProposedAction, card: Asset, stock: KnownStock): Outcome | null {
  const after = Number(action.payload.quantity);
  const difference = after - Number(card.quantity);
  const amounts = amountsIn(stock.text);
  if (difference === 0 || amounts.includes(after) || !amounts.includes(Math.abs(difference))) return null;
  if (difference > 0) return asMovement(action, card, 'received', stock);
  return {
    ask: `«${card.name}», ${-difference}: это выдача или списание?`,
    hint: 'запиши движение, CREATE_INVENTORY_EVENT_DRAFT: issued — отдали или потратили, written_off — испортилось или пропало',
  };
}

/** A new total that nobody says to have counted is looked at first: «Минимум перчаток — 30» names none. */
function asTotal(action: ProposedAction, card: Asset, text: string): ProposedAction {
  const { quantity } = action.payload;
  const isTold = quantity === 0 || quantity === Number(card.quantity) || isRecounted(text);
  return isTold ? action : { ...action, payload: { ...action.payload, _to_confirm: true } };
}

/** A part that goes to another shelf is no new total of all. */
function partMoved({ payload }: ProposedAction, card: Asset, text: string): Outcome | null {
  const isPart =
    Number(payload.quantity) < Number(card.quantity) && Boolean(payload.section_id || payload.section_name);
  return isPart && !isCounted(text) ? { ask: `«${card.name}»: перенести всё или только часть?` } : null;
}

/** The same when it edits several items at once. */
function batchAsMovements(action: ProposedAction, stock: HeardRecords): Outcome {
  const items = Array.isArray(action.payload.items) ? action.payload.items : [];
  const outcomes = items.map((payload) => {
    const card = stock.assets.find(({ id }) => id === payload.id);
    return editAsMovement(
      { ...action, type: 'UPDATE_ASSET_DRAFT', payload },
      { ...heardOf(card, stock), isOnlyCall: items.length === 1 },
    );
  });
  const doubt = outcomes.find(isDoubt);
  if (doubt) return doubt;
  const edits = outcomes.flatMap(actionsOf);
  return edits.some(({ type }) => type === MOVE) ? edits : [action];
}
