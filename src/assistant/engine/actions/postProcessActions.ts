import type { FileAttachment } from '../../../core/files/fileAttachment.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { replaceAllMatches, russian } from '../../../core/text/russianPattern.ts';
import { checkEventRoute } from '../../../core/warehouse/eventRoute.ts';
import { isCancelledInventoryEvent } from '../../../core/warehouse/stockVocabulary.ts';
import { isDocumentRequest } from '../../../reports/requests/documentRequests.ts';
import { wantsFileOutput } from '../../../reports/requests/fileRequests.ts';
import { isOperationsReportRequest } from '../../../reports/requests/stockRequests.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import { completeEventDraft } from '../drafts/eventDraft.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { assetSheetActions, isSpreadsheet, parseAssetSheet } from '../requests/assetSheet.ts';
import { asksForReport, speaksOnlyOfReport } from '../requests/reportRequest.ts';
import { filterProposedActions } from './actionFilters.ts';
import { PROPOSED_ACTIONS_MAX } from './actionTypes.ts';
import { buildGenerateDocumentAction } from './documentAction.ts';

/** What the user asked, as far as it decides which of a reply's actions stand. */
export interface AskedFor {
  text: string;
  attachments: readonly FileAttachment[];
  isAdultTopic: boolean;
  /** The picture that the text asks for. */
  picture: ProposedAction | null;
  canEdit: boolean;
  /** The service has stored the reply, and each of its actions as a row. */
  isStored: boolean;
}

const CREATE_MOVEMENT = 'CREATE_INVENTORY_EVENT_DRAFT';
const UPDATE_MOVEMENT = 'UPDATE_INVENTORY_EVENT_DRAFT';

const has = (actions: readonly ProposedAction[], type: string) => actions.some((action) => action.type === type);
const without = (actions: readonly ProposedAction[], type: string) => actions.filter((action) => action.type !== type);
const isMovement = ({ type }: ProposedAction): boolean => type.includes('INVENTORY_EVENT');

/** The actions of a reply that may stand after what the user has asked, and the items of an attached list. */
export function postProcessProposedActions(
  proposed: readonly ProposedAction[] | undefined,
  asked: AskedFor,
): { actions: ProposedAction[] } & ReadLists {
  const filtered = filterProposedActions(proposed, { adultTopic: asked.isAdultTopic, message: asked.text });
  const settled = [settleMovements, settlePicture, settleDocument].reduce(
    (actions, settle) => settle(actions, asked),
    filtered,
  );
  const lists = readAttachedLists(settled, asked.canEdit ? asked.attachments : []);
  const actions = lists.items.length > 0 ? without(settled, 'CREATE_ASSET_DRAFT') : settled;
  return { actions: asked.isStored ? actions : packDocumentEdits(actions), ...lists };
}

interface ReadLists {
  items: ProposedAction[];
  /** What the lists gave, for the user. */
  listReport: string;
}

/** The items of attached lists, unless the reply makes them itself. It has room for a few: a longer list is the device's. */
export function readAttachedLists(
  proposed: readonly ProposedAction[],
  attachments: readonly FileAttachment[],
): ReadLists {
  const { rows, unclear, report } = parseAssetSheet(...attachments.filter(isSpreadsheet).map(({ text }) => text ?? ''));
  const isRead = has(proposed, 'CREATE_ASSET_DRAFT') && rows.length <= PROPOSED_ACTIONS_MAX;
  return isRead || rows.length + unclear.length === 0
    ? { items: [], listReport: '' }
    : { items: assetSheetActions(rows), listReport: report };
}

function settleMovements(proposed: ProposedAction[]): ProposedAction[] {
  const lacksRoute = proposed.some(({ type, payload }) => type === CREATE_MOVEMENT && checkEventRoute(payload));
  const settled = proposed.flatMap((action) => {
    const change = settleMovement(action);
    return change ? { ...action, ...change } : [];
  });
  // The item was only made for the movement that fell away.
  return lacksRoute && !settled.some(isMovement) ? without(settled, 'CREATE_ASSET_DRAFT') : settled;
}

/** A movement as it can be written; nothing where it says too little. What it books is the model's or the parser's word. */
function settleMovement({ type, payload }: ProposedAction): Pick<ProposedAction, 'type' | 'payload'> | null {
  if (type === CREATE_MOVEMENT) {
    const complete = completeEventDraft(payload);
    return complete && { type, payload: complete };
  }
  if (type !== UPDATE_MOVEMENT) return { type, payload };
  if (isCancelledInventoryEvent(payload)) return { type: 'DELETE_INVENTORY_EVENT_DRAFT', payload };
  return trimText(payload.id) ? { type, payload } : null;
}

function settlePicture(actions: ProposedAction[], { picture }: AskedFor): ProposedAction[] {
  return !picture || has(actions, 'GENERATE_IMAGE') ? actions : [...actions, picture];
}

/** «Добавь товары из файла на склад» means the attached file and orders none. */
const FROM_ATTACHED = russian`\<из (?:[\w-]{1,20} ){0,2}файл(?:а|ов|ика)\>|\<из (?:таблицы )?(?:excel|эксел[ья]|xlsx?)\>`;

function settleDocument(actions: ProposedAction[], { text, attachments, isAdultTopic }: AskedFor): ProposedAction[] {
  const wantsDocument = isDocumentRequest(text) && (wantsFileOutput(text) || !isOperationsReportRequest(text));
  if (!wantsDocument) {
    // «Сделаешь расписку?»: a model has written it, and no list of words knows every sort of document.
    return actions.filter(({ type, payload }) => type !== 'GENERATE_DOCUMENT' || payload.content);
  }
  // Whoever has done anything else has understood more than these words: «выписку у Дятлова запросила».
  const isMissing = actions.length === 0 && !isAdultTopic && !isTaskCreationRequest(text);
  const wish = attachments.length > 0 ? replaceAllMatches(text, FROM_ATTACHED, ' ') : text;
  return isMissing && asksForReport(wish) && speaksOnlyOfReport(wish)
    ? [...actions, buildGenerateDocumentAction(text)]
    : actions;
}

function packDocumentEdits(actions: ProposedAction[]): ProposedAction[] {
  const edits = actions.filter(({ type }) => type === 'UPDATE_DOCUMENT_DRAFT');
  if (edits.length < 2) return actions;
  const batch: ProposedAction = {
    type: 'UPDATE_DOCUMENTS_BATCH',
    payload: { items: edits.map(({ payload }) => payload) },
    shown_first: edits.some((edit) => edit.shown_first),
    confidence: edits[0].confidence ?? 'HIGH',
    requires_human_confirmation: false,
  };
  return [...without(actions, 'UPDATE_DOCUMENT_DRAFT'), batch];
}
