/*
 * Renders the explanatory part of the help screen as two lists: notes on privacy and teamwork, and
 * a reminder made from QUICK_START_STEPS. Both go through the same `note` helper, which translates
 * a title and a description and fills in the sample values. The first list adds a coloured icon to
 * each row, while the second shows the text alone.
 */
import KeyRound from 'lucide-react/icons/key-round';
import ShieldCheck from 'lucide-react/icons/shield-check';
import UserPlus from 'lucide-react/icons/user-plus';
import Workflow from 'lucide-react/icons/workflow';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { TONE_TEXT_CLASS } from '../../ui/controls/Tag.tsx';
import { ListLabel } from '../../ui/layout/ListLabel.tsx';
import { ListSurface } from '../../ui/layout/ListSurface.tsx';
import { DEMO_TASK_SCENARIO, QUICK_START_STEPS } from '../quickStart.ts';

/**
 * Only an illustration of what a user's code looks like; it replaces `{code}` in the invitation
 * note.
 */
const SAMPLE_CODE = '#9AB4C1';

/**
 * `as const` keeps each tone as a literal, which lets it index TONE_TEXT_CLASS below. Titles serve
 * as React keys and must stay distinct. The texts are also the phrases handed to `tx`, so an edit
 * here changes what it is asked to translate.
 */
const NOTES = [
  {
    icon: ShieldCheck,
    tone: 'accent',
    title: 'Приватность переписки и рабочих данных',
    description:
      'Переписка хранится на сервере без сквозного шифрования; в приложении её видят только участники чата. Общие рабочие данные и запросы Zerud обрабатываются сервисом с учётом прав доступа.',
  },
  {
    icon: KeyRound,
    tone: 'warning',
    title: 'Доступ участников и история сообщений',
    description:
      'Удалите участника из команды, чтобы закрыть доступ к общим данным. Перед обновлением ключей прочитайте предупреждение: оно объясняет, как изменится доступ к истории.',
  },
  {
    icon: UserPlus,
    tone: 'success',
    title: 'Приглашения близким и коллегам',
    description:
      'У каждого пользователя есть уникальный код (напр. {code}). Чтобы начать личную переписку или добавить человека в команду, нажмите «Новый чат» в разделе «Чаты» или перейдите в Профиль и введите код коллеги.',
  },
  {
    icon: Workflow,
    tone: 'accent',
    title: 'Сквозная связь: Задачи → Склад → Финансы',
    description:
      'Добавьте к задаче материалы и их количество. При подтверждённом завершении будет учтён расход. Готовые акты и другие файлы ищите в разделе «Документы».',
  },
] as const;

export function HelpNotes() {
  const { tx } = useLanguage();
  // Defined inside the component to use its `tx`. Both values are offered to every description,
  // whichever marks it contains: among NOTES only the invitation text has `{code}`, and none has
  // `{prompt}`. The prompt is itself translated before it is inserted.
  const note = ({ title, description }: { title: string; description: string }) => (
    <div className="min-w-0">
      <h3 className="font-semibold leading-[1.35]">{tx(title)}</h3>
      <p className="text-muted text-small">
        {tx(description, { code: SAMPLE_CODE, prompt: tx(DEMO_TASK_SCENARIO.prompt) })}
      </p>
    </div>
  );
  // `icon` is renamed to `Icon` because JSX treats a lower-case tag as an HTML element. The rest
  // of the entry, its title and description, goes to `note`. Icons are hidden from screen readers,
  // as the heading beside them carries the meaning.
  return (
    <>
      <div>
        <ListLabel title={tx('Приватность и совместная работа')} />
        <ListSurface>
          {NOTES.map(({ icon: Icon, tone, ...texts }) => (
            <div key={texts.title} className="flex gap-3 p-3">
              <Icon size={20} aria-hidden className={`shrink-0 ${TONE_TEXT_CLASS[tone]}`} />
              {note(texts)}
            </div>
          ))}
        </ListSurface>
      </div>
      <div>
        <ListLabel title={tx('Памятка регламентов')} />
        <ListSurface>
          {QUICK_START_STEPS.map((step) => (
            <div key={step.title} className="p-3">
              {note(step)}
            </div>
          ))}
        </ListSurface>
      </div>
    </>
  );
}
