import { tx } from '../i18n/translate.ts';

const KILOBYTE = 1024;
const MEGABYTE = 1024 * KILOBYTE;

export function formatFileSize(bytes: number): string {
  if (bytes < KILOBYTE) return `${bytes} ${tx('Б')}`;
  if (bytes < MEGABYTE) return `${(bytes / KILOBYTE).toFixed(1)} ${tx('КБ')}`;
  return `${(bytes / MEGABYTE).toFixed(1)} ${tx('МБ')}`;
}
