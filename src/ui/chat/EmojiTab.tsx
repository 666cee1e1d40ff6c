import Cat from 'lucide-react/icons/cat';
import Clock from 'lucide-react/icons/clock';
import Coffee from 'lucide-react/icons/coffee';
import Hand from 'lucide-react/icons/hand';
import Heart from 'lucide-react/icons/heart';
import Lightbulb from 'lucide-react/icons/lightbulb';
import Smile from 'lucide-react/icons/smile';
import Sparkles from 'lucide-react/icons/sparkles';
import { useState } from 'react';
import { hapticSelection } from '../motion/haptics.ts';
import { Emoji } from './Emoji.tsx';
import { EMOJI_CATEGORIES, EMOJI_KEYWORDS, searchEmoji } from './emojiCatalogue.ts';
import { keepFocus } from './keepFocus.ts';
import { PickerTab, type PickerTabProps } from './PickerTab.tsx';
import { readRecentEmoji, rememberEmoji } from './recentEmoji.ts';

const ICONS = {
  smile: Smile,
  hand: Hand,
  heart: Heart,
  cat: Cat,
  coffee: Coffee,
  sparkles: Sparkles,
  lightbulb: Lightbulb,
};

export function EmojiTab({ query, onClearQuery, onSelect, disabled }: PickerTabProps<string>) {
  const [recent, setRecent] = useState(readRecentEmoji);
  const [chosen, setChosen] = useState(0);
  const groups = [
    { label: 'Недавние', icon: <Clock size={20} aria-hidden />, emoji: recent },
    ...EMOJI_CATEGORIES.map(({ label, icon, keywords }) => {
      const Icon = ICONS[icon];
      return { label, icon: <Icon size={20} aria-hidden />, emoji: Object.keys(keywords) };
    }),
  ];
  const shown = query ? searchEmoji(query) : groups[chosen]!.emoji;

  const choose = (group: number) => {
    setChosen(group);
    onClearQuery();
  };
  const pick = (emoji: string) => {
    hapticSelection();
    onSelect(emoji);
    setRecent(rememberEmoji(recent, emoji));
  };

  return (
    <PickerTab
      groups={groups}
      chosen={chosen}
      onChoose={choose}
      isSearching={query !== ''}
      isEmpty={shown.length === 0}
    >
      <div className="grid grid-cols-[repeat(auto-fill,minmax(44px,1fr))]">
        {shown.map((emoji) => (
          <button
            key={emoji}
            type="button"
            title={EMOJI_KEYWORDS.get(emoji)}
            aria-label={emoji}
            disabled={disabled}
            onMouseDown={keepFocus}
            onClick={() => pick(emoji)}
            className="btn-press grid h-11 place-items-center rounded-control hover:bg-sunken"
          >
            <Emoji emoji={emoji} size={30} />
          </button>
        ))}
      </div>
    </PickerTab>
  );
}
