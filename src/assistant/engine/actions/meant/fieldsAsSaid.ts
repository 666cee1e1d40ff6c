/*
 * Turns one proposed call into the outcomes that the words of the message bear out. The call goes
 * through a chain in which the result of one step feeds the next: new records and shelves, money,
 * other work, title, unsaid and missing fields, deadline, people, amounts. Three exits cut the
 * chain short: an outcome of the money step, a change that is really a new task, and a text that
 * merely copies the message.
 */
import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { amountAsSaid } from './amountAsSaid.ts';
import { spokenTask } from './clausesOfTask.ts';
import { COPIED, completes, copiesMessage } from './copiedMessage.ts';
import { guessed, isDoubt, type Outcome } from './doubt.ts';
import { dueAsSaid } from './dueAsSaid.ts';
import { withFieldsSaid } from './fieldsLeftOut.ts';
import type { HeardRecords } from './knownRecords.ts';
import { newAsOrdered } from './newAccount.ts';
import { peopleAsSaid } from './peopleAsSaid.ts';
import { peopleNamed, withoutTeller } from './peopleNamed.ts';
import { recordAsMoney } from './recordAsMoney.ts';
import { hasSameRoot, namesOther, ordersOther, wordsOf } from './sameWork.ts';
import { withShelfTold } from './shelves.ts';
import { MOVE } from './spokenMovement.ts';
import { sumAsMoney } from './sumAsMoney.ts';
import { OTHER_WORK } from './taskAsSaid.ts';
import { withWhatIsWrong } from './whatIsWrong.ts';
import { RENAMES, withoutUnsaid } from './withoutUnsaid.ts';
import { withoutWhen, withPersonOfTitle } from './workInTitle.ts';

/** «Не позвонить, а съездить» */
const NOT_THAT_WORK = russian`\<не (?<work>[а-яё]{3,20}ть(?:ся)?)\>`;

/** What one call says of money, people, texts and numbers, as the words have it, before anybody asks whether it is the right tool. */
export function fieldsAsSaid(
  called: ProposedAction,
  records: HeardRecords,
  proposed: readonly ProposedAction[],
): Outcome[] {
  const {
    text,
    answer,
    heard = text,
    people = [],
    speaker = '',
    members = [],
    assets,
    tasks,
    isOnlyCall,
    timeZone,
  } = records;
  const action = withShelfTold(newAsOrdered(called, text), records);
  const money = action.type === MOVE ? sumAsMoney(action, records, proposed) : recordAsMoney(action, records, proposed);
  // The comparison is by identity: the chain goes on only while the money step hands back the very
  // object it was given. A step that returned an equal copy would end everything here.
  if (isDoubt(money) || money[0] !== action) return [money];
  const known = tasks.find(({ id }) => id === action.payload.id);
  const task = known?.title;
  const card = assets.find(({ id }) => id === action.payload.id)?.name;
  // «Жанна пусть выставит банку счёт» as a change of «Корпоратив у банка»
  const other = trimText(action.payload.title);
  // A title that orders other work makes a new task, unless the message renames or the work it
  // rejects is this task's own: after «не позвонить, а съездить» a task whose first word shares
  // the root of «позвонить» stays a change.
  if (
    action.type === 'UPDATE_TASK_DRAFT' &&
    task &&
    !says(text, RENAMES) &&
    !hasSameRoot(text.match(NOT_THAT_WORK)?.groups?.work ?? '', wordsOf(task)[0]) &&
    (ordersOther(other, task) || namesOther(withoutWhen(other), task, text))
  ) {
    // The id belongs to the task that was wrongly picked, so the new one must not carry it.
    const { id: _, ...work } = action.payload;
    return [[guessed({ ...action, type: 'CREATE_TASK_DRAFT', payload: work }, OTHER_WORK)]];
  }
  const titled = withPersonOfTitle(action, records);
  const spoken = spokenTask(titled, known, { text, people });
  const plain = withoutUnsaid(titled, { ...spoken, heard, speaker, steps: known?.steps });
  const written = JSON.stringify(proposed.map(({ payload }) => payload));
  const named = withWhatIsWrong(plain, { ...spoken, isOnlyCall, written });
  const others = proposed.map(({ payload }) => trimText(payload.title)).filter((title) => title && title !== other);
  // Missing fields are filled in before dueAsSaid runs, so a deadline added here goes through the
  // same step as one that was sent.
  const whole = withFieldsSaid(named, { ...spoken, due: known?.due_date, timeZone, isOnlyCall }).map((one) => {
    const title = task ?? trimText(one.payload.title);
    return dueAsSaid(one, { text, heard, title, others, present: known?.due_date, timeZone });
  });
  // After «Кому поручить?» the order before the answer names nobody who does it.
  const who = withoutTeller(answer && peopleNamed(answer, people).length > 0 ? answer : text);
  const team = { text: who, heard, people, speaker, members, tasks, isOnlyCall };
  const told = whole.map((one) => peopleAsSaid(one, team));
  // Only a lone call that completes nothing is compared with the message.
  const isOwnText = !isOnlyCall || completes(task ?? card ?? '', records);
  const copied = isOwnText ? undefined : told.find((one) => copiesMessage(one, text));
  // A copy is returned alone and skips the amounts.
  return copied ? [[guessed(copied, COPIED)]] : told.map((one) => amountAsSaid(one, records));
}
