/*
 * Recognises an order to show an item as an account of its own and builds the actions for it. The
 * parser cuts the command words away until the item's name is left and derives the section name,
 * and the builder takes these two strings.
 */
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';

export interface SeparateAccountRequest {
  assetName: string;
  sectionName: string;
}

const SEPARATE = russian`отдельн[а-яё]{0,4} (?:счет|бюджет|касс)|(?:выдел|вынес)[а-яё]{0,4} в счет|сдела[йе][а-яё]{0,3} счетом`;
const QUOTED = /[«"]([^»"]{2,80})[»"]/;
const ORIGIN = russian` (?:из бюджет|в аналитик|из сводк).{0,200}$`;
/** The words around the name: «возьми аренду и сделай отдельным счётом», «отдельный счёт для рекламы» */
const AROUND =
  '(?:отдельн[а-яё]{0,4}(?: (?:счет|бюджет|касс)[а-яё]{0,3})?|в счет|счетом|возьми|выдели|перенеси|вынеси|сделай|оформи|как|и|в|на|из|для|под|позицию|строку|ресурс|пункт|[—-])';
const BEFORE = russian`^(?:${AROUND} ){1,6}`;
const BEHIND = russian`(?: ${AROUND}){1,6}[.!?…,;:]{0,3}$`;
const NO_NAMES = new Set('это его ее её тот эта их всё все'.split(' '));

/** «аренду сделай отдельным счётом»: an item is to be shown as an account of its own. */
export function parseSeparateAccountRequest(text: string): SeparateAccountRequest | null {
  if (!says(text, SEPARATE)) return null;
  // ORIGIN must go first, because BEHIND only matches at the end. «вынеси позицию аренда в
  // отдельный счёт из бюджета» loses « из бюджета», then «вынеси позицию », then « в отдельный
  // счёт», leaving «аренда». Only the edges are cut, so «рекламу в метро» keeps its «в».
  const plain = text.trim().replace(ORIGIN, '').replace(BEFORE, '').replace(BEHIND, '');
  const assetName = text.match(QUOTED)?.[1].trim() ?? plain;
  if (assetName.length < 2 || NO_NAMES.has(assetName.toLowerCase())) return null;
  // The lookahead demands the whole word: «Счёт аренды» stays as it is, while «счётчик» becomes
  // «Счёт · счётчик».
  const isAccount = /^сч[её]т(?![а-яё])/i.test(assetName);
  return { assetName, sectionName: isAccount ? assetName : `Счёт · ${assetName}` };
}

export function buildSeparateAccountActions(assetName: string, sectionName: string): ProposedAction[] {
  const action = (type: string, payload: ProposedAction['payload']): ProposedAction => ({
    type,
    payload,
    confidence: 'HIGH',
    requires_human_confirmation: false,
  });
  return [
    action('CREATE_ASSET_SECTION_DRAFT', { name: sectionName }),
    action('UPDATE_ASSETS_BATCH', {
      section_name: sectionName,
      create_if_missing: true,
      items: [{ name_match: assetName, section_name: sectionName, create_if_missing: false }],
    }),
  ];
}
