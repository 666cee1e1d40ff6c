/*
 * Creates and edits warehouse sections for the chat. Both executors compare names with the live
 * stock before they write: creation answers with the section that already has the name, while an
 * edit hands a clash to refuseTaken.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { normalizeNameKey, trimText } from '../../../core/text/normalizeText.ts';
import { readLiveStock } from '../../../core/warehouse/assistantWarehouse.ts';
import { addSection, changeSection } from '../../../core/warehouse/sections.ts';
import { takenName } from '../../../core/warehouse/takenName.ts';
import type { Executor } from './actionRun.ts';
import { refuseTaken } from './assetActions.ts';
import { resolveRecordRef } from './findRecord.ts';

export const createSection: Executor = async ({ payload, workspaceId }) => {
  const name = trimText(payload.name);
  if (!name) throw new Error('Нужно имя раздела.');
  const { sections } = await readLiveStock(workspaceId);
  // Only the very name: «Полка» is a new section beside «Полка 2».
  const existing = sections.find((section) => normalizeNameKey(section.name) === normalizeNameKey(name));
  // Repeating the same order gives the existing id, not a second section.
  if (existing) return { id: existing.id, offline: false };
  // The new section goes last: orders 1, 4 and an unreadable one give 4, so it gets 5. The leading
  // 0 keeps Math.max from returning -Infinity when there are no sections yet.
  const last = Math.max(0, ...sections.map(({ sort_order }) => Number(sort_order) || 0));
  return { ...(await addSection(workspaceId, name, last + 1)) };
};

export const updateSection: Executor = async ({ session, payload, workspaceId }) => {
  const id = await resolveRecordRef('asset_sections', workspaceId, payload);
  if (!id) throw new Error('Не нашла раздел. Укажи id или точное имя из списка.');
  const name = trimText(payload.name);
  const order = Number.parseInt(trimText(payload.sort_order), 10);
  // A blank name or an unreadable order spreads to nothing and leaves that field alone; an order
  // of 0 is finite and is kept.
  const patch = { ...(name && { name }), ...(Number.isFinite(order) && { sort_order: order }) };
  if (Object.keys(patch).length === 0) throw new Error('Нет полей для изменения раздела.');
  const { sections } = await readLiveStock(workspaceId);
  const section = sections.find((one) => one.id === id);
  if (section && name) refuseTaken(takenName(section, name, sections));
  const { offline } = await changeSection(workspaceId, id, patch);
  session.toast.success(tx('Раздел обновлён'), name || trimText(payload.name_match));
  return { id, offline };
};
