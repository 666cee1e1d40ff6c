import type { FileAttachment } from '../../../core/files/fileAttachment.ts';
import { replaceAllMatches, russian } from '../../../core/text/russianPattern.ts';
import { isDocumentRequest } from '../../../reports/requests/documentRequests.ts';
import { wantsFileOutput } from '../../../reports/requests/fileRequests.ts';
import { isOperationsReportRequest } from '../../../reports/requests/stockRequests.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { asksForReport, speaksOnlyOfReport } from '../requests/reportRequest.ts';
import { type ReadLists, readAttachedLists } from './attachedLists.ts';
import { buildGenerateDocumentAction } from './documentAction.ts';
import { stepsOf } from './steps.ts';

export interface AskedFor {
  text: string;
  attachments: readonly FileAttachment[];
  /** What comes with the next reply. */
  waiting?: readonly ProposedAction[];
  isAdultTopic: boolean;
  /** The picture that the text asks for. */
  picture: ProposedAction | null;
  canEdit: boolean;
}

const has = (actions: readonly ProposedAction[], type: string) =>
  actions.flatMap(stepsOf).some((action) => action.type === type);

/**
 * A reply's actions, which the service has prepared, with what only the device adds: the picture or the report that was
 * asked for and forgotten, and the items of an attached list.
 */
export function withDeviceActions(
  proposed: readonly ProposedAction[] = [],
  asked: AskedFor,
): { actions: ProposedAction[] } & ReadLists {
  const { picture, attachments, waiting = [], canEdit } = asked;
  const lists = readAttachedLists([...proposed, ...waiting], canEdit ? attachments : []);
  // The list holds the items that the reply has begun with.
  const others = lists.items.length > 0 ? proposed.filter(({ type }) => type !== 'CREATE_ASSET_DRAFT') : proposed;
  const pictures = picture && !has(others, 'GENERATE_IMAGE') ? [picture] : [];
  const reports = others.length === 0 && pictures.length === 0 && asksForDocument(asked);
  return { actions: [...others, ...pictures, ...(reports ? [buildGenerateDocumentAction(asked.text)] : [])], ...lists };
}

/** «Добавь товары из файла на склад» means the attached file and orders none. */
const FROM_ATTACHED = russian`\<из (?:[\w-]{1,20} ){0,2}файл(?:а|ов|ика)\>|\<из (?:таблицы )?(?:excel|эксел[ья]|xlsx?)\>`;

/** Whether a text asks for a report and for nothing else: «выписку у Дятлова запросила» does not. */
function asksForDocument({ text, attachments, isAdultTopic }: AskedFor): boolean {
  const wantsDocument = isDocumentRequest(text) && (wantsFileOutput(text) || !isOperationsReportRequest(text));
  const wish = attachments.length > 0 ? replaceAllMatches(text, FROM_ATTACHED, ' ') : text;
  return (
    wantsDocument && !isAdultTopic && !isTaskCreationRequest(text) && asksForReport(wish) && speaksOnlyOfReport(wish)
  );
}
