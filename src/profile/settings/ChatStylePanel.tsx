/*
 * Lets the user style the chats by preset, by single detail or by a reset to the default. All
 * three go through save, which hands the changes to saveChatAppearance and keeps only its result.
 * The shown look takes another path: CHAT_APPEARANCE_EVENT makes the panel read it again, so a
 * change made elsewhere in the window that sends this event shows up here too.
 */
import Check from 'lucide-react/icons/check';
import { useState } from 'react';
import { useWindowEvents } from '../../core/events/useWindowEvents.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { CHAT_APPEARANCE_EVENT, getChatAppearance, saveChatAppearance } from '../../ui/chat/appearance.ts';
import { ChatWallpaper } from '../../ui/chat/ChatWallpaper.tsx';
import {
  CHAT_APPEARANCE_PRESETS,
  type ChatAppearance,
  type ChatAppearancePreset,
  chatAppearanceVars,
  DEFAULT_CHAT_APPEARANCE,
} from '../../ui/chat/chatLook.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { mergeClassNames } from '../../ui/controls/classNames.ts';
import { OPEN_CARD_CLASS, TAPPABLE_CARD_CLASS } from '../../ui/layout/surfaceClasses.ts';
import { ProfileCard } from '../ProfileCard.tsx';
import { ChatStyleDetails } from './ChatStyleDetails.tsx';
import { ChatStylePreview } from './ChatStylePreview.tsx';

export function ChatStylePanel() {
  const { tx } = useLanguage();
  // The function is passed and not called, so React reads the look on the first render only. Later
  // reads come from the event below.
  const [look, setLook] = useState(getChatAppearance);
  // Starts as true, so the status line speaks of saving on the device until a save reports
  // otherwise. A false result switches it to the text about this session only, and a later true
  // result switches it back.
  const [isStored, setIsStored] = useState(true);
  // Doesn't touch look. Without the event the buttons and sliders would keep showing the old
  // values.
  const save = (changes: Partial<ChatAppearance>) => setIsStored(saveChatAppearance(changes));
  useWindowEvents({ [CHAT_APPEARANCE_EVENT]: () => setLook(getChatAppearance()) });

  return (
    <ProfileCard
      title={tx('Стиль чатов')}
      text={tx('Создайте своё пространство для разговоров. Начните с готового стиля или настройте каждую деталь.')}
    >
      <fieldset aria-label={tx('Готовые стили')} className="grid min-w-0 grid-cols-2 gap-2">
        {CHAT_APPEARANCE_PRESETS.map((preset) => (
          <PresetButton key={preset.id} preset={preset} look={look} onClick={() => save(preset.values)} />
        ))}
      </fieldset>
      <ChatStylePreview />
      <ChatStyleDetails look={look} onChange={save} />
      <div className="flex items-center gap-3">
        <p role="status" className="flex-1 text-muted text-small">
          {isStored
            ? tx('Сохраняется на этом устройстве. Для личных чатов, команд и Dudov.')
            : tx('Стиль применён на эту сессию. Хранилище устройства недоступно.')}
        </p>
        <Button size="sm" variant="secondary" onClick={() => save(DEFAULT_CHAT_APPEARANCE)}>
          {tx('Сбросить стиль')}
        </Button>
      </div>
    </ProfileCard>
  );
}

function PresetButton({
  preset,
  look,
  onClick,
}: {
  preset: ChatAppearancePreset;
  look: ChatAppearance;
  onClick: () => void;
}) {
  const { tx } = useLanguage();
  // Only the fields listed in the preset are compared, and all of them must match. If a preset has
  // the tone 'teal', changing just the tone to 'warm' takes the mark off it. No chosen preset is
  // stored anywhere, so the mark can't disagree with the look.
  const isChosen = Object.entries(preset.values).every(
    ([field, value]) => look[field as keyof ChatAppearance] === value,
  );
  // The style on the sample sets the preset's own variables for the wallpaper and bubbles inside
  // it, so each button shows its preset and not the look in force. The sample is hidden from
  // screen readers, which get the name, the hint and the pressed state.
  return (
    <button
      type="button"
      aria-pressed={isChosen}
      onClick={onClick}
      className={mergeClassNames(TAPPABLE_CARD_CLASS, 'flex flex-col overflow-hidden', isChosen && OPEN_CARD_CLASS)}
    >
      <span
        aria-hidden
        style={chatAppearanceVars(preset.values) as object}
        className="relative flex w-full flex-col gap-1 p-2"
      >
        <ChatWallpaper />
        <span className="chat-bubble-theirs relative h-5 w-3/5" />
        <span className="chat-bubble-mine relative h-5 w-1/2 self-end" />
      </span>
      <span className="w-full px-2.5 py-2">
        <span className="flex items-center justify-between font-semibold text-small">
          {tx(preset.name)}
          {isChosen && <Check size={16} aria-hidden className="text-accent-text" />}
        </span>
        <span className="block text-caption text-muted">{tx(preset.hint)}</span>
      </span>
    </button>
  );
}
