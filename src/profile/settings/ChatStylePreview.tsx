/*
 * Shows a short made-up conversation, so that a change of style can be seen at once. The only
 * state is which sample is shown. The look isn't passed in: the wallpaper and the chat classes
 * pick it up from the page.
 */
import CheckCheck from 'lucide-react/icons/check-check';
import SendHorizontal from 'lucide-react/icons/send-horizontal';
import { useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { ChatWallpaper } from '../../ui/chat/ChatWallpaper.tsx';
import { Segments } from '../../ui/controls/Segments.tsx';
import { Hint } from '../ProfileCard.tsx';
import { purposeOptions, type SpacePurpose } from '../spaces/spacePurposes.ts';

/**
 * The keys have to cover SpacePurpose, as the chosen purpose is the index. The position of a text
 * decides its side: the second is the user's own, the first and third are the other person's.
 * Texts within a sample must differ, because each one is also its React key.
 */
const SAMPLE_TEXTS = {
  family: [
    'В субботу на природу? 🌿',
    'Да! Возьму плед и что-нибудь вкусное.',
    'Договорились. Осталось выбрать место ☀️',
  ],
  team: [
    'Макет готов. Посмотрим вместе?',
    'Да, в 15:00 удобно. Соберу комментарии.',
    'Отлично. После встречи обновим задачи.',
  ],
};

/** Drawn by the chats' own stylesheet, so it follows the look that is in force. */
export function ChatStylePreview() {
  const { tx } = useLanguage();
  const [sample, setSample] = useState<SpacePurpose>('family');
  // The wallpaper comes first and the column after it is positioned, so the messages lie on top.
  // The minute ends in the index, giving 12:40, 12:41 and 12:42, which works for up to ten texts.
  // Only the first message has a name and only the user's own has the read mark. The composer is a
  // picture with no input, hence hidden from screen readers.
  return (
    <div className="overflow-hidden rounded-card border border-border">
      <div className="flex flex-wrap items-center justify-between gap-2 border-border border-b px-3 py-2">
        <Hint>{tx('Предпросмотр')}</Hint>
        <Segments label={tx('Пример переписки')} value={sample} options={purposeOptions()} onChange={setSample} />
      </div>
      <div className="relative p-3">
        <ChatWallpaper />
        <div className="relative flex flex-col">
          <span className="mb-2 self-center rounded-chip bg-card px-2.5 py-0.5 text-caption text-muted">
            {tx('Сегодня')}
          </span>
          {SAMPLE_TEXTS[sample].map((text, at) => (
            <p
              key={text}
              className={`chat-row max-w-[85%] ${at === 1 ? 'chat-bubble-mine self-end' : 'chat-bubble-theirs self-start'}`}
            >
              {at === 0 && <span className="block font-semibold text-accent-text text-small">{tx('Анна')}</span>}
              {tx(text)}
              <span className="float-right mt-2 ml-2 flex items-center gap-1 text-caption text-muted">
                12:4{at}
                {at === 1 && (
                  <CheckCheck size={14} role="img" aria-label={tx('Прочитано')} className="text-accent-text" />
                )}
              </span>
            </p>
          ))}
          <div aria-hidden className="chat-composer mt-3 flex h-11 items-center justify-between px-4! text-muted">
            {tx('Сообщение')}
            <SendHorizontal size={18} />
          </div>
        </div>
      </div>
    </div>
  );
}
