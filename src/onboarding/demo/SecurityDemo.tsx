/*
 * Draws a sample security screen in three parts: an audit log, a note on privacy and a card about
 * renewing keys. The log's entries come from `DEMO_AUDIT` and are drawn by `AuditRow`, which
 * translates their texts and picks icon and colour by tone. The rest is fixed text, and the button
 * has no handler. The `data-tour` names are what a tour can use to find each part.
 */
import CircleCheck from 'lucide-react/icons/circle-check';
import Clock from 'lucide-react/icons/clock';
import KeyRound from 'lucide-react/icons/key-round';
import PackageMinus from 'lucide-react/icons/package-minus';
import ShieldCheck from 'lucide-react/icons/shield-check';
import Smartphone from 'lucide-react/icons/smartphone';
import Users from 'lucide-react/icons/users';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { Tag, TONE_TEXT_CLASS } from '../../ui/controls/Tag.tsx';
import { ListSurface } from '../../ui/layout/ListSurface.tsx';
import { CARD_TITLE_CLASS, SURFACE_CLASS } from '../../ui/layout/surfaceClasses.ts';
import { DemoCard } from './DemoCard.tsx';
import { DemoHeader } from './DemoHeader.tsx';
import { DEMO_AUDIT, type DemoAuditEntry } from './demoContent.ts';

/**
 * Keyed by an entry's tone. A tone used in `DEMO_AUDIT` needs an icon here as well as a colour in
 * `TONE_TEXT_CLASS`, or its row has no component to draw.
 */
const ENTRY_ICONS = { danger: PackageMinus, success: CircleCheck, warning: KeyRound, accent: Smartphone };

/** Messages and stock are not encrypted on the server, so the texts promise rights of access and nothing more. */
export function SecurityDemo() {
  const { tx } = useLanguage();
  return (
    <>
      <DemoHeader icon={<ShieldCheck size={20} />} title={tx('Безопасность · пример')} />
      <div data-tour="tour-demo-sec-audit">
        <ListSurface>
          <div className="px-3 py-2.5">
            <p className={CARD_TITLE_CLASS}>{tx('Журнал аудита и безопасности')}</p>
            <p className="flex items-center justify-between gap-2 text-muted text-small">
              {tx('Неизменяемый реестр действий')}
              <Tag>{tx('4 записи')}</Tag>
            </p>
          </div>
          {DEMO_AUDIT.map((entry) => (
            <AuditRow key={entry.time} {...entry} />
          ))}
        </ListSurface>
      </div>
      <div data-tour="tour-demo-sec-e2ee" className={SURFACE_CLASS}>
        <DemoCard
          icon={<Users size={20} />}
          title={tx('Приватность переписки и рабочих данных')}
          meta={tx('Чаты, склад и касса — только у своих. На сервере они хранятся без сквозного шифрования.')}
        />
      </div>
      <div data-tour="tour-demo-sec-keys" className={`${SURFACE_CLASS} pb-3`}>
        <DemoCard
          icon={<KeyRound size={20} />}
          title={tx('Обновить ключи')}
          meta={tx('Новый контур за секунду. Доступ закрывается удалением участника из команды.')}
        />
        <Button variant="secondary" size="sm" className="ml-11">
          {tx('Обновить ключи')}
        </Button>
      </div>
    </>
  );
}

/**
 * One entry of the log: the title above, and who, where and when below, with the action as a tag.
 * The texts arrive untranslated and are translated here, except for the time, which is shown as it
 * stands. The tone sets the icon, its colour and the tag's look together.
 */
function AuditRow({ time, actor, area, action, title, tone }: DemoAuditEntry) {
  const { tx } = useLanguage();
  // The capital letter matters: JSX would take a lower-case name for an HTML element instead of
  // this variable.
  const Icon = ENTRY_ICONS[tone];
  return (
    <div className="flex items-start gap-2 px-3 py-2">
      <Icon size={18} className={`shrink-0 ${TONE_TEXT_CLASS[tone]}`} />
      <div className="min-w-0 flex-1">
        <p className="font-semibold text-small">{tx(title)}</p>
        <p className="flex items-center justify-between gap-1 text-caption text-muted">
          <span>
            {tx(actor)} · {tx(area)}{' '}
            <span className="whitespace-nowrap">
              <Clock size={11} className="mb-0.5 inline" /> {time}
            </span>
          </span>
          <Tag tone={tone}>{tx(action)}</Tag>
        </p>
      </div>
    </div>
  );
}
