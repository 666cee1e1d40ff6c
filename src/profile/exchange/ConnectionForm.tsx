/*
 * Collects what a new exchange connection needs and hands the whole form to the parent, which does
 * the checking and saving. One state object holds the fields for both systems; the provider
 * decides which access fields are drawn and which entities are offered. OneCAccess and
 * BitrixAccess get bind, which joins a field's name to its value and setter, so they edit that
 * same object and keep no state of their own.
 */
import { useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { Field } from '../../ui/controls/Field.tsx';
import { Select } from '../../ui/controls/Select.tsx';
import { TextInput } from '../../ui/controls/TextInput.tsx';
import { Hint } from '../ProfileCard.tsx';
import type { ExchangeEntity } from './csv/csvFields.ts';
import {
  EXCHANGE_DIRECTION_LABELS,
  EXCHANGE_ENTITY_LABELS,
  type ExchangeDirection,
  type ExchangeProvider,
  providerName,
  SAMPLE_1C_HOST,
  SAMPLE_PORTAL_HOST,
} from './exchangeVocabulary.ts';
import { OutsideLink } from './OutsideLink.tsx';

/**
 * The assertions keep the unions: without them provider, entity and direction would be inferred as
 * plain strings, and Form with them. The entity starts as 'tasks', which both systems offer.
 */
const NEW_CONNECTION = {
  provider: 'bitrix24' as ExchangeProvider,
  entity: 'tasks' as ExchangeEntity,
  direction: 'both' as ExchangeDirection,
  source: '',
  endpoint: '',
  token: '',
  groupId: '',
  responsibleId: '',
};

/**
 * Derived from the start values, so a field added there is at once known to bind, to change and to
 * the parent's callbacks.
 */
type Form = typeof NEW_CONNECTION;

/** What a field of the form is given. */
type Bind = <Name extends keyof Form>(name: Name) => { value: Form[Name]; onChange: (value: Form[Name]) => void };

interface ConnectionFormProps {
  onVerify: (form: Form) => void;
  /**
   * The parent chooses when to call whenSaved. It resets source, endpoint and token, while
   * provider, entity, direction and the two ids stay for the next connection.
   */
  onSave: (form: Form, whenSaved: () => void) => void;
}

export function ConnectionForm({ onVerify, onSave }: ConnectionFormProps) {
  const { tx } = useLanguage();
  const [form, setForm] = useState(NEW_CONNECTION);
  // Merges into the latest state through the updater, so two changes in one event both survive.
  // Fields not named in changes keep their values.
  const change = (changes: Partial<Form>) => setForm((now) => ({ ...now, ...changes }));
  // Spread onto a control, bind('source') supplies the current source and an onChange that writes
  // that field alone.
  const bind: Bind = (name) => ({
    value: form[name],
    onChange: (value) => change({ [name]: value }),
  });
  // Changing the provider also resets endpoint and token, as an address and its secret belong to
  // one system. The name, the direction and both ids are kept, so groupId and responsibleId stay
  // in the form even while their inputs are not drawn.
  const is1c = form.provider === '1c';
  // Only the name and the address are required; the token and the ids hold back neither button.
  // Trimming serves this test alone, and the parent gets the text as it was typed.
  const isComplete = Boolean(form.source.trim() && form.endpoint.trim());
  // Has to contain form.entity, or the select would hold a value it does not offer. That is why a
  // change of provider puts the entity back to 'tasks': going from 1C with 'assets' to Bitrix24
  // would otherwise keep a choice missing from this list.
  const entities: ExchangeEntity[] = is1c ? ['tasks', 'assets'] : ['tasks'];

  return (
    <div className="flex flex-col gap-3">
      <div className="grid gap-3 sm:grid-cols-2">
        <Field label={tx('Система')}>
          {(id) => (
            <Select
              id={id}
              value={form.provider}
              options={(['bitrix24', '1c'] as const).map((value) => ({ value, label: providerName(value) }))}
              onChange={(provider) => change({ provider, entity: 'tasks', endpoint: '', token: '' })}
            />
          )}
        </Field>
        <Field label={tx('Название подключения')}>
          {(id) => (
            <TextInput id={id} {...bind('source')} maxLength={100} placeholder={tx('Например: Основная база')} />
          )}
        </Field>
      </div>
      {is1c ? <OneCAccess bind={bind} /> : <BitrixAccess bind={bind} />}
      <div className="grid gap-3 sm:grid-cols-2">
        <Field label={tx('Что синхронизировать')}>
          {(id) => (
            <Select
              id={id}
              {...bind('entity')}
              options={entities.map((value) => ({ value, label: tx(EXCHANGE_ENTITY_LABELS[value]) }))}
            />
          )}
        </Field>
        <Field label={tx('Направление обмена')}>
          {(id) => (
            <Select
              id={id}
              {...bind('direction')}
              options={(['both', 'in', 'out'] as const).map((value) => ({
                value,
                label: tx(EXCHANGE_DIRECTION_LABELS[value]),
              }))}
            />
          )}
        </Field>
      </div>
      <Hint>
        {tx(
          'Записи связываются по ID. Совпадающие названия не объединяются. Удаления не переносятся. Изменения с двух сторон требуют согласования.',
        )}
      </Hint>
      <div className="grid gap-2 sm:grid-cols-2">
        <Button variant="secondary" disabled={!isComplete} onClick={() => onVerify(form)}>
          {tx('Проверить подключение')}
        </Button>
        <Button
          disabled={!isComplete}
          onClick={() => onSave(form, () => change({ source: '', endpoint: '', token: '' }))}
        >
          {tx('Сохранить на паузе')}
        </Button>
      </div>
    </div>
  );
}

/**
 * Masks an input, limits it to 4000 characters and asks the browser not to fill it in. A later
 * prop wins over an earlier one, so the place of the spread matters: the 1C address sets
 * type="url" after it and stays readable, while the Bitrix24 webhook keeps 'password'.
 */
const SECRET = { type: 'password', maxLength: 4000, autoComplete: 'off' } as const;

/**
 * Asks for address and token separately, so the address can be shown while the token stays masked.
 * Both live in the parent's form, so unmounting this part does not clear them; the change of
 * provider does.
 */
function OneCAccess({ bind }: { bind: Bind }) {
  const { tx } = useLanguage();
  return (
    <>
      <Field label={tx('Адрес HTTP-сервиса 1С')}>
        {(id) => (
          <TextInput
            id={id}
            {...bind('endpoint')}
            {...SECRET}
            type="url"
            placeholder={`https://${SAMPLE_1C_HOST}/base/hs/doroz/`}
          />
        )}
      </Field>
      <Field label={tx('Токен доступа 1С')}>{(id) => <TextInput id={id} {...bind('token')} {...SECRET} />}</Field>
      <Hint>
        {tx('Специалист 1С должен опубликовать HTTP-сервис обмена для вашей конфигурации.')}{' '}
        <OutsideLink href="/integrations/1c-protocol">{tx('Требования к подключению 1С')}</OutsideLink>
      </Hint>
    </>
  );
}

/**
 * There is no token input here: the webhook address carries the access, which is why it is masked.
 * The two ids are kept as strings, and inputMode only suggests a numeric keyboard without refusing
 * letters.
 */
function BitrixAccess({ bind }: { bind: Bind }) {
  const { tx } = useLanguage();
  return (
    <>
      <Field label={tx('Входящий вебхук Битрикс24')}>
        {(id) => (
          <TextInput
            id={id}
            {...bind('endpoint')}
            {...SECRET}
            placeholder={`https://${SAMPLE_PORTAL_HOST}/rest/1/…/`}
          />
        )}
      </Field>
      <Hint>
        {tx('Вебхуку нужны права на задачи выбранного проекта. Новые задачи будут назначаться указанному сотруднику.')}
      </Hint>
      <div className="grid grid-cols-2 items-end gap-3">
        <Field label={tx('ID проекта Битрикс24')}>
          {(id) => <TextInput id={id} {...bind('groupId')} inputMode="numeric" />}
        </Field>
        <Field label={tx('ID ответственного')}>
          {(id) => <TextInput id={id} {...bind('responsibleId')} inputMode="numeric" />}
        </Field>
      </div>
    </>
  );
}
