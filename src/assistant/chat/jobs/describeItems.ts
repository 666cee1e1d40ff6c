/*
 * Supports the job that has the model describe items in bulk: it recognises the request, picks the
 * items that lack a description, words the prompt for one group and checks the answer. The check
 * is strict because its result is written without a confirmation.
 */
import { normalizeText, trimText } from '../../../core/text/normalizeText.ts';
import type { OrchestratorResponse } from '../../engine/orchestrator/requestTypes.ts';
import { objectsOf } from '../executor/runBatch.ts';

export interface UndescribedItem {
  id: string;
  name: string;
}

const FOR_ALL = /всем|кажд|без описания|описан[а-я]*\s+нет|нет\s+описан/;
/** «добавь описание к дрели: синяя» is about one item. */
const SEVERAL = /(?:добав|заполни|допис).*описани[яй](?![а-я])/;

/** «добавь описания всем позициям» */
export function isDescribeAllRequest(text: string): boolean {
  const request = normalizeText(text);
  // «заполни описания» passes through the plural ending in SEVERAL, while «описание» in the
  // singular fits neither pattern.
  return request.includes('описан') && (FOR_ALL.test(request) || SEVERAL.test(request));
}

type Item = UndescribedItem & { description?: string | null; is_archived?: boolean };

/**
 * Archived items and those with a blank name are left out, since the prompt has only the name to
 * go by.
 */
export const assetsWithoutDescription = (assets: readonly Item[]): UndescribedItem[] =>
  assets
    .filter(({ name, description, is_archived }) => !is_archived && trimText(name) && !trimText(description))
    .map(({ id, name }) => ({ id, name: name.trim() }));

export const buildDescribePrompt = (items: readonly UndescribedItem[], step: number, steps: number): string =>
  [
    `[план ${step}/${steps}] Только JSON. Не нумеруй группы в user_message.`,
    'UPDATE_ASSETS_BATCH {items:[{id, description}]} — по одному короткому предложению на позицию, по названию.',
    'Без серийников, цен и выдуманных остатков. user_message — одно короткое «описываю пакет».',
    ...items.map(({ id, name }) => `- ${id}: ${name}`),
  ].join('\n');

/** One description for each item that was asked about. Nothing else of the answer is written: nobody confirms it. */
export function readDescriptions(reply: OrchestratorResponse, asked: readonly UndescribedItem[]) {
  const batch = reply.proposed_actions?.find(({ type }) => type === 'UPDATE_ASSETS_BATCH');
  const items = objectsOf(batch?.payload?.items)
    .map(({ id, description }) => ({ id: trimText(id), description: trimText(description) }))
    .filter(({ id }) => id);
  const isDescribed = (wanted: UndescribedItem) => items.some(({ id, description }) => id === wanted.id && description);
  // Equal counts together with a description for each asked id rule out gaps, repeats and
  // strangers at once. Answers without an id were dropped before counting.
  if (items.length !== asked.length || !asked.every(isDescribed)) {
    throw new Error('Модель вернула неполные описания. Этот шаг не записан; оставшиеся позиции сохранены.');
  }
  return items;
}
