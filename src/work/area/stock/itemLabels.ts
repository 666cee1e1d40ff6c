import { translateLabels, tx } from '../../../core/i18n/translate.ts';
import { type SelectOption, toSelectOptions } from '../../../core/text/selectOptions.ts';
import {
  ASSET_STATUS_LABELS,
  ASSET_STATUSES,
  ASSET_TYPE_LABELS,
  ASSET_TYPES,
  normalizeUnit,
  UNIT_LABELS,
  UNITS,
} from '../../../core/warehouse/stockVocabulary.ts';

type Labels = Record<string, string>;

const labelIn = (labels: Labels) => (code: string | null) =>
  code && Object.hasOwn(labels, code) ? tx(labels[code]) : (code ?? '');

/** Beside its quantity such a name would be a narrow column of many lines: on a small phone the quantity goes below it. */
export const isLongName = (name: string): boolean => name.length > 40;

export const categoryLabel = labelIn(ASSET_TYPE_LABELS);
export const statusLabel = labelIn(ASSET_STATUS_LABELS);

/** The assistant and imports write values that no form offers («мешок»): a select must not show another one for them. */
const optionsWith =
  (codes: readonly string[], labels: Labels) =>
  (stored: string): SelectOption[] =>
    translateLabels(toSelectOptions([...new Set([...codes, stored])], labels));

export const categoryOptions = optionsWith(ASSET_TYPES, ASSET_TYPE_LABELS);
export const statusOptions = optionsWith(ASSET_STATUSES, ASSET_STATUS_LABELS);
export const unitOptions = (stored: string) =>
  optionsWith(UNITS, { [stored]: normalizeUnit(stored), ...UNIT_LABELS })(stored);
