/*
 * Draws the form of a support ticket that has not been sent yet. It holds no state: the values
 * come from the ticket inside support, and each edit goes back as a patch through change, which
 * also renews the ticket's id and clears the last outcome. New files take another way,
 * support.attach, because they must pass the limits first. While isSending is true the inputs are
 * disabled, so what is on screen stays equal to what is being sent.
 */
import LifeBuoy from 'lucide-react/icons/life-buoy';
import { translateLabels } from '../../core/i18n/translate.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { FieldLabel } from '../../ui/controls/FieldLabel.tsx';
import { Select } from '../../ui/controls/Select.tsx';
import { SettingsSwitch } from '../../ui/controls/SettingsSwitch.tsx';
import { TextArea } from '../../ui/controls/TextArea.tsx';
import { TextInput } from '../../ui/controls/TextInput.tsx';
import { CollapsibleSection } from '../../ui/layout/CollapsibleSection.tsx';
import { WorkspaceKindLine } from '../../ui/layout/WorkspaceKindLine.tsx';
import { SupportFiles } from './SupportFiles.tsx';
import { SUPPORT_TOPICS } from './supportTopics.ts';
import type { useSupportTicket } from './useSupportTicket.ts';

interface SupportFieldsProps {
  /**
   * The whole result of the hook, taken from its return type, so a renamed member there breaks the
   * build here. The parent must own the hook, since its footer sends and copies the same ticket.
   */
  support: ReturnType<typeof useSupportTicket>;
  /**
   * Shown under the heading for information only; an empty string leaves the line out.
   */
  mailbox: string;
}

export function SupportFields({ support, mailbox }: SupportFieldsProps) {
  const { tx } = useLanguage();
  const { ticket, isSending, change } = support;
  // Read from the ticket on each render, so choosing another topic at once switches the heading
  // and the placeholder of the message. Text already typed is kept.
  const isMigration = ticket.topic === 'migration';

  // Inputs pass just the field they own, for example { topic }, and the hook merges it into the
  // rest. Removal works by position: with files a, b, c and removed = 1, the filter keeps places 0
  // and 2, giving a, c. It goes through change without a new check of the limits, since taking a
  // file away can't push the count or the total size up.
  return (
    <div className="flex flex-col gap-4">
      <div className="flex items-center gap-3">
        <span
          aria-hidden
          className="grid size-11 shrink-0 place-items-center rounded-control bg-accent/12 text-accent-text"
        >
          <LifeBuoy size={22} />
        </span>
        <div className="min-w-0">
          <p className="font-semibold">{tx(isMigration ? 'Поможем с переносом данных' : 'Чем можем помочь?')}</p>
          {mailbox && <p className="truncate text-muted text-small">{mailbox}</p>}
        </div>
      </div>
      {ticket.workspaceId && <WorkspaceKindLine workspaceId={ticket.workspaceId} />}
      <div>
        <FieldLabel htmlFor="support-topic">{tx('Тема обращения')}</FieldLabel>
        <Select
          id="support-topic"
          value={ticket.topic}
          options={translateLabels(SUPPORT_TOPICS)}
          disabled={isSending}
          onChange={(topic) => change({ topic })}
        />
      </div>
      <div>
        <FieldLabel htmlFor="support-message">{tx('Ваш вопрос')}</FieldLabel>
        <TextArea
          id="support-message"
          rows={5}
          maxLength={5000}
          value={ticket.message}
          disabled={isSending}
          onChange={(message) => change({ message })}
          placeholder={tx(
            isMigration
              ? 'Из какой системы хотите перенести данные? Например: товары из 1С или задачи из Битрикс24.'
              : 'Расскажите, что произошло и какая помощь нужна.',
          )}
        />
      </div>
      <div>
        <FieldLabel htmlFor="support-contact">{tx('Контакт для ответа')}</FieldLabel>
        <TextInput
          id="support-contact"
          autoComplete="email"
          maxLength={200}
          value={ticket.contact}
          disabled={isSending}
          onChange={(contact) => change({ contact })}
          placeholder={tx('Почта или телефон')}
        />
      </div>
      <CollapsibleSection title={tx('Файлы и сведения о приложении')}>
        <div className="flex flex-col gap-4 pt-1">
          <SupportFiles
            files={ticket.files}
            disabled={isSending}
            onAttach={support.attach}
            onRemove={(removed) => change({ files: ticket.files.filter((_, place) => place !== removed) })}
          />
          <div>
            <SettingsSwitch
              on={ticket.withDiagnostics}
              label={tx('Добавить сведения о приложении')}
              disabled={isSending}
              onClick={() => change({ withDiagnostics: !ticket.withDiagnostics })}
            />
            <p className="text-muted text-small">
              {tx('Версия, платформа и название пространства помогут разобраться в вопросе.')}
            </p>
          </div>
        </div>
      </CollapsibleSection>
    </div>
  );
}
