/*
 * Holds the names, colours and icons under which activity entries appear, one table for domains
 * and one for actions. Two lookups turn a key from the log into its badge and fall back to a
 * neutral one, so callers get a badge for any key. The labels are source texts that the callers
 * translate.
 */
import Box from 'lucide-react/icons/box';
import Boxes from 'lucide-react/icons/boxes';
import FileText from 'lucide-react/icons/file-text';
import ListChecks from 'lucide-react/icons/list-checks';
import Shield from 'lucide-react/icons/shield';
import Sparkle from 'lucide-react/icons/sparkle';
import TriangleAlert from 'lucide-react/icons/triangle-alert';
import Users from 'lucide-react/icons/users';
import Wallet from 'lucide-react/icons/wallet';
import type { Tone } from '../../../ui/controls/Tag.tsx';

interface Badge {
  /**
   * Compared exactly, with no change of case.
   */
  key: string;
  label: string;
  tone: Tone;
}

/**
 * `context` tells `tx` which sense of a word is meant: 'Расход' is money spent here, while the
 * report parts use the same word for stock that went out. `typeof Box` serves as the type for all
 * the icons.
 */
type Domain = Badge & { icon: typeof Box; context?: string };

/**
 * The chips of the history dialog follow this order. The keys don't contain one another: choosing
 * 'finance' doesn't bring up lines of 'income' or 'expense'.
 */
export const ACTIVITY_DOMAINS: readonly Domain[] = [
  { key: 'finance', label: 'Финансы', tone: 'accent', icon: Wallet },
  { key: 'income', label: 'Доход', tone: 'success', icon: Wallet },
  { key: 'expense', label: 'Расход', context: 'money', tone: 'danger', icon: Wallet },
  { key: 'transfer', label: 'Перевод', tone: 'warning', icon: Wallet },
  { key: 'asset', label: 'Склад', tone: 'accent', icon: Boxes },
  { key: 'inventory_event', label: 'Движение склада', tone: 'accent', icon: Boxes },
  { key: 'task', label: 'Задачи', tone: 'success', icon: ListChecks },
  { key: 'problem', label: 'Проблемы', tone: 'warning', icon: TriangleAlert },
  { key: 'document', label: 'Документы', tone: 'quiet', icon: FileText },
  { key: 'team', label: 'Команда', tone: 'accent', icon: Users },
  { key: 'doroz', label: 'Duroz', tone: 'accent', icon: Sparkle },
  { key: 'auth', label: 'Безопасность', tone: 'danger', icon: Shield },
];

/**
 * The lookup takes the first match, so a second row with the same key would have no effect.
 */
const ACTIVITY_ACTIONS: readonly Badge[] = [
  { key: 'created', label: 'Создано', tone: 'success' },
  { key: 'updated', label: 'Изменено', tone: 'accent' },
  { key: 'deleted', label: 'Удалено', tone: 'danger' },
  { key: 'accepted', label: 'Принято в работу', tone: 'accent' },
  { key: 'completed', label: 'Завершено', tone: 'success' },
  { key: 'reported', label: 'На проверке', tone: 'warning' },
  { key: 'unresolved', label: 'Не решено', tone: 'danger' },
  { key: 'rotate_keys', label: 'Ротация ключей', tone: 'warning' },
  { key: 'action_persisted', label: 'Выполнено Dudedu', tone: 'accent' },
  { key: 'action_failed', label: 'Ошибка действия', tone: 'danger' },
];

/**
 * A full domain with an icon, which lets it stand in for an unknown action as well. Its key
 * belongs to no chip, so lines of an unknown domain are found under 'all' only.
 */
const UNKNOWN: Domain = { key: '', label: 'Событие', tone: 'quiet', icon: Box };

/**
 * Gives the shared table row itself, so a caller that wants a translated label must copy it, as
 * `historyLine` does, and leave the row alone.
 */
export const domainNamed = (domain: string): Domain => ACTIVITY_DOMAINS.find(({ key }) => key === domain) ?? UNKNOWN;

export const actionNamed = (action: string): Badge => ACTIVITY_ACTIONS.find(({ key }) => key === action) ?? UNKNOWN;
