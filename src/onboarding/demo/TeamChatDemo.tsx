/*
 * Renders the sample team chat: a short thread, then two cards that show an invitation code being
 * sent and accepted. The thread is DEMO_TEAM_CHAT mapped onto Message, which picks the side of the
 * bubble and fills in the text. The route in the last message comes from the same
 * DEMO_TASK_SCENARIO as the task card in TasksDemo, so both samples tell one story.
 */
import MessagesSquare from 'lucide-react/icons/messages-square';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { SURFACE_CLASS } from '../../ui/layout/surfaceClasses.ts';
import { DEMO_TASK_SCENARIO } from '../quickStart.ts';
import { DemoCard } from './DemoCard.tsx';
import { DemoHeader } from './DemoHeader.tsx';
import { DEMO_TEAM_CHAT, type DemoMessage } from './demoContent.ts';

export function TeamChatDemo() {
  const { tx } = useLanguage();
  // Built as an element because the code has its own styling. The code stays outside `tx`, and
  // only the words after it are translated.
  const invitation = (
    <>
      <span className="font-mono font-semibold text-text">AB12CD</span> {tx('— приглашение сотруднику в команду.')}
    </>
  );
  // The time is the React key, so two sample messages must not share one.
  return (
    <div data-tour="team-chat-demo" className="flex flex-col gap-3">
      <DemoHeader icon={<MessagesSquare size={20} />} title={tx('Чат команды · пример')} />
      <div data-tour="team-chat-demo-thread" className="flex flex-col gap-2.5 [--app-chat-font-size:15px]">
        {DEMO_TEAM_CHAT.map((message) => (
          <Message key={message.time} {...message} />
        ))}
      </div>
      <div data-tour="team-chat-demo-id" className={SURFACE_CLASS}>
        <DemoCard title={tx('1. Отправьте код из Профиля')} meta={invitation} />
      </div>
      <div data-tour="team-chat-demo-join" className="rounded-card border border-accent/40 bg-accent/9">
        <DemoCard title={tx('2. Приглашение принято')} meta={tx('Сотрудник добавлен в команду и видит задачу.')} />
      </div>
    </div>
  );
}

function Message({ name, initials, text, time, mine }: DemoMessage) {
  const { tx } = useLanguage();
  // `mine` decides both the side and the bubble style. The route is translated first and then put
  // in place of `{route}`; a text without that mark takes nothing from it. The time floats right
  // inside the bubble, and `flow-root` makes the bubble enclose that float.
  return (
    <div className={`flex max-w-[92%] items-end gap-2 ${mine ? 'flex-row-reverse self-end' : 'self-start'}`}>
      <span className="avatar grid size-8 shrink-0 place-items-center rounded-full font-bold text-accent-text text-caption">
        {initials}
      </span>
      <div className={`flow-root ${mine ? 'chat-bubble-mine' : 'chat-bubble-theirs'}`}>
        <p className="font-semibold text-accent-text text-small">{tx(name)}</p>
        {tx(text, { route: tx(DEMO_TASK_SCENARIO.route) })}
        <span className="float-right mt-1.5 ml-2 text-caption text-muted">{time}</span>
      </div>
    </div>
  );
}
