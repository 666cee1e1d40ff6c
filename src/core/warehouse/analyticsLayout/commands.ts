/*
 * Turns a Russian chat message into a changed overview layout and a spoken answer. A message is
 * tried as a ready-made preset first, then as a reset, and only then goes through a chain of card
 * steps, next to a separate reading of the movement filter. The steps share one convention: a step
 * that has nothing to do returns the very array it was given, and that identity is how the end of
 * the chain knows whether anything happened. Whether a message is meant for the layout at all is a
 * separate question, which `applyAnalyticsCommand` does not ask.
 */
import { nameStems } from '../../text/matchNames.ts';
import { normalizeText } from '../../text/normalizeText.ts';
import { russian } from '../../text/russianPattern.ts';
import { movementWords } from '../movementWords.ts';
import { type AnalyticsCard, type AnalyticsLayout, defaultAnalyticsLayout, type LayoutSection } from './layout.ts';
import { describeEventTypeFilter, parseEventTypeFilter } from './operationFilter.ts';

const ANALYTICS_PRESETS = [
  { id: 'all_shelves', label: 'Все полки', hint: 'все разделы видны' },
  { id: 'no_tasks', label: 'Без задач', hint: 'скрыть задачи' },
  { id: 'stock_only', label: 'Только склад', hint: 'полки без задач и ленты операций' },
] as const;

type AnalyticsPresetId = (typeof ANALYTICS_PRESETS)[number]['id'];

/** A name that begins so is a word of the command and no shelf. */
const LAYOUT_KEYWORD_PATTERN = russian`^(?:задач|бюджет|операц|все|${movementWords(['cases', 'spoken'])})`;

/**
 * These pieces are strings and not patterns, because they are spliced into the larger `russian`
 * patterns below.
 */
const HIDE = '(?:скрой|убери|без)';
/** «Скрой раздел задачи», «скрой операции и задачи» */
const BLOCK = '(?:[а-яё ]{3,30} и )?(?:(?:блок|раздел) )?(?:общий )?';
const SHELF = 'полк(?:а|у|и|е)?';
const CARD = `(?:раздел|${SHELF}|карточк(?:а|у|и)?)`;
/**
 * Takes up to 40 characters and stops only at a closing quote, so without quotes it can run on
 * past the name. `nameIn` and `isNamed` allow for that.
 */
const NAME = '[«"]?(?<name>[^»"]{2,40})';

/**
 * One match here outweighs every match in `IS_LAYOUT_COMMAND`: «в аналитике выгрузи в excel»
 * speaks of the overview, yet asks for a file.
 */
const IS_REPORT_REQUEST = [
  russian`выгруз|пдф|excel|колонк|как таблиц|на лист|выписк|отчет|скинь|\<(?:pdf|xls|xlsx|a4)\>`,
  russian`${HIDE} (?:раздел )?(?:пришл|ушл|остал)`,
  russian`отдельн\w{0,3} счет|выдел\w{0,6} в счет`,
];

/** «верни всё как было» may as well mean the last order. */
const RESET = russian`верни все(?= ?(?:[.!]|$)| (?:раздел|полк|блок|карточ|на экран|в аналитик))|сбрось (?:аналитик|конструктор)`;

/**
 * One match is enough. The verbs differ from line to line on purpose of meaning: «убери раздел
 * Бар» fails here, but passes once «в аналитике» is added.
 */
