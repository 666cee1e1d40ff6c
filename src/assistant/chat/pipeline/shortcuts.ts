import { findNamed } from '../../../core/text/findNamed.ts';
import { forgetJargon, loadJargon, rememberJargon } from '../../../core/text/jargonStore.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { isAnalyticsLayoutCommand } from '../../../core/warehouse/analyticsLayout/commands.ts';
import { readLiveStock } from '../../../core/warehouse/assistantWarehouse.ts';
import { findAssets, findSection } from '../../../core/warehouse/findAssets.ts';
import { readWarehouse } from '../../../core/warehouse/readWarehouse.ts';
import { loadActiveMembers } from '../../../core/workspace/members.ts';
import type { Workspace } from '../../../core/workspace/workspaceContext.ts';
import { inDatesOf } from '../../../reports/period/parsePeriod.ts';
import { PeriodQuestion } from '../../../reports/period/periodRule.ts';
import { isOnlyPeriod, periodWords } from '../../../reports/period/spokenPeriods.ts';
import { isDocumentRequest, namesFinanceReport } from '../../../reports/requests/documentRequests.ts';
import { isPeriodReportRequest, wantsFileOutput } from '../../../reports/requests/fileRequests.ts';
import { saidAsWithout } from '../../../reports/requests/filterWords.ts';
import { EXCEL, PDF } from '../../../reports/requests/requestWords.ts';
import { isReportEditRequest } from '../../../reports/requests/sheetEditRequests.ts';
import { answerStockQuestion } from '../../../reports/stockAnswers.ts';
import { type ActionGateContext, checkActionAllowed } from '../../engine/actions/gate.ts';
import { offlineLimitText } from '../../engine/actions/progressText.ts';
import { MODEL_NO_REPLY_MESSAGE } from '../../engine/actions/replyChecks.ts';
import { describeJargon, isShowJargonRequest, parseForgetJargon, parseJargonTeaching } from '../../engine/jargon.ts';
import { type NamedSteps, wrapSteps } from '../../engine/namedSteps.ts';
import { readRequest } from '../../engine/parser/readRequest.ts';
import { isErrand } from '../../engine/parser/tasks/errands.ts';
import { parseArchiveAllTasks } from '../../engine/requests/archiveAllTasks.ts';
import { isRetryCommand, isWhereIsFileQuestion } from '../../engine/requests/followUps.ts';
import { isImageRequest } from '../../engine/requests/pictures.ts';
import { asksToSee, asksUser, hasQuestionForm } from '../../engine/requests/questions.ts';
import { speaksOnlyOfReport } from '../../engine/requests/reportRequest.ts';
import { isSmallTalk } from '../../engine/requests/smallTalk.ts';
import { isStockInfoRequest } from '../../engine/requests/stockMove.ts';
import { addAttachmentToMessageList } from '../thread/messageAttachments.ts';
import { analyticsCommand } from './analyticsCommand.ts';
import { answerBriefing } from './briefingAnswer.ts';
import { reachesModel } from './connectedModel.ts';
import { continuedQuestion } from './followUpQuestions.ts';
import { offlineOperation, offlineOrder, offlineSeparateAccount, offlineWithoutCopy } from './offlineAnswers.ts';
import { SHEET_CLASS, withoutExtension } from './reportSheetState.ts';
import { concernsSheets, followsFile, reportSheet } from './reportSheets.ts';
import { askedPicture, type LocalReply, lastTexts, type Shortcut, type Turn, unnamed, workingText } from './turn.ts';

/** Files are for the model to look at. */
const withoutFiles =
  (shortcut: Shortcut): Shortcut =>
  (turn) =>
    turn.attachments.length > 0 ? null : shortcut(turn);

/** «Инвентаризация: мука 18 кг, краска 5» tells what there is. */
const TELLS_COUNT = russian`^(?:инвентаризация|остатки)(?: [^:\d]{1,40})?: ?[а-яё][^:,;]{1,40} \d`;

