/*
 * Creates warehouse items and edits them, singly or in batches, from the payload of an action.
 * Both ways of editing run through assetEditor, which finds the card, or creates it when the
 * payload allows that. For a card that exists it gathers the plain fields, texts, count and
 * section into one patch and writes it with a single changeAsset call. The checks here come before
 * that write, so an item refused by them is left as it was.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { getBookCurrency } from '../../../core/money/bookCurrency.ts';
import { moneyUnitFor } from '../../../core/money/currencies.ts';
import { isSameValue } from '../../../core/records/sameValue.ts';
import { taskTextsAfter } from '../../../core/tasks/editTaskTexts.ts';
import { formatQuantity, roundQuantity } from '../../../core/text/formatQuantity.ts';
import { normalizeNameKey, trimText } from '../../../core/text/normalizeText.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { type AssetPatch, addAsset, changeAsset } from '../../../core/warehouse/assets.ts';
import { readLiveStock } from '../../../core/warehouse/assistantWarehouse.ts';
import { isStockItem, serialNumberList } from '../../../core/warehouse/stockItems.ts';
import { ASSET_STATUS_LABELS, ASSET_STATUSES, type AssetStatus } from '../../../core/warehouse/stockVocabulary.ts';
import { cardsBeside, takenName } from '../../../core/warehouse/takenName.ts';
import { SERIAL_NUMBERS_MAX, validateNewAsset } from '../../../core/warehouse/validate.ts';
import type { WarehouseCreation } from '../../../core/warehouse/warehouseTypes.ts';
import { newItemKind } from '../../engine/actions/moneyAssetKind.ts';
import type { ActionPayload } from '../../engine/orchestrator/requestTypes.ts';
import { type ActionRun, createOnce, type Executor, newRowId } from './actionRun.ts';
import { readAsset, readAssetToEdit, recordFinder } from './findRecord.ts';
import { objectsOf, partlyDoneText, runBatch } from './runBatch.ts';
import { sinceTold } from './sinceTold.ts';
import { amountInBooks, storedQuantity } from './spokenMoney.ts';

export const createAsset: Executor = async (run) => {
  const { payload, workspaceId } = run;
  const kind = newItemKind(payload);
  // Goods without a unit go to validation with an empty one, while other kinds take the money unit
  // of the workspace's book currency.
  const unit = trimText(payload.unit) || (kind === 'goods' ? '' : moneyUnitFor(getBookCurrency(workspaceId)));
  const item = validateNewAsset({ ...payload, kind, unit, serial_numbers: serialsIn(payload) });
  const id = await newRowId(run, 'id');
  const quantity = storedQuantity(Number(item.quantity), item.unit, { kind }, workspaceId);
  const row = { ...item, id, quantity, section_id: await sectionOf(run) };
  return { ...(await createOnce(run, { table: 'assets', id }, () => addAsset(workspaceId, row))) };
};

/**
 * An id wins over a name, and a section that was asked for but not found stops the creation. The
 * guessed title in _maybe_section is weaker: without an exact match, after normalizing, the item
 * is simply created with no section.
 */
async function sectionOf({ payload, workspaceId }: ActionRun): Promise<string | null> {
  const [given, name] = [trimText(payload.section_id), shelfName(payload)];
  if (given || name) {
    const sections = recordFinder('asset_sections', workspaceId);
    const id = given ? await sections.stillThere(given) : await sections.resolve({ name });
    if (!id) throw new Error(tx('Не вижу раздел «{name}». Уточни название как в списке.', { name }));
    return id;
  }
  // A list's column without a title: a section only if there is one of just that name.
  const maybe = normalizeNameKey(payload._maybe_section);
  const sections = maybe ? (await readLiveStock(workspaceId)).sections : [];
  return sections.find((section) => normalizeNameKey(section.name) === maybe)?.id ?? null;
}

export const updateAsset: Executor = async (run) => ({ ...(await assetEditor(run)(run.payload)) });

export const updateAssets: Executor = async (run) => {
  // With move_zero_stock the rows come from the live stock, and payload.items is not read.
  const items = run.payload.move_zero_stock === true ? await zeroStockMoves(run) : objectsOf(run.payload.items);
  if (items.length === 0) throw new Error('В пакете нет ресурсов.');
  // One editor serves the whole batch, so its rows share the same two finders.
  const result = await runBatch(items, assetEditor(run));
  const summary = result.failed > 0 ? partlyDoneText(result) : tx('Обновлено позиций: {n}', { n: result.succeeded });
  run.session.toast[result.failed > 0 ? 'warning' : 'success'](summary);
  return { ...result, summary: `${summary}.` };
};

