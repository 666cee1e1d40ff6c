/*
 * Picks the icon that stands for a timer value.
 */
import Clock from 'lucide-react/icons/clock';
import Eye from 'lucide-react/icons/eye';
import Flame from 'lucide-react/icons/flame';
import TimerOff from 'lucide-react/icons/timer-off';
import { VIEW_ONCE } from './burnTimer.ts';

export function BurnTimerIcon({ sec, size }: { sec: number; size: number }) {
  // The table is looked up first because 0 and VIEW_ONCE (-1) would also pass sec <= 60 and get
  // the flame. So 60 gives a flame and 3600 a clock.
  const Icon = { 0: TimerOff, [VIEW_ONCE]: Eye }[sec] ?? (sec <= 60 ? Flame : Clock);
  return <Icon size={size} aria-hidden className="shrink-0" />;
}
