/*
 * Reads an order given beside a task's card, where people seldom name the task, by rewriting it
 * into one that does. The patterns find where the title belongs and leave an empty «» there,
 * parseCardEdit fills it with the open task's title, and parseTaskEditByTitle reads the result
 * with that task as its only candidate.
 */
import { DEADLINE_PHRASE } from '../../../src/assistant/engine/dates/russianDate.ts';
import { type IntentContext, type IntentResult, outcomeOf } from '../../../src/assistant/engine/parser/intentTypes.ts';
import { withAssignee } from '../../../src/assistant/engine/parser/tasks/askedAssignee.ts';
import { REPEATED } from '../../../src/assistant/engine/parser/tasks/repetition.ts';
import {
  DONE,
  parseTaskEditByTitle,
  REMOVE,
  type TaskEditOptions,
} from '../../../src/assistant/engine/parser/tasks/taskEdits.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import type { OpenTask } from './openTask.ts';

const TASK = '(?:эт[уаой]{1,2} )?задач[а-яё]{0,3}';
const END = '[,.!]?(?: ?пожалуйста[.!]?)?$';
/**
 * What may follow the word for the task when it has no name. Anything else, such as a quoted
 * title, fails the lookahead and the order stays as it was said.
 */
const REST_OF_ORDER = [
  END,
  `(?:на )?${DEADLINE_PHRASE}`,
  '(?:срок|дедлайн|приоритет|примечан|описан|комментар|[:—])',
  '(?:критическ|высок|средн|обычн|низк)[а-яё]{0,4} приоритет',
];
/** «закрой задачу», «отложи эту задачу до завтра»: beside its card nobody names the task. */
const UNNAMED_TASKS = [
  russian`${TASK}(?= ?${REST_OF_ORDER})`,
  russian`(?:переименуй|назови|назначь|поручи) ${TASK}(?= (?:в|на) )`,
];

/**
 * The reversed word order captures into other instead. A group that took no part is replaced by
 * nothing, so «приоритет высокий» becomes «поставь задаче «» высокий приоритет».
 */
const LEVEL = '(?<level>(?:критическ|высок|средн|обычн|низк)[а-яё]{0,4})';
const CHANGE = '(?:(?:поставь|установи|сделай|измени|добавь|напиши)(?:те)? )?';
/** «отложи», «срок пятница 15:00»: the open task is meant, and belongs where «» stands. */
const WITHOUT_TASK: readonly (readonly [order: RegExp, whole: string])[] = [
  [
    russian`^(?<verb>закрой|заверши|выполни|отложи|приостанови|переименуй|назови)(?:те)?(?: (?:ее|это))?(?= |[.!]|$)`,
    '$<verb> задачу «»',
  ],
  [
    russian`^(?:(?:назначь|поручи)(?:те)?(?: (?:ее|это))?|исполнитель:?) (?:на )?(?!${DEADLINE_PHRASE})`,
    'назначь задачу «» на ',
  ],
  [russian`^(?:${REMOVE} (?:срок|дедлайн)|(?:срок|дедлайн) ${REMOVE})(?=${END})`, 'убери срок задачи «»'],
  [russian`^(?:повторя(?:й(?:те)?|ть) )?(?=${REPEATED})`, 'повторяй задачу «» '],
  [
    russian`^(?:${CHANGE}(?:срок|дедлайн):?|(?:перенеси|(?:пере|по|с)двинь)(?:те)?(?: (?:ее|срок|дедлайн))?) `,
    'срок задачи «» ',
  ],
  [russian`^${DONE}${END}`, 'закрой задачу «»'],
  [
    russian`^${CHANGE}(?:${LEVEL} приоритет|приоритет:? (?<other>(?:критическ|высок|средн|обычн|низк)[а-яё]{0,4}))`,
    'поставь задаче «» $<level>$<other> приоритет',
  ],
  [russian`^${CHANGE}(?<note>примечание|описание)(?=\W)`, 'в задаче «» $<note>'],
];
const THIS = russian`эт[уаой]{1,2} (?=задач)`;

/** An order that was given beside the card of a task. */
export function parseCardEdit(
  text: string,
  task: OpenTask,
  workspaceId: string,
  known: TaskEditOptions & Pick<IntentContext, 'assignees'>,
): IntentResult | null {
  // The lookahead is not part of the match, so only the words for the task are replaced: «отложи
  // эту задачу до завтра» becomes «отложи задачу «» до завтра».
  const unnamed = UNNAMED_TASKS.map((wording) => text.match(wording)?.[0]).find(Boolean);
  // The first wording that fits wins, so in WITHOUT_TASK the removal of a deadline must stand
  // before the general «срок», which would match it too.
  const [short, whole = ''] = (!/задач/i.test(text) && WITHOUT_TASK.find(([wording]) => says(text, wording))) || [];
  const said = short
    ? text.replace(short, whole)
    : unnamed
      ? text.replace(unnamed, `${unnamed.replace(THIS, '')} «»`)
      : text;
  // A function, because in a replacement string a title containing $& would be expanded.
  const order = said.replace('«»', () => `«${spokenTitle(task)}»`);
  return outcomeOf(() => {
    const read = parseTaskEditByTitle(order, workspaceId, { ...known, tasks: [task] });
    return read && withAssignee(read, known);
  });
}

const LONGEST_SPOKEN = 80;

/** As much of the title as an order can hold between its quotes. */
function spokenTitle({ title }: OpenTask): string {
  // Quotes inside the title would close the «» around it early.
  const plain = title.replace(/[\s«»"“”]+/g, ' ').trim();
  // The cut may fall inside a word, so the last piece goes too; a title without spaces keeps its
  // first 80 characters.
  return plain.length <= LONGEST_SPOKEN ? plain : plain.slice(0, LONGEST_SPOKEN).replace(/\s\S*$/, '');
}