const IS_LAYOUT_COMMAND = [
  russian`вариац\w{0,4} (?:без|все|только)|поставь вариац`,
  russian`в аналитик|на экране аналитик|конструктор аналитик`,
  russian`(?:вид|отображен\w{0,3}|настрой\w{0,4}|блоки?) (?:[^\s]{1,30} )?аналитик|аналитик\w{0,3} (?:вид|отображен|настрой)`,
  // «убери задачу помыть пол», «верни все стулья на склад» mean records and no blocks.
  russian`(?:скрой|убери|верни|покажи) (?:(?:блок|раздел) )?(?:задач(?![уе])|бюджет|операц(?!ию))`,
  russian`(?:скрой|убери|верни) (?:(?:блок|раздел) )?последние операц`,
  // «Убери раздел» may mean the shelf itself.
  russian`(?:скрой|верни) ${CARD} |^(?:подними )?${CARD} [^,]{2,40} наверх ?[.!]?$`,
  russian`только (?:раздел|полк)|покажи только|задач.{0,12}наверх|наверх (?:раздел|полк|бюджет|задач)`,
  RESET,
  russian`(?:скрой|убери|верни|покажи только|только раздел|только полк|наверх|вниз).{0,48}(?:аналитик|на экране)`,
];

/** Whether a message changes what the warehouse overview shows. Requests of files and report edits do not. */
export const isAnalyticsLayoutCommand = (text: string): boolean =>
  !IS_REPORT_REQUEST.some((pattern) => pattern.test(text)) && IS_LAYOUT_COMMAND.some((pattern) => pattern.test(text));

/**
 * Sections are shown again by two of the presets, while «без задач» leaves them as they are. Tasks
 * or operations that are already hidden stay hidden under every preset, since nothing here shows
 * them.
 */
function applyAnalyticsPreset(preset: AnalyticsPresetId, layout: AnalyticsLayout): AnalyticsLayout {
  const cards = layout.cards.map((card) => {
    // Only «все полки» also lifts a shelf's limit to certain items; «только склад» keeps it.
    if (card.kind === 'section' && preset !== 'no_tasks')
      return { ...card, hidden: false, assetIds: preset === 'all_shelves' ? null : card.assetIds };
    const isHidden = card.kind === 'tasks' ? preset !== 'all_shelves' : card.kind === 'ops' && preset === 'stock_only';
    return isHidden ? { ...card, hidden: true } : card;
  });
  return { ...layout, v: 1, cards };
}

export interface AnalyticsChange {
  layout: AnalyticsLayout;
  say: string;
}

/** What a command makes of the layout, with the assistant's answer; null when it changes nothing. */
export function applyAnalyticsCommand(
  text: string,
  layout: AnalyticsLayout,
  sections: readonly LayoutSection[],
): AnalyticsChange | null {
  // Has to come before the reset: «верни все полки» fits both, and the preset keeps the order of
  // the cards and the movement filter, which a reset drops.
  const preset = findPreset(text);
  if (preset) {
    const changed = applyAnalyticsPreset(preset.id, layout);
    return { layout: changed, say: `Поставила вариацию «${preset.label}». На экране: ${shownNames(changed)}.` };
  }
  if (RESET.test(text) || russian`конструктор с нул|как по умолчан`.test(text)) {
    return {
      layout: defaultAnalyticsLayout(sections),
      say: 'Сбросила конструктор аналитики: все разделы и блоки снова на месте. Открой «Аналитика».',
    };
  }

  // Undefined leaves the stored filter alone, null opens it to all types, and a list replaces it.
  const eventTypes = parseEventTypeFilter(text);
  // Each step reads the whole text again, but gets the cards as the step before left them.
  const cards = CARD_STEPS.reduce((current, step) => step(text, current), layout.cards);
  // Compares the arrays themselves and not their contents. A step that copied the list without
  // need would turn any message into a command.
  if (eventTypes === undefined && cards === layout.cards) return null;

  const changed: AnalyticsLayout = {
    ...layout,
    v: 1,
    cards,
    eventTypes: eventTypes === undefined ? layout.eventTypes : eventTypes,
  };
  const say = `Обновила конструктор аналитики.${filterReply(eventTypes)} Сейчас на экране: ${shownNames(changed)}. Открой «Аналитика» или нажми «Конструктор» там же.`;
  return { layout: changed, say };
}

