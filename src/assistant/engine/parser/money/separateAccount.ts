import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';

export interface SeparateAccountRequest {
  assetName: string;
  sectionName: string;
}

const SEPARATE = russian`отдельн[а-яё]{0,4} (?:счет|бюджет|касс)|(?:выдел|вынес)[а-яё]{0,4} в счет|сдела[йе][а-яё]{0,3} счетом`;
const VERB = '(?:сделай|выдели|оформи)';
const NAMES = [
  russian`[«"](?<name>[^»"]{2,80})[»"]`,
  russian`(?:возьми|выдели|перенеси|вынеси|сделай) (?<name>.{1,80}?) (?:и )?(?:(?:сделай|выдели|оформи|как) )?отдельн`,
  russian`^(?<name>.{1,80}?) ${VERB} отдельн`,
  russian`отдельн[а-яё]{0,4} счет[а-яё]{0,3} (?:(?:из|для|под|—|-) )?(?<name>.{1,80})$`,
  russian`^(?<name>.{1,80}?) отдельн`,
];
const LEADING_WORD = russian`^(?:позицию|строку|ресурс|пункт) `;
const ORIGIN = russian` (?:из бюджет|в аналитик|из сводк).{0,200}$`;
const NO_NAMES = new Set('это его ее её тот эта их всё все'.split(' '));

/** «аренду сделай отдельным счётом»: an item is to be shown as an account of its own. */
export function parseSeparateAccountRequest(text: string): SeparateAccountRequest | null {
  if (!says(text, SEPARATE)) return null;
  const found = NAMES.map((wording) => text.match(wording)?.groups?.name).find((name) => name?.trim()) ?? '';
  const assetName = found
    .trim()
    .replace(LEADING_WORD, '')
    .replace(ORIGIN, '')
    .replace(/[.!?…,;:]+$/, '')
    .replace(/\s+(?:в|на|как)$/i, '')
    .trim();
  if (assetName.length < 2 || NO_NAMES.has(assetName.toLowerCase())) return null;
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
