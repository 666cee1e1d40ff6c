/*
 * Carries out a request to change the analytics screen on the device, and answers with what was
 * changed. A request that belongs elsewhere gives null: another kind of command, a wish about a
 * report sheet, or, when a model can be reached, words this reading doesn't cover. The layout is
 * saved only after all these checks.
 */
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { isSameValue } from '../../../core/records/sameValue.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { applyAnalyticsCommand, isAnalyticsLayoutCommand } from '../../../core/warehouse/analyticsLayout/commands.ts';
import {
  loadAnalyticsLayout,
  mergeAnalyticsLayout,
  saveAnalyticsLayout,
} from '../../../core/warehouse/analyticsLayout/layout.ts';
import { readWarehouse } from '../../../core/warehouse/readWarehouse.ts';
import { isDocumentRequest } from '../../../reports/requests/documentRequests.ts';
import { isReportEditRequest } from '../../../reports/requests/sheetEditRequests.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import { unreadWords } from '../../../reports/requests/unreadWords.ts';
import { offlineLimitText } from '../../engine/actions/progressText.ts';
import { isStockMoveCommand } from '../../engine/requests/stockMove.ts';
import { reachesModel } from './connectedModel.ts';
import { currentReportSheet } from './reportSheetState.ts';
import { followsFile, lastRequestAt } from './reportSheets.ts';
import { type LocalReply, type Turn, unnamed } from './turn.ts';

/** «Скрой задачи»: what the analytics screen shows, and the sheets that follow it. */
export async function analyticsCommand(turn: Turn): Promise<LocalReply | null> {
  const { session, text, workspaceId, earlier } = turn;
  const said = unnamed(turn);
  const isOther = [isTaskCreationRequest, isStockMoveCommand, isDocumentRequest].some((is) => is(said));
  if (!isAnalyticsLayoutCommand(said) || isOther) return null;
  // «Только полку Витрина» behind a sheet is a wish about that sheet, and leaves the later ones as they were.
  if (isReportEditRequest(text) && currentReportSheet(session.memory, earlier) && !followsScreen(turn)) return null;
  const { sections } = await readWarehouse(workspaceId);
  // The saved layout is brought in line with the current sections first, so that a command works
  // on the shelves that exist now.
  const layout = mergeAnalyticsLayout(loadAnalyticsLayout(workspaceId, session.userId), sections);
  // Only computes a layout and saves nothing, so `saysMore` can call it again on other wordings.
  const read = (said: string) => applyAnalyticsCommand(said, layout, sections);
  const change = read(text);
  // A layout command that can't be read is left to others while there is a connection; offline the
  // user is told of the limit instead.
  if (!change) return isBrowserOffline() ? { text: offlineLimitText() } : null;
  // The new layout goes through the same merge as the old one, so that only a real change counts
  // as a difference.
  const isAsBefore = isSameValue(mergeAnalyticsLayout(change.layout, sections), layout);
  // Two doubts hand the request on: it changes nothing and names no part of the screen, or some of
  // its words stay unread. Without a model this reading is the best there is, and is applied.
  if (reachesModel() && ((isAsBefore && !says(text, OF_SCREEN)) || saysMore(text, read))) return null;
  saveAnalyticsLayout(workspaceId, change.layout, session.userId);
  return { text: change.say };
}

/** «Верни все полки» behind «скрой задачи» */
const followsScreen = (turn: Turn): boolean =>
  isAnalyticsLayoutCommand(turn.earlier[lastRequestAt(turn.earlier)]?.content) && !followsFile(turn);

/**
 * Beginnings of words, so that «полк» covers «полку» and «полки» alike.
 */
const OF_SCREEN = russian`\<(?:экран|аналитик|блок|вариац|конструктор|настро|отображ|карточ|полк|раздел|постав|подним)`;

/** «Убери операции за вчера» means the movements. */
const saysMore = (text: string, read: (said: string) => unknown): boolean =>
  unreadWords(text, (said) => [isAnalyticsLayoutCommand(said), read(said)]).some((word) => !says(word, OF_SCREEN));
