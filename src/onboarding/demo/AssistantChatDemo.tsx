/*
 * Lays a sample exchange over the chat's message feed, at the place and size measured from the
 * real element. The texts come from the shared quick start scenario, so the request and the
 * assistant's answer name the same materials and route.
 */
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { LAYERS } from '../../ui/dialogs/layers.ts';
import { DEMO_TASK_SCENARIO } from '../quickStart.ts';
import { useTargetRect } from '../tour/useTargetRect.ts';

/** Covers only the messages of the real chat: its bar, its composer and the dock stay in sight. */
export function AssistantChatDemo() {
  const { tx } = useLanguage();
  const feed = useTargetRect("[data-tour='chat-feed']");
  const { prompt, materials, route } = DEMO_TASK_SCENARIO;
  // Without a measured feed there is nothing to cover, so nothing is drawn. The check comes after
  // the hooks, which have to run in every render.
  if (!feed) return null;

  return (
    <div
      aria-hidden
      className="pointer-events-none fixed overflow-hidden bg-bg px-3 py-2"
      style={{ ...feed, zIndex: LAYERS.tourDemo }}
    >
      <div
        data-tour="tour-demo-chat-messages"
        className="mx-auto flex max-w-180 flex-col gap-2.5 [--app-chat-font-size:15px]"
      >
        <p className="text-center font-semibold text-caption text-muted tracking-wider">{tx('УЧЕБНЫЙ ЧАТ')}</p>
        <p className="chat-bubble-mine max-w-[88%] self-end">{tx(prompt)}</p>
        <p className="chat-bubble-theirs max-w-[88%] self-start">
          {tx('Поняла: пятница, {materials}, {route}. Проверьте карточку перед сохранением.', {
            materials: tx(materials),
            route: tx(route),
          })}
        </p>
      </div>
    </div>
  );
}
