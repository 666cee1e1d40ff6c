import type { FileAttachment } from '../../../core/files/fileAttachment.ts';
import { nameStems } from '../../../core/text/matchNames.ts';
import { replaceAllMatches, russian } from '../../../core/text/russianPattern.ts';
import { isDocumentRequest } from '../../../reports/requests/documentRequests.ts';
import { wantsFileOutput } from '../../../reports/requests/fileRequests.ts';
import { isOperationsReportRequest } from '../../../reports/requests/stockRequests.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import { saysAll } from '../orchestrator/heard.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { type AssetSheetRow, assetSheetActions, isSpreadsheet, parseAssetSheet } from '../requests/assetSheet.ts';
import { asksForReport, speaksOnlyOfReport } from '../requests/reportRequest.ts';
import { PROPOSED_ACTIONS_MAX } from './actionTypes.ts';
import { buildGenerateDocumentAction } from './documentAction.ts';
import { firstText } from './firstText.ts';
import { entriesOf } from './namedRecords.ts';
import { stepsOf } from './steps.ts';

export interface AskedFor {
  text: string;
  attachments: readonly FileAttachment[];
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
  const { picture, attachments, canEdit } = asked;
  const lists = readAttachedLists(proposed, canEdit ? attachments : []);
  // The list holds the items that the reply has begun with.
  const others = lists.items.length > 0 ? proposed.filter(({ type }) => type !== 'CREATE_ASSET_DRAFT') : proposed;
  const pictures = picture && !has(others, 'GENERATE_IMAGE') ? [picture] : [];
  const reports = others.length === 0 && pictures.length === 0 && asksForDocument(asked);
  return { actions: [...others, ...pictures, ...(reports ? [buildGenerateDocumentAction(asked.text)] : [])], ...lists };
}

interface ReadLists {
  items: ProposedAction[];
  /** What the lists gave, for the user. */
  listReport: string;
}

/**
 * The items of attached lists, but for what the reply books itself. It has room for a few new ones: those of a longer list
 * are the device's.
 */
export function readAttachedLists(
  proposed: readonly ProposedAction[],
  attachments: readonly FileAttachment[],
): ReadLists {
  const { rows, unclear, report } = parseAssetSheet(...attachments.filter(isSpreadsheet).map(({ text }) => text ?? ''));
  const isRead = has(proposed, 'CREATE_ASSET_DRAFT') && rows.length <= PROPOSED_ACTIONS_MAX;
  if (isRead || rows.length + unclear.length === 0) return { items: [], listReport: '' };
  const taken = linesBooked(
    proposed.filter(({ type }) => type !== 'CREATE_ASSET_DRAFT'),
    rows,
  );
  return { items: assetSheetActions(rows.filter((line) => !taken.includes(line))), listReport: report };
}

/** The lines of a waybill that a reply books: «Цемент» may be the card «Цемент М500», of which as much has come. */
function linesBooked(actions: readonly ProposedAction[], lines: readonly AssetSheetRow[]): AssetSheetRow[] {
  const moves = actions
    .flatMap(stepsOf)
    .filter(({ type }) => /ASSET|INVENTORY/.test(type))
    .flatMap(entriesOf);
  return moves.flatMap((move) => {
    const name = firstText(move, 'asset_name', 'name_match', 'name');
    const same = lines.filter((line) => nameStems(line.name) === nameStems(name));
    const isMeant = (line: AssetSheetRow) =>
      line.quantity === Number(move.quantity_change ?? move.quantity) &&
      (saysAll(line.name, name) || saysAll(name, line.name));
    return same.length > 0 ? same : (lines.find(isMeant) ?? []);
  });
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
