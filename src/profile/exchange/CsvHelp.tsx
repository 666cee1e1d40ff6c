/*
 * Shows collapsible instructions for a file exchange, with an additional hint and link when the
 * provider is Bitrix24. It takes in nothing but the provider and changes no exchange state.
 */
import { readSettings } from '../../core/backend/settings.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { CollapsibleSection } from '../../ui/layout/CollapsibleSection.tsx';
import { Hint } from '../ProfileCard.tsx';
import type { ExchangeProvider } from './exchangeVocabulary.ts';
import { OutsideLink } from './OutsideLink.tsx';

/**
 * The provider affects one block only: 'bitrix24' adds the advice on saving an Excel list as CSV
 * UTF-8, while '1c' leaves the common text alone. The link address is read from the settings while
 * that block renders, so a '1c' render does not touch them.
 */
export function CsvHelp({ provider }: { provider: ExchangeProvider }) {
  const { tx } = useLanguage();
  // The steps describe rules kept elsewhere, such as the UTF-8 requirement that readExchangeFile
  // enforces. Nothing ties this text to that code, so a change to a rule needs a matching change
  // here.
  return (
    <CollapsibleSection title={tx('Как подготовить обмен')}>
      <div className="flex flex-col gap-2">
        <ol className="list-decimal space-y-1 pl-5 text-small">
          <li>
            {tx(
              'Выгрузите нужные данные из внешней системы в CSV с постоянным ID каждой записи. Сохраните файл в UTF-8.',
            )}
          </li>
          <li>
            {tx('Выберите базу и сопоставьте колонки. Повторная загрузка узнаёт записи по ID, а не по названию.')}
          </li>
          <li>{tx('Проверьте изменения и подтвердите импорт. При ошибке весь пакет отменяется.')}</li>
          <li>
            {tx(
              'Для обратного обмена скачайте CSV и настройте сопоставление в загрузчике внешней системы. Сохраняйте внешний ID.',
            )}
          </li>
        </ol>
        <Hint>
          {tx(
            'Это обмен файлами по запросу. Автосинхронизация не подключена. Загрузчик 1С зависит от конфигурации. Внешняя система может создавать новые записи вместо обновления — проверьте её правила обработки ID на небольшом примере.',
          )}
        </Hint>
        {provider === 'bitrix24' && (
          <Hint>
            {tx(
              'Задачи Битрикс24: экспортируйте список в Excel, затем сохраните как CSV UTF-8. Для загрузки откройте «Импорт списка → из CSV» и сопоставьте поля по шаблону портала.',
            )}{' '}
            <OutsideLink href={readSettings().bitrixHelpUrl}>{tx('Инструкция Битрикс24')}</OutsideLink>
          </Hint>
        )}
        <Hint>
          {tx(
            'Первый импорт создаёт новые записи: существующие позиции с другими ID не объединяются по названию. Удаления не переносятся.',
          )}
        </Hint>
      </div>
    </CollapsibleSection>
  );
}
