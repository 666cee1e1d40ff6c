/*
 * Writes a byte count in bytes, kilobytes or megabytes, by steps of 1024: 6554 bytes become 6.4
 * KB.
 */
import { formatNumber } from '../i18n/formats.ts';
import { tx } from '../i18n/translate.ts';

const KILOBYTE = 1024;
const MEGABYTE = 1024 * KILOBYTE;

/**
 * Megabytes are the largest unit, so 2048.0 stays ungrouped.
 */
const ONE_DIGIT = { minimumFractionDigits: 1, maximumFractionDigits: 1, useGrouping: false };

/** «6,4 КБ», "6.4 KB" */
export function formatFileSize(bytes: number): string {
  if (bytes < KILOBYTE) return `${bytes} ${tx('Б')}`;
  if (bytes < MEGABYTE) return `${formatNumber(bytes / KILOBYTE, ONE_DIGIT)} ${tx('КБ')}`;
  return `${formatNumber(bytes / MEGABYTE, ONE_DIGIT)} ${tx('МБ')}`;
}