async function zeroStockMoves({ payload, workspaceId }: ActionRun): Promise<ActionPayload[]> {
  const { assets } = await readLiveStock(workspaceId);
  const empty = assets.filter((item) => isStockItem(item) && Number(item.quantity) === 0);
  if (empty.length === 0) throw new Error('Нулевых остатков на складе нет — переносить нечего.');
  // The rows carry a section name, not an id. sectionPatch resolves it for each row, and a name
  // that it cannot resolve fails that row.
  return empty.map(({ id }) => ({ id, section_name: shelfName(payload) || 'Нет в наличии' }));
}

const shelfName = (fields: ActionPayload): string => trimText(fields.section_name) || trimText(fields.section_match);

/** Edits the items of one action, one at a time. */
function assetEditor(run: ActionRun): (item: ActionPayload) => Promise<WarehouseCreation & { summary?: string }> {
  const { payload, workspaceId } = run;
  const assets = recordFinder('assets', workspaceId);
  const sections = recordFinder('asset_sections', workspaceId);
  // A row's own section name goes before the one given for the whole action.
  const shelfOf = (item: ActionPayload) => shelfName(item) || trimText(payload.section_name);

  async function createMissing(item: ActionPayload): Promise<WarehouseCreation> {
    const name = trimText(item.name_match) || trimText(item.name);
    if (!name) throw new Error('Пустое имя позиции.');
    const kind = newItemKind(item);
    // Goods that are spoken of are there; money that nobody has counted is not.
    const quantity = Number(item.quantity) || Number(kind === 'goods');
    // fieldPatch comes first so that the resolved name, kind and quantity below it win. Goods with
    // no quantity start at 1 and other kinds at 0, before storedQuantity converts the number.
    const created = await addAsset(workspaceId, {
      ...fieldPatch(item),
      description: trimText(item.description),
      serial_numbers: serialsIn(item),
      name,
      kind,
      quantity: storedQuantity(quantity, item.unit, { kind }, workspaceId),
      section_id: trimText(item.section_id) || (await sections.resolve({ name: shelfOf(item) })),
    });
    // Hands the new card to the finder that later rows of the same batch resolve their names with.
    assets.add({ id: created.id, name });
    return created;
  }

  async function sectionPatch(item: ActionPayload): Promise<AssetPatch> {
    const [given, name] = [trimText(item.section_id), shelfOf(item)];
    // A section_id that is present but blank takes the item out of its section. One that is
    // absent, with no name either, leaves the section out of the patch.
    if (!given && item.section_id !== undefined) return { section_id: null };
    if (!given && !name) return {};
    const section_id = given ? await sections.stillThere(given) : await sections.resolve({ name });
    if (!section_id) throw new Error(tx('Не нашла раздел «{name}».', { name }));
    return { section_id };
  }

  return async (item) => {
    // The id is used as given; the lookup by name runs when there is none. Creating instead of
    // failing needs the flag on the row or on the whole action.
    const id = trimText(item.id) || (await assets.resolve(item));
    if (!id && (item.create_if_missing === true || payload.create_if_missing === true)) return createMissing(item);
    if (!id) throw new Error(tx('Не нашла ресурс «{name}».', { name: trimText(item.name_match || item.name) || '?' }));

    const counted = await countOf(run, id, item);
    const patch = {
      ...fieldPatch(item),
      ...(await textsPatch(workspaceId, id, item)),
      ...(counted && { quantity: counted.quantity, told_at: counted.toldAt, countedAt: currentTime().toISOString() }),
      ...(await sectionPatch(item)),
    };
    // Each helper returns an empty object when its fields are not mentioned, so an empty patch
    // means the row asked for no change.
    if (Object.keys(patch).length === 0) throw new Error('Нет полей для изменения ресурса.');
    if (patch.name) await checkNewName(workspaceId, id, patch);
    return { id, ...(await changeAsset(workspaceId, id, patch)), summary: counted?.summary };
  };
}

async function checkNewName(workspaceId: string, id: string, patch: AssetPatch): Promise<void> {
  const { assets } = await readLiveStock(workspaceId);
  const card = assets.find((asset) => asset.id === id);
  // The neighbours are worked out from the card as it will be after the patch, so a rename that
  // comes with a move is checked with the new section in place.
  if (card) refuseTaken(takenName(card, trimText(patch.name), cardsBeside({ ...card, ...patch }, assets)));
}

export function refuseTaken(taken: { name: string } | undefined): void {
  if (taken) throw new Error(tx('«{name}» уже есть. Выберите другое название.', { name: taken.name }));
}

/**
 * Blank names, categories and statuses are dropped, so they cannot erase what is stored. A unit
 * differs: null or undefined leaves it alone, but a blank one becomes «шт». The category is
 * written to two columns to keep them equal.
 */
