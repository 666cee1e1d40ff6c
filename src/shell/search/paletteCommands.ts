/*
 * Holds the fixed commands of the palette and picks those that fit the typed text and the sections
 * open to the member. Filtering keeps the order of the table, so that is also the order on screen.
 * The panel turns what is returned into rows through entryOfCommand.
 */
import type { ViewName } from '../../core/navigation/views.ts';
import { sectionAllowed, type WorkSection } from '../../core/workspace/visibleTabs.ts';

export interface PaletteCommand {
  /**
   * Also the key to the command's icon in paletteEntries, so a new command needs an entry there
   * too.
   */
  id: string;
  title: string;
  subtitle: string;
  /** The section that a member must see; none for what everybody has. */
  tab?: WorkSection;
  view: ViewName;
}

/** Texts are Russian, translated where they are shown. */
const PALETTE_COMMANDS: readonly PaletteCommand[] = [
  {
    id: 'nav-tasks',
    title: 'Дела и задачи',
    subtitle: 'Список текущих и запланированных дел',
    tab: 'tasks',
    view: 'tasks',
  },
  {
    id: 'nav-resources',
    title: 'Склад и остатки',
    subtitle: 'Учёт ТМЦ, запасы и перемещения',
    tab: 'resources',
    view: 'resources',
  },
  { id: 'nav-chat', title: 'Чат с Dudedu', subtitle: 'AI-ассистент и голосовые команды', view: 'chat' },
  {
    id: 'nav-documents',
    title: 'Документы & OCR',
    subtitle: 'Счета, УПД, акты и распознавание накладных',
    tab: 'documents',
    view: 'documents',
  },
  {
    id: 'nav-analytics',
    title: 'Финансы & Аналитика',
    subtitle: 'P&L, кассы, статьи расходов и сводки',
    tab: 'analytics',
    view: 'analytics',
  },
  {
    id: 'nav-profile',
    title: 'Профиль & Безопасность',
    subtitle: 'Ключи, участники и журнал аудита',
    view: 'profile',
  },
  {
    id: 'act-new-task',
    title: 'Создать новую задачу',
    subtitle: 'Быстрое добавление поручения',
    tab: 'tasks',
    view: 'tasks',
  },
  {
    id: 'act-new-asset',
    title: 'Добавить позицию на склад',
    subtitle: 'Приход ТМЦ или новый артикул',
    tab: 'resources',
    view: 'resources',
  },
  {
    id: 'act-scan-label',
    title: 'Печать этикеток и штрихкодов',
    subtitle: 'Генератор Code128 и QR для маркировки',
    tab: 'resources',
    view: 'resources',
  },
  {
    id: 'act-ocr',
    title: 'Распознать накладную по фото (OCR)',
    subtitle: 'Автоматический разбор позиций и приход',
    tab: 'documents',
    view: 'documents',
  },
];

/** The commands that a person may use and whose words, as the person reads them, hold what was typed. */
export function matchingCommands(
  query: string,
  visibleTabs: readonly string[] | null,
  translate: (text: string) => string,
): PaletteCommand[] {
  // With nothing typed this is an empty string, which is contained in any text, so all permitted
  // commands are listed.
  const wanted = query.trim().toLowerCase();
  return PALETTE_COMMANDS.filter(({ tab, title, subtitle }) => {
    // A command without a section passes for everybody. With only 'documents' open and nothing
    // typed, 4 remain: the two of that section, the chat and the profile.
    if (tab && !sectionAllowed(visibleTabs, tab)) return false;
    // Either text is enough, and letter case does not matter: 'ocr' finds both commands that have
    // OCR in the title.
    return [title, subtitle].some((text) => translate(text).toLowerCase().includes(wanted));
  });
}
