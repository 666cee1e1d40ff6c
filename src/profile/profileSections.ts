/*
 * Lists the profile's sections with the id, label, description and icon of each. `as const` keeps
 * the ids as literal types, so the id type below follows the list by itself.
 */
import Database from 'lucide-react/icons/database';
import LifeBuoy from 'lucide-react/icons/life-buoy';
import Palette from 'lucide-react/icons/palette';
import ShieldCheck from 'lucide-react/icons/shield-check';
import Users from 'lucide-react/icons/users';

export const PROFILE_SECTIONS = [
  { id: 'team', label: 'Пространства и участники', description: 'Семья, команда и приглашения', icon: Users },
  { id: 'settings', label: 'Оформление и звуки', description: 'Стили чатов, тема и уведомления', icon: Palette },
  {
    id: 'security',
    label: 'Безопасность и вход',
    description: 'Почта, пароль и конфиденциальность',
    icon: ShieldCheck,
  },
  {
    id: 'integrations',
    label: 'Данные и интеграции',
    description: 'Шаблоны и обмен с другими системами',
    icon: Database,
  },
  { id: 'help', label: 'Помощь и приложение', description: 'Поддержка, обновления и документы', icon: LifeBuoy },
] as const;

/**
 * `overview` is added by hand because it has no entry in the list.
 */
export type ProfileSectionId = 'overview' | (typeof PROFILE_SECTIONS)[number]['id'];
