/*
 * Stacks the four settings cards in the order shown; they take no props, since each reads and
 * saves its own values.
 */
import { AppearanceCard } from './AppearanceCard.tsx';
import { ChatStylePanel } from './ChatStylePanel.tsx';
import { NotificationsCard } from './NotificationsCard.tsx';
import { SoundSettingsPanel } from './SoundSettingsPanel.tsx';

/** Settings of this device. Each applies at once. */
export function SettingsSection() {
  return (
    <>
      <AppearanceCard />
      <ChatStylePanel />
      <SoundSettingsPanel />
      <NotificationsCard />
    </>
  );
}
