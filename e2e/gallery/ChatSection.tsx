/*
 * Simulates a chat without a backend: messages are generated from a counter and a thread letter,
 * not stored. Each render builds the whole list, cuts it to the newest ones and hands their ids to
 * the scroll hook, which returns what the jump button needs. The buttons above the feed change the
 * count, the thread, the visibility or the saved look, so the scrolling can be tried in each of
 * these situations.
 */
import { useRef, useState } from 'react';
import { saveChatAppearance } from '../../src/ui/chat/appearance.ts';
import { ChatFeed } from '../../src/ui/chat/ChatFeed.tsx';
import { ChatWallpaper } from '../../src/ui/chat/ChatWallpaper.tsx';
import { CHAT_APPEARANCE_PRESETS } from '../../src/ui/chat/chatLook.ts';
import { JumpToLatestButton } from '../../src/ui/chat/JumpToLatestButton.tsx';
import { useChatKeyboard } from '../../src/ui/chat/useChatKeyboard.ts';
import { useStickyChatScroll } from '../../src/ui/chat/useStickyChatScroll.ts';
import { Button } from '../../src/ui/controls/Button.tsx';
import { TextInput } from '../../src/ui/controls/TextInput.tsx';
import { FormattedText } from '../../src/ui/text/FormattedText.tsx';

/**
 * The lines start at the left edge because indentation inside a template literal would become part
 * of the text. The backticks around the store's name are escaped so as not to end the literal.
 */
const ANSWER = `## Что сделано
Списала **3 мешка** цемента со склада \`Лесная\`:
- Цемент М500: осталось 11
- Штукатурка: ниже минимума
> Заказать штукатурку?`;

/**
 * Gives the chat the height of the window. The `h-full` and `flex-1` inside divide that height, so
 * without it the feed would have no bounded area to fill.
 */
export function ChatSection() {
  return (
    <div className="h-dvh">
      <Chat />
    </div>
  );
}

/** `?messages=` sets how many there are at first, `?limit=` how many of the newest are shown. */
function Chat() {
  const asked = new URLSearchParams(location.search);
  // The address sets only the starting value; afterwards both the message button and the send
  // button add one. The draft is not read when sending.
  const [count, setCount] = useState(Number(asked.get('messages') ?? 2));
  const [thread, setThread] = useState('a');
  // Hides the feed by a class and keeps it mounted, so `area` goes on pointing to the same
  // element. The scroll hook gets the same flag.
  const [isShown, setIsShown] = useState(true);
  const [draft, setDraft] = useState('');
  const shell = useRef<HTMLDivElement>(null);
  const area = useRef<HTMLDivElement>(null);
  const isWriting = useChatKeyboard(shell);
  // The thread letter is part of the id, so going from `a-0`, `a-1` to `b-0`, `b-1` replaces all
  // rows. The index travels along because its parity picks the side: even is mine, odd is the
  // answer, also after the cut below.
  const all = Array.from({ length: count }, (_, index) => ({ id: `${thread}-${index}`, index }));
  // With 5 messages and `?limit=2` the indexes 3 and 4 remain; one more message gives 4 and 5. The
  // length stays 2 while the ids move on, which is why the hook is given both. Without a limit the
  // count itself is used and nothing is cut.
  const messages = all.slice(-Number(asked.get('limit') ?? count));
  const ids = messages.map(({ id }) => id);
  const feed = useStickyChatScroll(area, isShown, { threadKey: thread, messageCount: ids.length, messageIds: ids });

  return (
    <div ref={shell} className="flex h-full flex-col">
      <div className={isWriting ? 'hidden' : 'flex flex-wrap gap-2 p-2'}>
        <Button size="sm" onClick={() => setCount(count + 1)}>
          Сообщение
        </Button>
        <Button size="sm" variant="secondary" onClick={() => setThread(thread === 'a' ? 'b' : 'a')}>
          Другой чат
        </Button>
        <Button size="sm" variant="secondary" onClick={() => setIsShown(!isShown)}>
          Скрыть
        </Button>
        {CHAT_APPEARANCE_PRESETS.map((preset) => (
          <Button key={preset.id} size="sm" variant="ghost" onClick={() => saveChatAppearance(preset.values)}>
            {preset.name}
          </Button>
        ))}
      </div>
      <div className={isShown ? 'relative min-h-0 flex-1' : 'hidden'}>
        <ChatWallpaper />
        <div ref={area} className="tg-chat-scroll absolute inset-0 px-4" data-feed>
          <ChatFeed>
            {messages.map(({ id, index }) => (
              <div key={id} data-chat-message-id={id} className="chat-row flex">
                {index % 2 ? (
                  <div className="chat-bubble-theirs max-w-[84%]">
                    <FormattedText content={ANSWER} />
                  </div>
                ) : (
                  <div className="chat-bubble-mine ml-auto max-w-[84%]">{id}: спиши 3 мешка цемента на Лесную</div>
                )}
              </div>
            ))}
          </ChatFeed>
        </div>
        <JumpToLatestButton
          visible={feed.isScrolledUp}
          unreadCount={feed.unreadCount}
          onClick={() => feed.scrollToBottom('smooth')}
          className="bottom-4"
        />
      </div>
      <div className="flex gap-2 border-border border-t p-2">
        <TextInput aria-label="Сообщение чата" className="chat-kb-input" value={draft} onChange={setDraft} />
        <Button onClick={() => setCount(count + 1)}>Отправить</Button>
      </div>
    </div>
  );
}