function fieldPatch(item: ActionPayload): AssetPatch {
  const [name, category] = [trimText(item.name), trimText(item.category)];
  return {
    ...(name && { name }),
    ...(category && { category, asset_type: category }),
    ...(item.unit !== undefined && item.unit !== null && { unit: trimText(item.unit) || 'шт' }),
    ...(trimText(item.status) && { status: readAssetStatus(item.status) }),
  };
}

function serialsIn({ serial_number, serial_numbers }: ActionPayload): string[] {
  // Takes the single field and the list together, and counts the limit after repeats are gone:
  // «A1» with [«A1», «B2»] gives [«A1», «B2»].
  const numbers = [...new Set([serial_number, serial_numbers].flat().map(trimText).filter(Boolean))];
  if (numbers.length > SERIAL_NUMBERS_MAX)
    throw new Error(tx('У позиции может быть до {n} серийных номеров.', { n: SERIAL_NUMBERS_MAX }));
  return numbers;
}

/** The description and the serial numbers as the edit leaves them: they are edited as the texts and steps of a task. */
async function textsPatch(workspaceId: string, id: string, item: ActionPayload): Promise<AssetPatch> {
  const namesSerials = 'serial_number' in item || 'serial_numbers' in item;
  // An edit that touches no text ends here, without reading the card.
  if (!namesSerials && !('description' in item) && !item.replace) return {};
  const asset = await readAssetToEdit(workspaceId, id);
  const numbers = serialNumberList(asset?.serial_numbers, asset?.serial_number);
  const asSteps = (texts: readonly string[]) => texts.map((text) => ({ text }));
  // Serial numbers pass as checklist steps, so a replacement can change them too. With
  // _adds_to_list the given ones are passed as additions; without serial fields in the item the
  // checklist is undefined.
  const { description, checklist, missing } = taskTextsAfter(
    { description: asset?.description ?? '', checklist: asSteps(numbers) },
    {
      ...item,
      checklist: namesSerials ? asSteps(serialsIn(item)) : undefined,
      _adds_steps: item._adds_to_list === true,
    },
  );
  const [quote] = missing;
  if (quote) throw new Error(tx('В карточке нет места «{quote}», или оно там не одно.', { quote }));
  // The edited list goes through serialsIn again, because joining old and new numbers can bring
  // repeats or exceed the limit.
  const serial_numbers = serialsIn({ serial_numbers: checklist.map(({ text }) => text) });
  const changesSerials = !isSameValue(serial_numbers, numbers);
  // A description changed by a replacement is written even if the item has no description field.
  // serial_number always repeats the first number of the list, or is null when the list is empty.
  return {
    ...(('description' in item || description !== asset?.description) && { description }),
    ...((changesSerials || namesSerials) && { serial_numbers, serial_number: serial_numbers[0] ?? null }),
  };
}

/** What there is by now, of an item that somebody has counted. */
async function countOf(run: ActionRun, id: string, { quantity, unit }: ActionPayload) {
  // A blank quantity means that nobody counted, whereas 0 is a real count and goes on.
  if (trimText(quantity) === '') return null;
  const { workspaceId } = run;
  const told = Number(quantity);
  if (!Number.isFinite(told)) throw new Error('Уточни количество для операции.');
  const item = await readAsset(workspaceId, id);
  const { toldAt = currentTime().toISOString(), moved, isCounted } = await sinceTold(run, id, item);
  // What moved after the count is added to it. With 10 told in the stored unit and −3 moved since,
  // 7 is written, and the summary tells the user of 7.
  const present = roundQuantity(storedQuantity(told, unit, item, workspaceId) + moved);
  const amount = (stored: number) => {
    const shown = amountInBooks(stored, item, workspaceId);
    return `${formatQuantity(shown.quantity_change)} ${shown.unit}`.trim();
  };
  // An earlier try may have written it.
  const stored = item?.quantity ?? present;
  // A count already recorded is accepted if the stored quantity equals the result, so a repeated
  // try passes. A different quantity is refused rather than overwritten.
  if (isCounted && stored !== present)
    throw new Error(tx('Остаток уже исправили: сейчас {amount}.', { amount: amount(stored) }));
  const late = moved !== 0 && tx('Сейчас {amount}: с тем, что прошло после подсчёта.', { amount: amount(present) });
  return { quantity: present, toldAt, summary: late || undefined };
}

/** A word that is no status would leave the item in no list. */
export function readAssetStatus(word: unknown): AssetStatus {
  const key = normalizeNameKey(word);
  // Accepts the status code or its label, the label compared after normalizing.
  const status = ASSET_STATUSES.find((code) => code === key || normalizeNameKey(ASSET_STATUS_LABELS[code]) === key);
  if (!status) throw new Error('Уточни статус позиции.');
  return status;
}