/** An errand, or the reply to a question of the assistant, may hold the words of any report. */
const unlessMeantOtherwise =
  (shortcut: Shortcut): Shortcut =>
  (turn) => {
    const question = turn.earlier.findLast(({ role }) => role === 'assistant');
    // Another shelf or period would have been taken by `otherShelf`.
    // A language model may have asked for the title of a task, which can name a report, too.
    const said = unnamed(turn);
    const isRequest = isOwnRequest(said) || (!reachesModel() && namesReport(said));
    const isReply = !question?.word_not_found && asksUser(question?.content) && !isRequest;
    return isReply || isErrand(said) || says(said, TELLS_COUNT) ? null : shortcut(turn);
  };

/** «Только полку Витрина» may answer from where something goes. */
const ordersScreen = (text: string): boolean => isAnalyticsLayoutCommand(text) && !/^только/i.test(text);

const isOwnRequest = (text: string): boolean =>
  [
    hasQuestionForm,
    asksToSee,
    isPeriodReportRequest,
    isDocumentRequest,
    namesFinanceReport,
    isReportEditRequest,
    ordersScreen,
  ].some((is) => is(text));

/** A language model reads questions better than their words do. */
const withoutModel =
  (shortcut: Shortcut): Shortcut =>
  (turn) =>
    reachesModel() ? null : shortcut(turn);

const REPORT = russian`отчет|выписк|сводк|пересменк|ведомост|${PDF}|${EXCEL}|\<xlsx?\>`;
const namesReport = (text: string): boolean =>
  (says(text, REPORT) || wantsFileOutput(text)) && speaksOnlyOfReport(text);

const ASKS = russian`\<(?:сколько|что|кто|где|когда|почему|зачем)\>`;
/** «Без бюджета» or «а без бюджета?», behind a sheet */
const isWishAboutFile = (turn: Turn): boolean =>
  isReportEditRequest(unnamed(turn)) && followsFile(turn, SHEET_CLASS) && !says(turn.text, ASKS);

/** Beside a language model the device makes only the reports that are asked for by name, and of nothing unknown. */
const namedReport: Shortcut = async (turn) => {
  const said = unnamed(turn);
  const isAsked = reachesModel() ? namesReport(said) || isWishAboutFile(turn) : concernsSheets(said);
  const reply = isAsked ? await reportSheet(turn) : null;
  // «report for the week in excel» names no shelf either.
  return reply?.wordNotFound && (reachesModel() || !/[а-яё]/i.test(turn.text)) ? null : reply;
};

/** «Сахар не надо» may be about anything, unless a sheet is spoken of that has sugar. */
const leavingOut =
  (shortcut: Shortcut): Shortcut =>
  async (turn) => {
    const text = saidAsWithout(turn.text);
    const isOfSheet = text !== turn.text && (followsFile(turn, SHEET_CLASS) || concernsSheets(unnamed(turn)));
    const reply = isOfSheet ? await shortcut({ ...turn, text }) : null;
    return reply && !reply.wordNotFound ? reply : shortcut(turn);
  };

/** «А вчера?» asks the last question anew, or for the last sheet. */
const alsoGoingOn =
  (shortcut: Shortcut): Shortcut =>
  (turn) => {
    const text = reachesModel() ? null : continuedQuestion(turn.text, turn.earlier, turn.names.sections);
    return shortcut(text ? { ...turn, text } : turn);
  };

/** The first one that answers ends the turn. */
const SHORTCUTS: NamedSteps<Shortcut> = {
  repeatFailedWork,
  offlineWithoutCopy: withoutFiles(offlineWithoutCopy),
  offlineOperation: withoutFiles(offlineOperation),
  askWhatToRepeat,
  ...wrapSteps(withoutFiles, {
    answerBriefing: withoutModel(answerBriefing),
    otherShelf: withoutModel(otherShelf),
    whereIsFile: unlessMeantOtherwise(whereIsFile),
    stockInformation: withoutModel(alsoGoingOn(unlessMeantOtherwise(stockInformation))),
    offlineOrder,
    archiveAllTasks,
    offlineSeparateAccount,
    jargon,
    picture,
    analyticsCommand: unlessMeantOtherwise(analyticsCommand),
    namedReport: alsoGoingOn(leavingOut(unlessMeantOtherwise(namedReport))),
  }),
};

