/*
 * Edits the three parts of an exchange scope: the provider, the name of the base or portal, and
 * the kind of data. The fields are controlled: values come from scope, and an edit goes up through
 * onChange, to be shown once the parent passes a new scope down. The provider also selects the
 * placeholder of the name, and the entity selects the hint under the last field.
 */
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { mergeClassNames } from '../../ui/controls/classNames.ts';
import { Field } from '../../ui/controls/Field.tsx';
import { Select } from '../../ui/controls/Select.tsx';
import { TextInput } from '../../ui/controls/TextInput.tsx';
import { OPEN_CARD_CLASS, TAPPABLE_CARD_CLASS } from '../../ui/layout/surfaceClasses.ts';
import { Hint } from '../ProfileCard.tsx';
import { EXCHANGE_ENTITY_LABELS, providerName, SAMPLE_PORTAL_HOST } from './exchangeVocabulary.ts';
import type { ExchangeScope } from './teamExchange.ts';

interface CsvScopeFieldsProps {
  scope: ExchangeScope;
  /**
   * Receives just the field that changed, for example { provider: '1c' }, so the receiver must
   * merge it into the current scope rather than replace the scope with it.
   */
  onChange: (changes: Partial<ExchangeScope>) => void;
}

/**
 * The name is sent up as typed, spaces included and limited to 100 characters by the input;
 * CsvExchangePanel trims it only to decide whether it is missing. The hint asks for the same name
 * at each exchange, so do not alter the text silently here.
 */
export function CsvScopeFields({ scope, onChange }: CsvScopeFieldsProps) {
  const { tx } = useLanguage();
  // The provider buttons act as a choice of one, with aria-pressed telling assistive technology
  // which is active. Pressing the active one sends the same provider again. The "as const" on both
  // option lists keeps the values as literal types, which the Partial<ExchangeScope> passed to
  // onChange relies on.
  return (
    <>
      <div className="grid grid-cols-2 gap-2">
        {(['1c', 'bitrix24'] as const).map((provider) => (
          <button
            key={provider}
            type="button"
            aria-pressed={provider === scope.provider}
            onClick={() => onChange({ provider })}
            className={mergeClassNames(
              TAPPABLE_CARD_CLASS,
              'px-3 py-2',
              provider === scope.provider && OPEN_CARD_CLASS,
            )}
          >
            <span className="block font-semibold">{providerName(provider)}</span>
            <span className="block text-caption text-muted">{tx('Импорт и экспорт CSV')}</span>
          </button>
        ))}
      </div>
      <div className="flex flex-col gap-1">
        <Field label={tx('База или портал')}>
          {(id) => (
            <TextInput
              id={id}
              value={scope.source}
              maxLength={100}
              placeholder={scope.provider === '1c' ? tx('Например: Основная база 1С') : SAMPLE_PORTAL_HOST}
              onChange={(source) => onChange({ source })}
            />
          )}
        </Field>
        <Hint>
          {tx('Используйте одно и то же название при каждом обмене. Для другой базы укажите другое название.')}
        </Hint>
      </div>
      <div className="flex flex-col gap-1">
        <Field label={tx('Данные для обмена')}>
          {(id) => (
            <Select
              id={id}
              value={scope.entity}
              options={(['assets', 'tasks'] as const).map((value) => ({
                value,
                label: tx(EXCHANGE_ENTITY_LABELS[value]),
              }))}
              onChange={(entity) => onChange({ entity })}
            />
          )}
        </Field>
        <Hint>
          {scope.entity === 'assets'
            ? tx('Остаток — итоговое количество. Разница попадёт в журнал движений. Касса и денежные счета исключены.')
            : tx(
                'Название, описание, статус, приоритет и срок. Исполнители, файлы и комментарии остаются в своей системе.',
              )}
        </Hint>
      </div>
    </>
  );
}
