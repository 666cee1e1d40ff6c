/*
 * Picks a template by testing the description against an ordered list of patterns. Order and
 * exclusions settle the overlaps: 'автоателье' contains 'ателье', so car audio stands before
 * sewing, and the guards before 'звук' and 'техник' keep 'автозвук' and 'спецтехника' out of
 * earlier families. A new pattern has to be checked against those above and below it.
 */
import { normalizeText } from '../../core/text/normalizeText.ts';
import { CAR_AUDIO } from './families/carAudio.ts';
import { DENTAL_PRACTICE } from './families/dentalPractice.ts';
import { ELECTRONICS_REPAIR } from './families/electronicsRepair.ts';
import { FILM_PRODUCTION } from './families/filmProduction.ts';
import { FLOWER_SHOP } from './families/flowerShop.ts';
import { generalTemplate } from './families/generalTemplate.ts';
import { HEAVY_EQUIPMENT } from './families/heavyEquipment.ts';
import { RECORDING_STUDIO } from './families/recordingStudio.ts';
import { SEWING_SHOP } from './families/sewingShop.ts';
import { TATTOO_STUDIO } from './families/tattooStudio.ts';
import type { IndustryTemplate, TemplateContent } from './industryTemplate.ts';

/** Parts of words in both languages, also inside longer ones. The first family that matches wins. */
const FAMILIES: [RegExp, TemplateContent][] = [
  [/(?:^|[^о])звук|аудио|музык|подкаст|микрофон|recording|(?:^|[^r] )audio|music|podcast/, RECORDING_STUDIO],
  [/тату|tattoo|пирсинг|piercing/, TATTOO_STUDIO],
  [
    /ремонт|сервис|электроник|смартфон|ноутбук|(?:^|[^ц])техник|гаджет|repair|electronics|smartphone|laptop|gadget/,
    ELECTRONICS_REPAIR,
  ],
  [/цвет|флор|букет|растени|flower|florist|bouquet/, FLOWER_SHOP],
  [/стом|зуб|клиник|медицин|врач|анализ|dent(?:al|ist)|clinic|medical|doctor/, DENTAL_PRACTICE],
  [/автозвук|детейлинг|тониров|шумоизоляц|полировк|автоателье|car audio|detailing|soundproof/, CAR_AUDIO],
  [/швейн|ателье|одежд|ткани|пошив|текстил|sewing|tailor|clothes|textile/, SEWING_SHOP],
  [/фото|видео|съемк|production|продакшн|кино|photo|video|film/, FILM_PRODUCTION],
  [
    /спецтехник|экскаватор|кран|трактор|манипулятор|самосвал|погрузчик|excavator|\bcranes?\b|tractor|heavy equipment/,
    HEAVY_EQUIPMENT,
  ],
];

/** A template for a described business without asking anybody: by keywords, else a general one. */
export function matchIndustryTemplate(description: string): IndustryTemplate {
  // The patterns have no `i` flag and are spelled with 'е', so they rely on this step for 'TATTOO'
  // and 'съёмка'.
  const text = normalizeText(description);
  const family = FAMILIES.find(([pattern]) => pattern.test(text))?.[1];
  // The general template gets the user's own wording, merely trimmed, because it appears in the
  // texts.
  return { id: `custom_${Date.now()}`, ...(family ?? generalTemplate(description.trim())) };
}
