import { isSpreadsheet, parseAssetSheet } from '../../../src/assistant/engine/requests/assetSheet.ts';
import type { Conversation } from './reply.ts';

export const READS_LIST = 'Читаю список из файла.';

/** Whether the client will make stock items of an attached list, or say why not, unless the reply makes items itself. */
export function holdsList({ asked, access }: Conversation): boolean {
  const mayImport = asked.purpose === 'chat' && access.gate.canEdit;
  const lists = mayImport ? asked.attachments.filter(isSpreadsheet) : [];
  const { rows, unclear } = parseAssetSheet(...lists.map(({ text }) => text ?? ''));
  return rows.length + unclear.length > 0;
}
