/*
 * Checks how stored values of any kind become a full appearance, and how presets become style
 * variables.
 */
import { expect, test } from 'vitest';
import {
  CHAT_APPEARANCE_PRESETS,
  chatAppearanceVars,
  DEFAULT_CHAT_APPEARANCE,
  normalizeChatAppearance,
} from './chatLook.ts';

// Each row pairs a stored value with its expected differences from the default. Thus 30 is clamped
// to 18 and 13.6 rounds to 14, while the string '17' and the miscased 'Warm' count as missing.
test.each([
  [{ textSize: 30, tone: 'pink' }, { textSize: 18 }],
  [
    { textSize: 13.6, intensity: 101 },
    { textSize: 14, intensity: 100 },
  ],
  [{ textSize: '17', intensity: -3, tone: 'Warm' }, { intensity: 0 }],
  [
    { tone: 'warm', frame: 'none' },
    { tone: 'warm', frame: 'none' },
  ],
  [null, {}],
  [[1], {}],
])('%j is read as far as it makes sense', (stored, differences) => {
  expect(normalizeChatAppearance(stored)).toEqual({ ...DEFAULT_CHAT_APPEARANCE, ...differences });
});

test('presets turn into what the stylesheet reads', () => {
  // A misspelt id would not throw here: undefined yields the variables of the default look.
  const look = (id: string) => chatAppearanceVars(CHAT_APPEARANCE_PRESETS.find((preset) => preset.id === id)?.values);
  expect(look('graphite')).toMatchObject({
    '--app-chat-tone': 'var(--app-secondary)',
    '--app-chat-wallpaper': 'none',
    '--app-chat-mine-border': 'rgb(var(--app-chat-tone) / 0.6)',
    '--app-chat-padding': '6px 10px',
  });
  expect(look('warm')).toMatchObject({
    '--app-chat-mine-border': 'transparent',
    '--app-chat-pattern-size': '18px 18px',
  });
  expect(look('contour')).toMatchObject({ '--app-chat-intensity': '0.45', '--app-chat-font-size': '16px' });
});
