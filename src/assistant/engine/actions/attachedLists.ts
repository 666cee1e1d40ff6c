import type { FileAttachment } from '../../../core/files/fileAttachment.ts';
import { nameStems } from '../../../core/text/matchNames.ts';
import { saysAll } from '../orchestrator/heard.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { type AssetSheetRow, assetSheetActions, isSpreadsheet, parseAssetSheet } from '../requests/assetSheet.ts';
import { PROPOSED_ACTIONS_MAX } from './actionTypes.ts';
import { firstText } from './firstText.ts';
import { entriesOf } from './namedRecords.ts';
import { stepsOf } from './steps.ts';

export interface ReadLists {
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
  const isRead =
    proposed.flatMap(stepsOf).some(({ type }) => type === 'CREATE_ASSET_DRAFT') && rows.length <= PROPOSED_ACTIONS_MAX;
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