function findPreset(text: string): (typeof ANALYTICS_PRESETS)[number] | undefined {
  // A report can be asked for in the same words, so these texts never choose a preset.
  if (russian`выписк|отчет|скинь|пдф|pdf`.test(text)) return undefined;
  const [allShelves, noTasks, stockOnly] = ANALYTICS_PRESETS;
  // Asked before «без задач», because «склад без задач» contains it and would otherwise lose the
  // hiding of the operations.
  if (russian`только склад|без задач.{0,12}без операц|склад без задач`.test(text)) return stockOnly;
  // Without one of these words «без задач» is no preset, and the first card step hides the tasks
  // instead.
  if (russian`без задач`.test(text) && russian`вариац|конструктор|в аналитик`.test(text)) return noTasks;
  return russian`все (?:полк|раздел)`.test(text) && !russian`кроме`.test(text) ? allShelves : undefined;
}

/** Gives the same list back when the text does not concern it. */
type CardStep = (text: string, cards: AnalyticsCard[]) => AnalyticsCard[];

/**
 * A shelf with «бюджет» in its name counts as well. It is what remains after
 * `mergeAnalyticsLayout`, which drops cards of the kind `budget`.
 */
const isBudget = ({ kind, title }: AnalyticsCard): boolean =>
  kind === 'budget' || (kind === 'section' && normalizeText(title).includes('бюджет'));

const setHidden = (
  pattern: RegExp,
  hidden: boolean,
  concerns: (card: AnalyticsCard) => boolean,
  unless?: RegExp,
): CardStep => {
  // Copies the cards only if one of those concerned is in the other state. «Скрой задачи» with the
  // tasks already hidden gives the same list back. A missing `hidden` counts as shown.
  return (text, cards) =>
    pattern.test(text) && !unless?.test(text) && cards.some((card) => concerns(card) && Boolean(card.hidden) !== hidden)
      ? cards.map((card) => (concerns(card) ? { ...card, hidden } : card))
      : cards;
};

const isTasks = ({ kind }: AnalyticsCard): boolean => kind === 'tasks';
const isOps = ({ kind }: AnalyticsCard): boolean => kind === 'ops';
const isSection = ({ kind }: AnalyticsCard): boolean => kind === 'section';

/**
 * The first pattern that matches gives the name, so the order counts: for «покажи только раздел
 * Бар» the second finds «Бар», the third would find «раздел Бар».
 */
const ONLY_SECTION = [
  russian`в аналитик\w{0,3} только ${NAME}`,
  russian`только (?:раздел|${SHELF}) ${NAME}`,
  russian`покажи только ${NAME}`,
  russian`только ${NAME} в аналитик`,
];
const TO_TOP = [
  russian`${CARD} ${NAME}[»"]? наверх`,
  russian`[«"](?<name>[^»"]{2,40})[»"] наверх`,
  russian`наверх ${NAME}`,
];

const showOnlySection: CardStep = (text, cards) => {
  const name = nameIn(text, ONLY_SECTION);
  // «Покажи только ушло» names none, and would leave nothing on the screen.
  const isKnown = name !== '' && cards.some((card) => isSection(card) && isNamed(card, name));
  // «Только задачи» or a word for movements is left to the other steps and to the filter, even if
  // a shelf has such a name.
  if (!isKnown || LAYOUT_KEYWORD_PATTERN.test(name)) return cards;
  // Sets every card, so tasks and operations disappear too, and a matching shelf that was hidden
  // comes back.
  return cards.map((card) => ({ ...card, hidden: !isSection(card) || !isNamed(card, name) }));
};

const hideSection =
  (verb: string, hidden: boolean): CardStep =>
  (text, cards) => {
    const name = nameIn(text, [russian`${verb} ${CARD} ${NAME}`]);
    // The state is part of the condition, so hiding a hidden shelf leaves the list untouched.
    const isMeant = (card: AnalyticsCard) => isSection(card) && isNamed(card, name) && Boolean(card.hidden) !== hidden;
    return name && cards.some(isMeant) ? cards.map((card) => (isMeant(card) ? { ...card, hidden } : card)) : cards;
  };

