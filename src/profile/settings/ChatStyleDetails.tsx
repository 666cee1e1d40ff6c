/*
 * Draws the fine controls for the look of chats: five sets of choices and two sliders. It keeps no
 * copy of the look. Every control reads its value from look and reports just the field it changed
 * through onChange, leaving the parent to save it and pass the new look back.
 */
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import type { ChatAppearance } from '../../ui/chat/chatLook.ts';
import { FieldLabel } from '../../ui/controls/FieldLabel.tsx';
import { Segments } from '../../ui/controls/Segments.tsx';
import { Slider } from '../../ui/controls/Slider.tsx';
import { CollapsibleSection } from '../../ui/layout/CollapsibleSection.tsx';

/**
 * The outer keys must be field names of ChatAppearance and the inner keys their values, because
 * choice uses them both to read look and to report a change. The inner order is the order on
 * screen.
 */
const CHOICE_LABELS = {
  background: { plain: 'Без узора', aurora: 'Сияние', paper: 'Бумага', facets: 'Геометрия' },
  tone: { teal: 'Бирюза', warm: 'Янтарь', graphite: 'Графит' },
  shape: { soft: 'Мягкая', round: 'Округлая', cut: 'Грани' },
  frame: { none: 'Без обводки', fine: 'Тонкая', defined: 'Выразительная' },
  density: { comfortable: 'Свободно', compact: 'Компактно' },
};

interface ChatStyleDetailsProps {
  look: ChatAppearance;
  onChange: (changes: Partial<ChatAppearance>) => void;
}

export function ChatStyleDetails({ look, onChange }: ChatStyleDetailsProps) {
  const { tx } = useLanguage();
  // One helper serves all five fields, whose value types differ, hence the cast to string. Picking
  // 'compact' under density calls onChange with { density: 'compact' }. The 'comfortable' option
  // is singled out because its label is translated with a context.
  const choice = (field: keyof typeof CHOICE_LABELS, label: string) => (
    <div className="[&_label]:px-0.5">
      <FieldLabel>{label}</FieldLabel>
      <Segments
        tall
        label={label}
        value={look[field] as string}
        options={Object.entries(CHOICE_LABELS[field]).map(([value, text]) => ({
          value,
          label: value === 'comfortable' ? tx('Свободно', { context: 'spacing' }) : tx(text),
        }))}
        onChange={(value) => onChange({ [field]: value })}
      />
    </div>
  );
  // A plain background has no pattern to strengthen, so its intensity slider is disabled, while
  // the number stays in look for when a pattern is picked again. Intensity runs from 0 to 100 in
  // steps of 5, text size from 14 to 18 in steps of 1.
  return (
    <CollapsibleSection title={tx('Настроить детали')}>
      <div className="flex flex-col gap-3">
        {choice('background', tx('Фон переписки'))}
        <Slider
          label={tx('Насыщенность фона')}
          value={look.intensity}
          text={`${look.intensity}%`}
          min={0}
          max={100}
          step={5}
          disabled={look.background === 'plain'}
          onChange={(intensity) => onChange({ intensity })}
        />
        {choice('tone', tx('Оттенок сообщений'))}
        {choice('shape', tx('Форма сообщений'))}
        {choice('frame', tx('Обводка'))}
        {choice('density', tx('Интервалы'))}
        <Slider
          label={tx('Размер текста')}
          value={look.textSize}
          text={String(look.textSize)}
          min={14}
          max={18}
          step={1}
          onChange={(textSize) => onChange({ textSize })}
        />
      </div>
    </CollapsibleSection>
  );
}