/** The answer that needs no language model, with the shortcut that gave it; null when the turn is for the orchestrator. */
export async function answerLocally(asked: Turn): Promise<{ shortcut: string; reply: LocalReply } | null> {
  // Nobody waits for the stock whose message a language model reads.
  const stock = reachesModel() ? {} : await readLiveStock(asked.workspaceId).catch(() => ({}));
  const turn = { ...asked, names: { ...asked.names, ...stock } };
  for (const [shortcut, answer] of Object.entries(SHORTCUTS)) {
    const reply = await answerOrAskPeriod(answer, turn);
    if (reply) return { shortcut, reply };
  }
  return null;
}

async function answerOrAskPeriod(answer: Shortcut, turn: Turn): Promise<LocalReply | null> {
  try {
    return await answer(turn);
  } catch (failure) {
    // A language model may well know the period.
    if (failure instanceof PeriodQuestion)
      return reachesModel() ? null : { text: failure.message, wordNotFound: periodWords(turn.text, failure.said) };
    throw failure;
  }
}

function askWhatToRepeat(turn: Turn): LocalReply | null {
  const hasNothing = isRetryCommand(turn.text) && !turn.isRetry && !wasLeftUnanswered(turn);
  return hasNothing ? { text: 'Что именно повторить?' } : null;
}

function repeatFailedWork(turn: Turn): LocalReply | null {
  const actions = turn.session.memory.lastRetryActions;
  if (!turn.isRetry || actions.length === 0 || wasLeftUnanswered(turn)) return null;
  return { text: 'Повторяю рабочее действие.', actions };
}

/** «Повтори» then means the order that the model was silent about. It reads that order in the history. */
const wasLeftUnanswered = ({ earlier }: Turn): boolean =>
  lastTexts(earlier, 'assistant', 1)[0] === MODEL_NO_REPLY_MESSAGE;

function whereIsFile({ session: { memory }, thread, text, earlier }: Turn): LocalReply | null {
  if (!isWhereIsFileQuestion(text)) return null;
  const replies = earlier.filter(({ role }) => role === 'assistant');
  const file =
    memory.deliveredFile?.attachment ??
    replies
      .toReversed()
      .flatMap(({ attachments }) => attachments ?? [])
      .find(({ name, type }) => /pdf|spreadsheet|officedocument|html|msword/i.test(`${name} ${type}`));
  const title = memory.deliveredFile?.title || memory.sheet?.title || withoutExtension(file?.name ?? '');
  if (!file && !title) return null;
  if (file) addAttachmentToMessageList(thread, replies.at(-1)?.id, null, file);
  return { text: `Вот он — «${title || 'файл'}». Карточка с PDF в чате, выше.` };
}

/** The shelf or period that the user has named after all, in place of one that there is not. */
async function otherShelf(turn: Turn): Promise<LocalReply | null> {
  const word = turn.earlier.findLast(({ role }) => role === 'assistant')?.word_not_found;
  const request = turn.earlier.findLast(({ role }) => role === 'user');
  const isOther = isOwnRequest(turn.text) || isStockInfoRequest(turn.text) || isSmallTalk(turn.text);
  // A period that wasn't understood stands with its preposition: «за каникулы».
  const isPeriod = /^(?:за|со?|во?|на|по|до)\s/i.test(word ?? '');
  if (!word || !request?.content.includes(word)) return null;
  // Balances are asked for «на 31 декабря».
  const isMeant = isPeriod ? isOnlyPeriod(turn.text.replace(/^на\s+/i, '')) : !isOther && (await isOnlyName(turn));
  if (!isMeant) return null;
  const text = isPeriod ? request.content : inDatesOf(request.content, new Date(request.created_at));
  const asked = { ...turn, text: text.replace(word, () => turn.text.trim()), earlier: [] };
  const reply = (await stockInformation(asked)) ?? (await reportSheet(asked));
  // «Полка Б» behind «сколько абракадабры»
  return reply?.wordNotFound && /\S\s+\S/.test(turn.text) ? null : reply;
}

const BEFORE_PLACE = /^(?:на|во?|по|из|со?)\s/i;

