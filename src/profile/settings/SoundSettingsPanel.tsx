/*
 * Lets the user set the volume, turn groups of sounds on or off and listen to a single sound.
 * Changes go to saveSoundPreferences, and the panel doesn't update its own copy.
 * useSoundPreferences loads the preferences again on an event in this window or a change from
 * another tab, and that moves the controls.
 */
import { useEffect, useState } from 'react';
import { useWindowEvents } from '../../core/events/useWindowEvents.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { onOtherTabsChange } from '../../core/storage/storedValues.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { CheckRow } from '../../ui/controls/CheckRow.tsx';
import { Select } from '../../ui/controls/Select.tsx';
import { Slider } from '../../ui/controls/Slider.tsx';
import { playSoundEffect } from '../../ui/sound/playSound.ts';
import { SOUND_CATALOGUE, type SoundGroup, type SoundKind } from '../../ui/sound/soundCatalogue.ts';
import {
  loadSoundPreferences,
  SOUND_PREFERENCES_EVENT,
  SOUND_PREFERENCES_KEY,
  saveSoundPreferences,
} from '../../ui/sound/soundPreferences.ts';
import { Hint, ProfileCard } from '../ProfileCard.tsx';

/**
 * Each id is also the name of the preference that turns the group on or off, so it serves both to
 * read the check mark and to save it.
 */
const GROUPS: { id: SoundGroup; label: string }[] = [
  { id: 'messages', label: 'Сообщения и Duroz' },
  { id: 'operations', label: 'Действия и навигация' },
  { id: 'calls', label: 'Звонки в приложении' },
];

export function SoundSettingsPanel() {
  const { tx } = useLanguage();
  const preferences = useSoundPreferences();
  // The sound to listen to. It is a choice of this panel only and is not saved.
  const [kind, setKind] = useState<SoundKind>('sent');
  // Volume is stored as a fraction and shown in percent. The slider saves 55 as 0.55, and rounding
  // is needed on the way back because 0.55 * 100 gives slightly more than 55 in floating point.
  const percent = Math.round(preferences.volume * 100);
  const sounds = Object.entries(SOUND_CATALOGUE).map(([value, { label }]) => ({
    value: value as SoundKind,
    label: tx(label),
  }));
  // Listening is disabled at 0 percent, where there would be nothing to hear.
  return (
    <ProfileCard
      title={tx('Звуки Dudov')}
      text={tx('Разные сигналы для отправки, ответа и результата. Настройте комфортную громкость.')}
    >
      <div>
        <Slider
          label={tx('Громкость')}
          value={percent}
          text={`${percent}%`}
          min={0}
          max={100}
          step={5}
          onChange={(value) => saveSoundPreferences({ volume: value / 100 })}
        />
        {GROUPS.map(({ id, label }) => (
          <CheckRow key={id} checked={preferences[id]} onChange={(isOn) => saveSoundPreferences({ [id]: isOn })}>
            {tx(label)}
          </CheckRow>
        ))}
      </div>
      <div className="grid gap-2 sm:grid-cols-[minmax(0,1fr)_auto]">
        <Select aria-label={tx('Выберите звук')} value={kind} options={sounds} onChange={setKind} />
        <Button variant="secondary" disabled={percent === 0} onClick={() => playSoundEffect(kind, { preview: true })}>
          {tx('Послушать')}
        </Button>
      </div>
      <Hint>{tx('На заблокированном устройстве громкостью уведомлений и звонков управляют настройки системы.')}</Hint>
    </ProfileCard>
  );
}

function useSoundPreferences() {
  const [preferences, setPreferences] = useState(loadSoundPreferences);
  // Covers changes made in this window, including those of the panel itself.
  useWindowEvents({ [SOUND_PREFERENCES_EVENT]: () => setPreferences(loadSoundPreferences()) });
  // Covers changes made in other tabs. What onOtherTabsChange returns becomes the cleanup of the
  // effect, and the empty list keeps one subscription for the life of the component.
  useEffect(() => onOtherTabsChange(SOUND_PREFERENCES_KEY, () => setPreferences(loadSoundPreferences())), []);
  return preferences;
}
