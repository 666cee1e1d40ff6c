import Keyboard from 'lucide-react/icons/keyboard';
import Paperclip from 'lucide-react/icons/paperclip';
import Smile from 'lucide-react/icons/smile';
import { type ReactNode, type RefObject, useRef } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { IconButton } from '../controls/IconButton.tsx';
import { MenuRow } from '../controls/MenuRow.tsx';
import { moveByArrow } from '../dialogs/focusStops.ts';
import type { StickerEntry } from '../stickers/catalogue.ts';
import { isTouchLayout } from './chatKeyboard.ts';
import { EmojiStickerPanel } from './EmojiStickerPanel.tsx';
import { keepFocus } from './keepFocus.ts';
import { useComposerPanel } from './useComposerPanel.ts';

export interface ComposerTool {
  /** In the user's language. */
  label: string;
  icon: ReactNode;
  onClick: () => void;
  active?: boolean;
  disabled?: boolean;
}

interface ChatComposerProps {
  inputRef: RefObject<HTMLTextAreaElement | null>;
  value: string;
  onChange: (text: string) => void;
  onSelectSticker?: (sticker: StickerEntry) => void;
  disabled?: boolean;
  recording?: boolean;
  /** The text field, or the meter while a note is recorded. */
  children: ReactNode;
  /** The send button or the record button. */
  action: ReactNode;
  /** Files that wait to be sent. */
  attachments?: ReactNode;
  tools: ComposerTool[];
}

/** The frame at the bottom of every chat. Text, files and sending are the caller's. */
export function ChatComposer(props: ChatComposerProps) {
  const { inputRef, value, onChange, disabled, recording = false, tools } = props;
  const composer = useRef<HTMLDivElement>(null);
  const [panel, setPanel] = useComposerPanel(composer, inputRef, recording);
  const showsEmoji = panel === 'emoji';

  const swapKeyboardAndEmoji = () => {
    setPanel(showsEmoji ? null : 'emoji');
    if (showsEmoji) inputRef.current?.focus({ preventScroll: true });
    else if (isTouchLayout()) inputRef.current?.blur();
  };
  const insertEmoji = (emoji: string) => {
    const start = inputRef.current?.selectionStart ?? value.length;
    const end = inputRef.current?.selectionEnd ?? value.length;
    onChange(value.slice(0, start) + emoji + value.slice(end));
    const caret = start + emoji.length;
    // On a phone the keyboard would cover the panel. Whoever picks by keys goes on among the emoji.
    const isPickedByKeys = document.activeElement instanceof HTMLButtonElement;
    if (!isTouchLayout() && !isPickedByKeys) inputRef.current?.focus({ preventScroll: true });
    requestAnimationFrame(() => inputRef.current?.setSelectionRange(caret, caret));
  };

  return (
    <div ref={composer} className="relative" data-chat-panel-open={showsEmoji ? '' : undefined}>
      {panel === 'tools' && <ToolsMenu tools={tools} disabled={disabled} onClose={() => setPanel(null)} />}
      <div className="chat-composer">
        {props.attachments}
        <div className="flex items-end">
          {!recording && (
            <button
              type="button"
              title={tx('Смайлы')}
              aria-label={showsEmoji ? tx('Клавиатура') : tx('Эмодзи и стикеры')}
              disabled={disabled}
              onMouseDown={keepFocus}
              onClick={swapKeyboardAndEmoji}
              className="btn-press grid size-11 shrink-0 place-items-center rounded-full text-muted disabled:opacity-40"
            >
              {showsEmoji ? <Keyboard size={22} aria-hidden /> : <Smile size={22} aria-hidden />}
            </button>
          )}
          <div className={`flex min-w-0 flex-1 ${recording ? '[&>textarea]:pl-3' : ''}`}>{props.children}</div>
          {!recording && tools.length > 0 && (
            <IconButton
              label={tx('Вложения и действия')}
              hint
              aria-expanded={panel === 'tools'}
              disabled={disabled}
              onMouseDown={keepFocus}
              onClick={() => setPanel(panel === 'tools' ? null : 'tools')}
            >
              <Paperclip size={22} aria-hidden />
            </IconButton>
          )}
          <div className="size-11 shrink-0">{props.action}</div>
        </div>
      </div>
      <EmojiStickerPanel
        open={showsEmoji}
        disabled={disabled}
        onClose={() => setPanel(null)}
        onSelectEmoji={insertEmoji}
        onSelectSticker={props.onSelectSticker}
      />
    </div>
  );
}

function ToolsMenu({ tools, disabled, onClose }: { tools: ComposerTool[]; disabled?: boolean; onClose: () => void }) {
  return (
    <fieldset
      data-composer-panel
      tabIndex={-1}
      aria-label={tx('Вложения и действия')}
      onKeyDown={({ currentTarget, nativeEvent }) => moveByArrow(currentTarget, nativeEvent)}
      className="popover-layer outline-none absolute right-0 bottom-full z-20 mb-2 w-64 rounded-card border border-border bg-raised p-1 shadow-raised"
    >
      {tools.map((tool) => (
        <MenuRow
          key={tool.label}
          icon={tool.icon}
          disabled={disabled || tool.disabled}
          className={tool.active ? 'chrome-on' : undefined}
          onClick={() => {
            onClose();
            tool.onClick();
          }}
        >
          {tool.label}
        </MenuRow>
      ))}
    </fieldset>
  );
}
