import { isSpreadsheet, parseAssetSheet } from '../../../src/assistant/engine/requests/assetSheet.ts';
import type { Conversation } from './reply.ts';

export const READS_LIST = 'Читаю список из файла.';

export const attachedLists = ({ asked, access }: Conversation) =>
  asked.purpose === 'chat' && access.gate.canEdit ? asked.attachments.filter(isSpreadsheet) : [];

const readLists = (conversation: Conversation) =>
  parseAssetSheet(...attachedLists(conversation).map(({ text }) => text ?? ''));

/** Whether the client will make stock items of an attached list, or say why not, unless the reply makes items itself. */
export function holdsList(conversation: Conversation): boolean {
  const { rows, unclear } = readLists(conversation);
  return rows.length + unclear.length > 0;
}

/** Why attached lists give no items; null beside other files. */
export function emptyListReport(conversation: Conversation): string | null {
  const isOnlyLists = attachedLists(conversation).length === conversation.asked.attachments.length;
  return isOnlyLists ? `${readLists(conversation).report} В каждой строке нужны название и количество.` : null;
}
