/*
 * Holds the fixed words of an exchange: its providers, directions, states and row actions with
 * their Russian labels, plus sample hosts and a time format. The label tables typed by a union
 * must gain an entry whenever that union grows.
 */
import { formatDate, MOMENT } from '../../core/i18n/formats.ts';
import type { ExchangeEntity } from './csv/csvFields.ts';

export type ExchangeProvider = '1c' | 'bitrix24';
export type ExchangeDirection = 'both' | 'in' | 'out';

/** Names of products: the same in every language. */
export const providerName = (provider: ExchangeProvider): string => (provider === '1c' ? '1С' : 'Битрикс24');

export const EXCHANGE_ENTITY_LABELS: Record<ExchangeEntity, string> = { tasks: 'Задачи', assets: 'Товары и остатки' };

export const EXCHANGE_DIRECTION_LABELS: Record<ExchangeDirection, string> = {
  both: 'В обе стороны',
  in: 'Только в Dirud',
  out: 'Только из Dudov',
};

/**
 * Keyed by plain string, so the type checker won't notice a status without a label; the lookup
 * then gives undefined.
 */
export const EXCHANGE_STATUS_LABELS: Record<string, string> = {
  paused: 'Приостановлено',
  queued: 'В очереди',
  running: 'Обмен выполняется…',
  ready: 'Готово',
  error: 'Ошибка обмена',
  conflict: 'Нужно согласовать изменения',
};

export const EXCHANGE_ACTION_LABELS = {
  create: 'Создать',
  update: 'Обновить',
  unchanged: 'Без изменений',
  conflict: 'Конфликт',
};

export const SAMPLE_PORTAL_HOST = 'company.bitrix24.ru';
export const SAMPLE_1C_HOST = '1c.company.ru';

export const formatExchangeTime = (time: string): string => formatDate(new Date(time), MOMENT);
