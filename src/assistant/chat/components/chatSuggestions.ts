import Boxes from 'lucide-react/icons/boxes';
import CircleCheckBig from 'lucide-react/icons/circle-check-big';
import ClipboardList from 'lucide-react/icons/clipboard-list';
import FileText from 'lucide-react/icons/file-text';
import Sparkles from 'lucide-react/icons/sparkles';
import UsersRound from 'lucide-react/icons/users-round';
import Wallet from 'lucide-react/icons/wallet';
import type { WorkspaceKind } from '../../../core/workspace/workspaceKind.ts';

export const WELCOME_TEXTS: Record<WorkspaceKind, string> = {
  family: 'Помогу с покупками, домашними делами и планами вашей семьи. С чего начнём?',
  team: 'От поручения до результата: задачи, материалы и документы вашей команды. С чего начнём?',
  personal: 'Помогу с повседневными делами, семьёй и работой. Напишите своими словами — или начните с примера.',
};

export const TEAM_STARTER_OPTIONS = [
  { Icon: ClipboardList, label: 'Поручить работу', text: 'Создай задачу: проверить оборудование завтра' },
  { Icon: Boxes, label: 'Проверить материалы', text: 'Покажи остатки материалов' },
  { Icon: FileText, label: 'Подготовить документ', text: 'Помоги подготовить акт по выполненной задаче' },
  { Icon: CircleCheckBig, label: 'Сверить результат', text: 'Какие задачи сейчас в работе и что просрочено?' },
];

export const PERSONAL_STARTER_OPTIONS = [
  { Icon: ClipboardList, label: 'Повседневные дела', text: 'Создай задачу: купить продукты завтра' },
  { Icon: Wallet, label: 'Семейный бюджет', text: 'Покажи мои счета и остатки' },
  { Icon: UsersRound, label: 'Работа команды', text: 'Какие задачи сейчас в работе?' },
  { Icon: Sparkles, label: 'Помощь Dudov', text: 'Что ты можешь изменить в приложении?' },
];