const moveNamedToTop: CardStep = (text, cards) => {
  const name = nameIn(text, TO_TOP);
  if (!name) return cards;
  const isMeant = (card: AnalyticsCard) =>
    (name.includes('задач') && isTasks(card)) ||
    (name.includes('бюджет') && card.kind === 'budget') ||
    (name.includes('операц') && isOps(card)) ||
    (isSection(card) && isNamed(card, name));
  return moveToTop(cards, isMeant);
};

/**
 * Needed beside the step above, whose patterns want a word such as «раздел», a quoted name, or the
 * name after «наверх». «Задачи наверх» has none of these.
 */
const moveTasksToTop: CardStep = (text, cards) =>
  russian`задач.{0,12}наверх|блок задач наверх`.test(text) ? moveToTop(cards, isTasks) : cards;

/** A later step can undo an earlier one: «скрой задачи и покажи задачи» ends with the tasks shown. */
const CARD_STEPS: CardStep[] = [
  setHidden(russian`${HIDE} ${BLOCK}задач`, true, isTasks),
  setHidden(russian`(?:верни|покажи) ${BLOCK}задач`, false, isTasks),
  setHidden(russian`${HIDE} ${BLOCK}(?:операц|последн)`, true, isOps),
  setHidden(russian`верни ${BLOCK}(?:последние )?операц|покажи операц`, false, isOps),
  setHidden(russian`${HIDE} ${BLOCK}бюджет`, true, isBudget, russian`счет`),
  setHidden(russian`(?:верни|покажи) ${BLOCK}бюджет`, false, isBudget, russian`счет`),
  showOnlySection,
  hideSection('(?:скрой|убери)', true),
  hideSection('верни', false),
  moveNamedToTop,
  moveTasksToTop,
  setHidden(russian`все раздел|покажи все раздел|сбрось фильтр раздел`, false, isSection),
];

/**
 * Moves just the first card that fits and keeps the order of the rest: tasks, a, b, ops with b
 * meant becomes b, tasks, a, ops. A hidden card moves but stays hidden.
 */
function moveToTop(cards: AnalyticsCard[], isMeant: (card: AnalyticsCard) => boolean): AnalyticsCard[] {
  const card = cards.find(isMeant);
  return card && card !== cards[0] ? [card, ...cards.filter((other) => other !== card)] : cards;
}

function nameIn(text: string, patterns: RegExp[]): string {
  const name = patterns.map((pattern) => text.match(pattern)?.groups?.name).find(Boolean) ?? '';
  // «Покажи только инструменты в аналитике» yields «инструменты в аналитике», and the tail is cut
  // off here.
  return normalizeText(name.replace(russian` в аналитик.{0,40}$`, ''));
}

function isNamed({ title }: AnalyticsCard, name: string): boolean {
  // «Покажи только кухню»
  const [own, said] = [title, name].map((text) => nameStems(text ?? ''));
  // Looks both ways, since the said name may be shorter than the title or run on beyond it. An
  // untitled card would be contained in any name, hence the first condition; callers turn away an
  // empty name themselves.
  return own !== '' && (own.includes(said) || said.includes(own));
}

const SHOWN_NAMES_MAX = 8;

function shownNames({ cards }: AnalyticsLayout): string {
  // A card without a title is named by its kind.
  const names = cards.filter(({ hidden }) => !hidden).map(({ title, kind }) => title || kind);
  return names.slice(0, SHOWN_NAMES_MAX).join(', ') + (names.length > SHOWN_NAMES_MAX ? '…' : '');
}

/**
 * Tells the same three cases apart as `parseEventTypeFilter`. An empty list comes from a text such
 * as «только списания без списаний», which excludes all that it names.
 */
function filterReply(eventTypes: string[] | null | undefined): string {
  if (eventTypes === undefined) return '';
  if (eventTypes === null) return ' Операции: все типы.';
  return eventTypes.length > 0 ? ` Операции: ${describeEventTypeFilter(eventTypes)}.` : ' Операции: ничего.';
}
