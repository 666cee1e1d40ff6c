/*
 * Checks the form of a connection in two steps and returns the settings to be stored. The schema
 * settles types, choices and lengths, and drops fields it does not know. The rules that depend on
 * the provider follow, each with its own refusal. Both kinds leave in one shape, with null or an
 * empty token where a field does not apply.
 */
import * as v from 'valibot';
import { Refusal } from '../_shared/answers.ts';
import type { Access } from '../_shared/exchange/otherSystem.ts';

/**
 * A missing field becomes empty. The length is checked before trimming, so outer spaces count
 * towards it.
 */
const typed = (limit: number) => v.pipe(v.optional(v.string(), ''), v.maxLength(limit), v.trim());

const Form = v.object({
  provider: v.picklist(['1c', 'bitrix24']),
  entity: v.picklist(['tasks', 'assets']),
  direction: v.picklist(['both', 'in', 'out']),
  source: typed(100),
  endpoint: typed(4000),
  token: typed(4000),
  groupId: typed(100),
  responsibleId: typed(100),
});

export type ConnectionSettings = Access & { source: string; direction: string };

/** The form as it was typed, checked; what is wrong with it is refused in its owner's words. */
export function readConnectionForm(body: unknown): ConnectionSettings {
  const form = v.safeParse(Form, body);
  if (!form.success) throw new Refusal(400, 'Проверьте поля подключения.');
  const { groupId, responsibleId, ...settings } = form.output;
  if (!settings.source) throw new Refusal(400, 'Укажите название подключения.');
  // canParse goes first because the URL constructor throws on text that is no address.
  if (!URL.canParse(settings.endpoint) || new URL(settings.endpoint).protocol !== 'https:') {
    throw new Refusal(400, 'Адрес должен начинаться с https://.');
  }

  if (settings.provider === '1c') {
    if (!/^[\x20-\x7e]{16,}$/.test(settings.token)) {
      throw new Refusal(400, 'Токен 1С — не меньше 16 латинских букв, цифр или знаков.');
    }
    return { ...settings, group_id: null, responsible_id: null };
  }
  if (settings.entity !== 'tasks') throw new Refusal(400, 'С Битрикс24 можно обмениваться только задачами.');
  // At most 15 digits, so the conversion to a number below stays exact: 999999999999999 is under
  // JavaScript's largest exact integer.
  if (![groupId, responsibleId].every((id) => /^[1-9]\d{0,14}$/.test(id))) {
    throw new Refusal(400, 'ID проекта и ID ответственного — целые числа.');
  }
  return { ...settings, token: '', group_id: Number(groupId), responsible_id: Number(responsibleId) };
}