/** «Кофе и тапочек», «в шкафу», but «выдай кофе» is an order. A single word may be a name that there is not, either. */
async function isOnlyName({ text, workspaceId }: Turn): Promise<boolean> {
  const { assets, sections } = await readWarehouse(workspaceId);
  const names = readRequest(text, { assets, sections }).order.split(/, | и /);
  const isNamed = (name: string) => findNamed(assets, name).length > 0 || findSection(sections, name) !== null;
  return !/\S\s+\S/.test(text) || names.every((name) => isNamed(name.replace(BEFORE_PLACE, '')));
}

async function stockInformation(turn: Turn): Promise<LocalReply | null> {
  const { session, text, workspaceId } = turn;
  const said = unnamed(turn);
  const asksForFile = [isPeriodReportRequest, isDocumentRequest, namesFinanceReport, isImageRequest].some((is) =>
    is(said),
  );
  if (!isStockInfoRequest(said) || asksForFile) return null;
  const refusal = checkActionAllowed({ type: 'QUERY_WORKSPACE', payload: { entity: 'assets' } }, session.gate);
  if (refusal?.user_message) return { text: refusal.user_message };
  // Without a network and a copy nobody knows: «сколько денег» is not answered with "no movements".
  return (await answerStockQuestion({ message: text, workspaceId })) ?? { text: offlineLimitText() };
}

async function archiveAllTasks({ session, text }: Turn): Promise<LocalReply | null> {
  if (!parseArchiveAllTasks(text)) return null;
  const reply = {
    text: 'Удаляю все задачи безвозвратно.',
    actions: [{ type: 'ARCHIVE_TASKS_BATCH', payload: { all: true } }],
  };
  if (session.gate.isTeam || !/команд/i.test(text)) return reply;
  const team = session.workspaces.find(({ type }) => type === 'team');
  if (!team) return { text: 'Не вижу пространство, куда чистить. Открой команду и повтори.' };
  return { ...reply, gate: await readGateOf(team, session.userId) };
}

async function readGateOf(team: Workspace, userId: string): Promise<ActionGateContext> {
  const isOwner = team.owner_id === userId;
  const member = isOwner ? null : (await loadActiveMembers(team.id)).find(({ member_id }) => member_id === userId);
  const canEdit = isOwner || Boolean(member?.can_edit);
  return { userId, workspaceId: team.id, isTeam: true, isOwner, canEdit, visibleTabs: member?.visible_tabs ?? null };
}

async function jargon({ text, workspaceId }: Turn): Promise<LocalReply | null> {
  // The device has had the words since the workspace was chosen: an order does not wait for colleagues' newest.
  const shared = loadJargon(workspaceId);
  if (isShowJargonRequest(text)) return { text: describeJargon(await shared) };

  const forgotten = parseForgetJargon(text);
  if (forgotten) await shared;
  if (forgotten && 'all' in forgotten) {
    forgetJargon(workspaceId, '*');
    return { text: 'Жаргон пространства стёрла.' };
  }
  if (forgotten) {
    const { slang } = forgotten;
    if (forgetJargon(workspaceId, slang)) return { text: `Забыла «${slang}».` };
    // «Удали венчик» means the goods, and beside a model «забудь чай» a note.
    const isOther = reachesModel() || /^удали(?! жаргон)/i.test(text.trim());
    return isOther ? null : { text: `«${slang}» и так не помнила.` };
  }
  const taught = parseJargonTeaching(text);
  if (!taught || (reachesModel() && !(await isInStock(workspaceId, taught.canonical)))) return null;
  // What is saved takes the place of the shared words, so those of colleagues must be among them.
  await shared;
  rememberJargon(workspaceId, taught.slang, taught.canonical);
  return { text: `Запомнила: «${taught.slang}» = «${taught.canonical}».` };
}

/** Slang stands for what lies on the shelves: «этикетки — Вере» teaches no word. */
async function isInStock(workspaceId: string, name: string): Promise<boolean> {
  const { assets, sections } = await readWarehouse(workspaceId);
  return findAssets(assets, name).length > 0 || findSection(sections, name) !== null;
}

function picture(turn: Turn): LocalReply | null {
  const action = askedPicture(turn);
  return action && { text: workingText('image'), actions: [action] };
}
